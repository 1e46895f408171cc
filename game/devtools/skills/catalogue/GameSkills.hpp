#pragma once

#include "engine/scene/Ref.hpp"
#include "game/devtools/skills/BaseSkill.hpp"
#include "game/framework/resources/ResourceNames.hpp"

namespace engine {
class Image;
}

// Skills that change the game.
namespace Quennet::Skills {

// Changes the amount that is added to a stat. The amount is in the item's asset, so it applies to all owners of the
// item for as long as the asset is loaded.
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

// The base of power-ups that last for a limited time. Their clock is in the asset, so only one run of each may exist.
class GameSkill : public BaseSkill {
public:
  float DurationIncreasePerLevel = 1;
  ResourceNames::Images SkillIcon{};
  FIELDS(DurationIncreasePerLevel, SkillIcon)

  float Elapsed = 0;
  bool IsSkillActive = false;

  // Sets the clock to its end.
  void StopExecution();
  // Shows the remaining time.
  static void SetIconFillAmount(engine::Ref<engine::Image> image, float elapsed, float duration);

  // Returns a SkillActivation. Its instance is destroyed when the skill ends.
  std::unique_ptr<SkillActivationBase> CreateActivation(SkillGroupActivation& group, int skillIndex) override;
  void SkillExecutionEnded(SkillGroupActivation& group, int skillIndex) override;
};

}  // namespace Quennet::Skills
