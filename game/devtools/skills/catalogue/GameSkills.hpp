#pragma once

#include "engine/scene/Ref.hpp"
#include "game/devtools/skills/BaseSkill.hpp"
#include "game/framework/resources/ResourceNames.hpp"

namespace engine {
class Image;
}

// Skills that change the game.
namespace Quennet::Skills {

// Changes what is added to a stat. That is in the item's asset: it holds for all its owners while the asset is loaded.
class ModifyStatSkill : public BaseSkill {
public:
  using Action = StatAction;

  STATTYPE statType{};
  Action action{};
  float value = 0;
  FIELDS(statType, action, value)

  SkillMetas Meta() const override { return {{SKILLGROUP::Stats, "ModifyStat"}}; }
  SkillStatus DoExecution(SkillGroupActivation& group, int skillIndex) override;
};

// The base of power-ups that last for a time. Their clock is in the asset: only one run of each at a time.
class GameSkill : public BaseSkill {
public:
  float DurationIncreasePerLevel = 1;
  ResourceNames::Images SkillIcon{};
  FIELDS(DurationIncreasePerLevel, SkillIcon)

  float Elapsed = 0;
  bool IsSkillActive = false;

  // Its time is over.
  void StopExecution();
  // Shows what is left of the time.
  static void SetIconFillAmount(engine::Ref<engine::Image> image, float elapsed, float duration);

  // A SkillActivation, whose instance goes at the end.
  std::unique_ptr<SkillActivationBase> CreateActivation(SkillGroupActivation& group, int skillIndex) override;
  void SkillExecutionEnded(SkillGroupActivation& group, int skillIndex) override;
};

}  // namespace Quennet::Skills
