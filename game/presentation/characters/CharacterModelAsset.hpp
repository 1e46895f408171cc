/*
 * Describes the data that belongs to a character's model, and offers two lookups for stunts on a
 * vehicle. The members are plain data listed in FIELDS. Stunt data is grouped by vehicle, and both
 * lookups first search for the vehicle's entry.
 */
#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/Ref.hpp"
#include "game/framework/resources/ResourceNames.hpp"
#include "game/presentation/characters/Character.hpp"

#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace engine {
// Declarations are enough for the handles below; code that uses the objects themselves must
// include their headers.
class AnimationClip;
class AnimatorController;
class Material;
class Texture;
class Transform;
}  // namespace engine

class SwappableBodyPartsModelAsset : public engine::ConfigAsset {};

// The model of a character, with its materials, animations and effects.
class CharacterModelAsset : public SwappableBodyPartsModelAsset {
public:
  struct StuntVehicleClips {
    VehicleType vehicleType{};
    std::vector<engine::Asset<engine::AnimationClip>> stuntClipOverrides;
    // A stunt number is an index into this list. The clips are handed out as a whole, so the
    // lookups do not need both lists to have the same length.
    std::vector<std::string> stuntTriggers;
    FIELDS(vehicleType, stuntClipOverrides, stuntTriggers)
  };

  engine::Ref<engine::Transform> model;  // a template
  float characterHeight = 1.8f;
  ResourceNames::EffectTemplates shockwaveEffect{};
  float hitZModifier = 1;
  engine::Asset<engine::Material> defaultMat, capeMat, goldenMat;
  engine::Asset<engine::Texture> scooterTexture;
  engine::Asset<engine::AnimatorController> runController, vehicleController;
  engine::Asset<engine::AnimationClip> customHitAnim;
  engine::Ref<engine::Transform> hitWeapon;  // a template
  // If a vehicle has two entries, only the first is found.
  std::vector<StuntVehicleClips> stuntClipOverrides;
  FIELDS(model,
      characterHeight,
      shockwaveEffect,
      hitZModifier,
      defaultMat,
      capeMat,
      goldenMat,
      scooterTexture,
      runController,
      vehicleController,
      customHitAnim,
      hitWeapon,
      stuntClipOverrides)

  // Both return an empty value if there is no entry for `vehicle`.
  std::span<const engine::Asset<engine::AnimationClip>> GetStuntClipOverrides(VehicleType vehicle) const;
  // Also returns an empty text, and logs an error, if `stuntId` is negative or past the last
  // trigger.
  std::string GetStuntTrigger(VehicleType vehicle, std::int32_t stuntId) const;
};
