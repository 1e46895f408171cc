/*
 * Runs an automation step as a log message followed by a one-frame wait.
 * AutomationSkill::CreateActivation puts a routine in the skill's record, and DoExecution reports
 * the status of that routine until it has ended. Closing a menu panel uses neither.
 */
#include "game/devtools/skills/catalogue/AutomationSkills.hpp"

#include "engine/base/Registration.hpp"
#include "game/devtools/skills/SkillGroupActivation.hpp"
#include "game/devtools/skills/catalogue/FlowSkills.hpp"
#include "game/framework/core/Log.hpp"

namespace Quennet::Skills {

ASSET(AutomationSkill, BaseSkill);
ASSET(AutomationClickUiElementSkill, AutomationSkill);
ASSET(AutomationWaitMenuPanelActiveSkill, AutomationSkill);
ASSET(AutomationCustomCheck, AutomationSkill);
ASSET(AutomationMeasureFramerate, AutomationSkill);
ASSET(AutomationReportDone, AutomationSkill);
ASSET(AutomationCloseMenuPanel, BaseSkill);

static engine::Routine complainOfAutomation(const char* text) {
  Log::WriteError(text);
  co_await engine::nextFrame;
}

std::unique_ptr<SkillActivationBase> AutomationSkill::CreateActivation(SkillGroupActivation&, int) {
  auto record = std::make_unique<SkillActivationRoutine>();
  // The virtual call picks the text of the subclass. The routine keeps only the pointer, so the
  // text must outlive the routine; string literals do.
  record->routine = complainOfAutomation(notEnabled());
  return record;
}

SkillStatus AutomationSkill::DoExecution(SkillGroupActivation& group, int skillIndex) {
  return group.recordOf<SkillActivationRoutine>(skillIndex)->GetStatus();
}

std::string AutomationReportDone::GetResults(std::int32_t id) {
  const std::string result = id == 1 || id == 2 ? "completed " : id == 3 ? "TODO " : "unknown ";
  return "TestCase " + result + std::to_string(id);
}

std::unique_ptr<SkillActivationBase> AutomationCloseMenuPanel::CreateActivation(SkillGroupActivation&, int) {
  return std::make_unique<WaitSkill::WaitSkillActivation>();
}

}  // namespace Quennet::Skills
