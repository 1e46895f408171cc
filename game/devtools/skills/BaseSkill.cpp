/*
 * Supplies the defaults that skill types inherit, and the condition test that compares results of
 * earlier skills with a fixed number.
 */
#include "game/devtools/skills/BaseSkill.hpp"

#include "engine/base/Registration.hpp"
#include "game/devtools/skills/SkillActivation.hpp"
#include "game/devtools/skills/SkillGroupActivation.hpp"
#include "game/framework/core/Log.hpp"
#include "game/util/Tools.hpp"

namespace Quennet::Skills {

ASSET(BaseSkill, engine::ConfigAsset);

bool BaseSkill::CheckExecutionMode(ExecutionModeType type) const { return Tools::flagCheck(executionMode, type); }

std::unique_ptr<SkillActivationBase> BaseSkill::CreateActivation(SkillGroupActivation&, int) { return nullptr; }

bool BaseSkill::ConditionalCheck::Check(const SkillGroupActivation& group, int skillIndex) const {
  // Covers skills before `skillIndex`, and at most the first `maxDepth` of the group. With
  // `maxDepth` 0 the number is 0, so Equal with value 0 holds and Greater with value 0 fails.
  const std::int32_t conditions = group.GetConditionals(skillIndex, maxDepth);
  switch (compareFunction) {
    case CompareFunction::Disabled:
    case CompareFunction::Never: return false;
    case CompareFunction::Less: return conditions < value;
    case CompareFunction::Equal: return conditions == value;
    case CompareFunction::LessEqual: return conditions <= value;
    case CompareFunction::Greater: return conditions > value;
    case CompareFunction::NotEqual: return conditions != value;
    case CompareFunction::GreaterEqual: return conditions >= value;
    case CompareFunction::Always: return true;
  }
  // Reached if the stored number matches no enumerator; the check then fails, as with Never.
  Log::WriteError("Unhandled case " + Tools::numberAndName(compareFunction));
  return false;
}

}  // namespace Quennet::Skills
