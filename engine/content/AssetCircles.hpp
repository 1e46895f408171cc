#pragma once

#include "engine/content/Asset.hpp"

#include <span>
#include <vector>

namespace engine {

// Releases assets. Assets that refer to each other in a circle would never be freed, so those that nothing else can
// reach lose their references.
void releaseAssets(std::vector<Asset<AssetObject>> assets);

// Returns the unused ones of `assets`, each of which the caller must own exactly once. An asset is in use if it is in
// `wanted`, if anybody else owns it, or if a listed field of a scene or of an asset in use refers to it. The unused
// ones have lost their references to other assets, and the caller releases them.
std::vector<AssetObject*> cutOffUnused(std::span<AssetObject* const> assets, std::span<AssetObject* const> wanted);

}  // namespace engine
