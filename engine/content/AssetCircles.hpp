#pragma once

#include "engine/content/Asset.hpp"

#include <vector>

namespace engine {

// Lets go of assets. Those that only refer to each other in a circle would keep each other for ever: what nobody else
// can reach loses its references, so that it goes, too.
void releaseAssets(std::vector<Asset<AssetObject>> assets);

}  // namespace engine
