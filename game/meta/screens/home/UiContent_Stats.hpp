#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/meta/rewards/Reward.hpp"

#include <string_view>
#include <vector>

class FrameSpriteAsset;
class StatSpriteAsset;
class StatsTokenConfigAsset;
namespace Kelpin::UI {
class UiContent_PickUp;
}
namespace engine {
class Animator;
class Label;
}  // namespace engine

// The hero's three stats and their sum, the power. Only one instance is shown at a time.
class UiContent_Stats : public engine::Behaviour {
public:
  static inline engine::Ref<UiContent_Stats> instance;

  // Shows how the tokens among `rewards` fly in, and counts them. The player owns them already. Does nothing if there
  // is no instance.
  static void Animate(std::vector<Reward> rewards);
  // True until the last token has arrived and the hero has danced for it.
  static bool IsAnimating() { return instance && instance->animation.isRunning(); }
  // Shows the saved stats, minus the points of the tokens that are still flying.
  void Refresh();

  void onCreate() override { instance = this; }
  void onStart() override { Refresh(); }

  // clang-format off
  FIELDS(statsConfig, frames, stats, power, run, climb, wallRun, runIcon, climbIcon, wallrunIcon, runAnim, climbAnim,
      wallrunAnim, pickUp)
  // clang-format on

private:
  static constexpr std::string_view ANIM_PULSE = "Pulse";

  engine::Routine _Animate(std::vector<Reward> rewards);
  void AddToken();
  std::int32_t pointsOnTheirWay(StatType stat) const;

  engine::Asset<StatsTokenConfigAsset> statsConfig;
  engine::Asset<FrameSpriteAsset> frames;
  engine::Asset<StatSpriteAsset> stats;
  engine::Ref<engine::Label> power, run, climb, wallRun;
  engine::Ref<engine::Transform> runIcon, climbIcon, wallrunIcon;  // the targets of the flying tokens
  engine::Ref<engine::Animator> runAnim, climbAnim, wallrunAnim;   // have the state ANIM_PULSE
  engine::Ref<Kelpin::UI::UiContent_PickUp> pickUp;                // its icons are UiContent_StatTokens

  engine::RoutineHandle animation;
  std::vector<Reward> tokenInfoList;  // the tokens that are still flying, in the order of their arrival
};
