#pragma once

#include "engine/content/Asset.hpp"

#include <span>
#include <vector>

namespace engine {

// Lets go of assets. Those that only refer to each other in a circle would keep each other for ever: what nobody else
// can reach loses its references, so that it goes, too.
void releaseAssets(std::vector<Asset<AssetObject>> assets);

// The same for a part of `assets`, each of which the caller holds once more than everybody else: finds those that are
// not `wanted`, that nobody else holds and that no listed field reaches from those or from a scene. They lose their
// references, and are for the caller to let go of.
std::vector<AssetObject*> cutOffUnused(std::span<AssetObject* const> assets, std::span<AssetObject* const> wanted);

}  // namespace engine
