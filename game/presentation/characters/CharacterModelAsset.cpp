/*
 * Finds the stunt clips and stunt triggers of a vehicle by searching the model's list from the
 * front.
 */
#include "game/presentation/characters/CharacterModelAsset.hpp"

#include "engine/animation/AnimatorController.hpp"
#include "engine/base/Registration.hpp"
#include "engine/graphics/Material.hpp"
#include "engine/scene/Transform.hpp"
#include "game/framework/core/Log.hpp"

#include <algorithm>

ASSET(SwappableBodyPartsModelAsset, engine::ConfigAsset);
ASSET(CharacterModelAsset, SwappableBodyPartsModelAsset);

std::span<const engine::Asset<engine::AnimationClip>> CharacterModelAsset::GetStuntClipOverrides(
    VehicleType vehicle) const {
  const auto found = std::ranges::find(stuntClipOverrides, vehicle, &StuntVehicleClips::vehicleType);
  // The span refers to the list inside this asset, so it is valid only while the asset exists and
  // the list is unchanged.
  if (found != stuntClipOverrides.end()) return found->stuntClipOverrides;
  Log::WriteError("Clip overrides not found for " + std::string(engine::nameOf(vehicle)));
  return {};
}

std::string CharacterModelAsset::GetStuntTrigger(VehicleType vehicle, std::int32_t stuntId) const {
  const auto found = std::ranges::find(stuntClipOverrides, vehicle, &StuntVehicleClips::vehicleType);
  // A vehicle without an entry is no error here, unlike in GetStuntClipOverrides. Only a stunt
  // number outside the entry's triggers is logged.
  if (found == stuntClipOverrides.end()) return {};
  if (stuntId >= 0 && stuntId < std::ssize(found->stuntTriggers))
    return found->stuntTriggers[static_cast<std::size_t>(stuntId)];
  Log::WriteError("Unable to get vehicle stunt trigger");
  return {};
}
