#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/framework/core/GlobalTypes.hpp"
#include "game/framework/resources/ResourceNames.hpp"
#include "game/level/track/GameMode.hpp"
#include "game/level/track/Site.hpp"

namespace engine {
class Animator;
}

// On a volume that tells the runner who touches it what happens there. It puts itself on the trigger layer.
class LevelTrigger : public engine::Behaviour {
public:
  GLOBALTYPE GlobalType{};
  std::int32_t CustomValue = 0;
  Site TargetSite{};
  GameMode TargetGameMode{};  // of a GameModeChanger
  engine::Ref<engine::Animator> ActivatorAnimator;
  engine::Ref<engine::Transform> ActivatorBone;
  engine::Ref<engine::SceneObject> ActivatorEffect1;
  ResourceNames::EffectTemplates effectType{};
  bool sliceBuilderIgnore = false;  // the grid of free paths does not see it
  bool onWallLevelTrigger = false;  // a change of speed only for those on a wall

  void onStart() override;

  // clang-format off
  FIELDS(GlobalType, CustomValue, TargetSite, TargetGameMode, ActivatorAnimator, ActivatorBone, ActivatorEffect1,
         effectType, sliceBuilderIgnore, onWallLevelTrigger)
  // clang-format on
};
