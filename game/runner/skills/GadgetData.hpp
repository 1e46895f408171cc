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

// Where a gadget is worn.
ENUM(GadgetFidgetType, std::int32_t, BACK, HAND, FEET)

// How a gadget shows itself in a race.
struct GadgetItem {
  std::string GadgetName;                       // its id
  CharacterRendererAsset::BodyPart gadgetPart;  // worn with it, unless it has no mesh
  engine::Asset<engine::AnimatorController> overideAnimator, overrideActivateAnimator;
  engine::Ref<engine::SceneObject> Vfx, speedLineVfx;  // templates with a particle system on the root
  AudioEffectClips SFX{};
  AudioEffectLoopingClips loopSFX{};
  float audioEffectInterval = 0;
  GadgetFidgetType fidgetType{};  // unread
  // Its poses while it is in use, as the layer "Gadget" of the character's controller counts them; 0: none.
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

  // None when there is no such gadget.
  const GadgetItem* GetGadget(std::string_view id) const;
};
