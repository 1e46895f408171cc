#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/framework/core/GlobalTypes.hpp"
#include "game/framework/resources/ResourceNames.hpp"
#include "game/level/track/GameMode.hpp"
#include "game/level/track/Site.hpp"

namespace engine {
class Animator;
}

// A volume that triggers an action when a runner touches it. It moves its object to the trigger layer.
class LevelTrigger : public engine::Behaviour {
public:
  GLOBALTYPE GlobalType{};
  std::int32_t CustomValue = 0;
  Site TargetSite{};
  GameMode TargetGameMode{};  // only for a `GameModeChanger`
  engine::Ref<engine::Animator> ActivatorAnimator;
  engine::Ref<engine::Transform> ActivatorBone;
  engine::Ref<engine::SceneObject> ActivatorEffect1;
  ResourceNames::EffectTemplates effectType{};
  bool sliceBuilderIgnore = false;  // the grid of free paths ignores it
  bool onWallLevelTrigger = false;  // a change of speed that applies only to runners on a wall

  void onStart() override;

  // clang-format off
  FIELDS(GlobalType, CustomValue, TargetSite, TargetGameMode, ActivatorAnimator, ActivatorBone, ActivatorEffect1,
         effectType, sliceBuilderIgnore, onWallLevelTrigger)
  // clang-format on
};
