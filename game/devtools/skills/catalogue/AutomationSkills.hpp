/*
 * Describes automation steps as stored data with one shared way to execute them. AutomationSkill
 * supplies CreateActivation and DoExecution to its subclasses, and neither method reads the fields
 * that the subclasses add. A subclass can change the logged text through notEnabled and its
 * blocking through BlockExecution. AutomationCloseMenuPanel derives from BaseSkill directly, so it
 * takes no part in the logging or the one-frame wait.
 */
#pragma once

#include "game/devtools/skills/BaseSkill.hpp"
#include "game/framework/config/Automation.hpp"
#include "game/ui/events/InputId.hpp"
#include "game/ui/menus/PopupType.hpp"
#include "game/ui/screens/GUIPANEL.hpp"

// The steps of scripted test runs. Automation is switched off: these skills keep their data, but do nothing.
namespace Quennet::Skills {

// Logs that automation is switched off, and is done in the next frame.
class AutomationSkill : public BaseSkill {
public:
  std::unique_ptr<SkillActivationBase> CreateActivation(SkillGroupActivation& group, int skillIndex) override;
  // Needs the record from CreateActivation and does not check for null. SkillWalk keeps this
  // order: it activates a skill before its first execution.
  SkillStatus DoExecution(SkillGroupActivation& group, int skillIndex) override;

private:
  // Called once per record, from CreateActivation. An override must return text that stays valid
  // while the routine exists, because the text is not copied.
  virtual const char* notEnabled() const { return "Error: Automation not enabled"; }
};

class AutomationClickUiElementSkill : public AutomationSkill {
public:
  Input::ID UIElementType{};
  std::string UIElementArg1;
  // Does not affect how long the step lasts: the inherited DoExecution follows the routine in the
  // record, not this limit.
  float TimeoutSeconds = 10;
  float ClickDelaySecondsMax = 2;
  float ClickDelayChance = 0.75f;
  float NormalizedClickPosMinX = 0.02f, NormalizedClickPosMaxX = 0.98f;
  float NormalizedClickPosMinY = 0.02f, NormalizedClickPosMaxY = 0.98f;
  // clang-format off
  FIELDS(UIElementType, UIElementArg1, TimeoutSeconds, ClickDelaySecondsMax, ClickDelayChance, NormalizedClickPosMinX,
         NormalizedClickPosMaxX, NormalizedClickPosMinY, NormalizedClickPosMaxY)
  // clang-format on

  SkillMetas Meta() const override { return {{SKILLGROUP::Automation, "ClickUiElement"}}; }

private:
  const char* notEnabled() const override { return "automation not enabled"; }
};

class AutomationWaitMenuPanelActiveSkill : public AutomationSkill {
public:
  GUIPANEL PanelType{};
  float TimeoutSeconds = 20;
  FIELDS(PanelType, TimeoutSeconds)

  SkillMetas Meta() const override { return {{SKILLGROUP::Automation, "WaitMenuPanelActive"}}; }

private:
  const char* notEnabled() const override { return "automation not enabled"; }
};

// Makes no comparison: the step ends with the inherited routine, whatever CheckValue and the wait
// limits hold.
class AutomationCustomCheck : public AutomationSkill {
public:
  Base::AutomationCheckType MyCheckType{};
  Base::StringComparisonType MyComparisonType{};
  std::string CheckValue;
  float MaxWaitTimeSeconds = 5;
  std::int32_t MinWaitTimeFrames = 15;
  bool PrintOk = false;
  bool PrintTimeWaited = true;
  bool ErrorPrinted = false;
  bool CallbackFlag = false;
  // clang-format off
  FIELDS(MyCheckType, MyComparisonType, CheckValue, MaxWaitTimeSeconds, MinWaitTimeFrames, PrintOk, PrintTimeWaited,
         ErrorPrinted, CallbackFlag)
  // clang-format on

  SkillMetas Meta() const override { return {{SKILLGROUP::Automation, "CustomCheck"}}; }
  // Fixed to true here, while the click, panel wait and framerate steps keep the answer of the
  // base class.
  bool BlockExecution() const override { return true; }
};

class AutomationMeasureFramerate : public AutomationSkill {
public:
  float Seconds = 5;
  FIELDS(Seconds)

  SkillMetas Meta() const override { return {{SKILLGROUP::Automation, "MeasureFramerate"}}; }
};

class AutomationReportDone : public AutomationSkill {
public:
  // Returns the log line that reports a test case.
  static std::string GetResults(std::int32_t id);

  SkillMetas Meta() const override { return {{SKILLGROUP::Automation, "ReportDone"}}; }
  bool BlockExecution() const override { return true; }
};

// Is done at once, and logs nothing.
class AutomationCloseMenuPanel : public BaseSkill {
public:
  GUIPANEL PanelType{};
  PopupType popupType{};
  float TimeoutSeconds = 20;
  FIELDS(PanelType, popupType, TimeoutSeconds)

  SkillMetas Meta() const override { return {{SKILLGROUP::Automation, "CloseMenuPanel"}}; }
  std::unique_ptr<SkillActivationBase> CreateActivation(SkillGroupActivation& group, int skillIndex) override;
  // Being done at the first execution lets SkillWalk start the next skill in the same pass, so
  // TimeoutSeconds causes no wait.
  SkillStatus DoExecution(SkillGroupActivation&, int) override { return SkillStatus::Done; }
};

}  // namespace Quennet::Skills
