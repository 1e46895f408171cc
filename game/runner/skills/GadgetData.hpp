#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/Ref.hpp"
#include "game/presentation/audio/AudioClips.hpp"
#include "game/presentation/characters/CharacterRendererAsset.hpp"

#include <string>
#include <string_view>
#include <vector>

namespace engine {
class AnimatorController;
class SceneObject;
}  // namespace engine

// The part of the body on which a gadget is worn.
ENUM(GadgetFidgetType, std::int32_t, BACK, HAND, FEET)

// The visible and audible parts of a gadget in a race.
struct GadgetItem {
  std::string GadgetName;                       // id of the gadget
  CharacterRendererAsset::BodyPart gadgetPart;  // body part shown with the gadget, unless it has no mesh
  engine::Asset<engine::AnimatorController> overideAnimator, overrideActivateAnimator;
  engine::Ref<engine::SceneObject> Vfx, speedLineVfx;  // templates with a particle system on the root object
  AudioEffectClips SFX{};
  AudioEffectLoopingClips loopSFX{};
  float audioEffectInterval = 0;
  GadgetFidgetType fidgetType{};  // unread
  // The poses while the gadget is in use: indexes in the layer "Gadget" of the character's animator controller; 0 is no
  // pose.
  float animationRunIndex = 0, animationClimbIndex = 0, animationWallRunIndex = 0;
  FIELDS(GadgetName,
      gadgetPart,
      overideAnimator,
      overrideActivateAnimator,
      Vfx,
      speedLineVfx,
      SFX,
      loopSFX,
      audioEffectInterval,
      fidgetType,
      animationRunIndex,
      animationClimbIndex,
      animationWallRunIndex)
};

// The gadgets of the game.
class GadgetData : public engine::ConfigAsset {
public:
  using FidgetType = GadgetFidgetType;

  std::vector<GadgetItem> gadgetItems;
  bool isAltType = false;
  FIELDS(gadgetItems, isAltType)

  // Returns null if there is no gadget with this id.
  const GadgetItem* GetGadget(std::string_view id) const;
};
