#pragma once

#include "engine/base/Enum.hpp"

namespace Quennet::Base {

// clang-format off
// What an automated run can wait for or change.
ENUM(AutomationCheckType, std::int32_t,
     None, DatabaseOpen, InitSceneAndResload, ConnectedToServer, LoadingScreenDone, Currency1Amount = 10,
     Unused11_Currency2Amount, PlayerDead, SetTimescale, SetRandomFramerate, SetSlowJobQueue, ModifyCurrentRace,
     PlayerStartedRunning, Unused18_ModifyCurrentEnergy, SkipMission, SetAgeGateValue, EnableAutopilot,
     PlayerReachedFinishLine, MAX)

// How a check compares or changes a value.
ENUM(StringComparisonType, std::int32_t,
     None, Equals, Less, LessEqual, Greater, GreaterEqual, StartsWith, EndsWith, Contains, Set, Add, Multiply, Divide)
// clang-format on

// The game reports the progress of an automated run here. Automation is switched off, so this does nothing.
struct Automation {
  static void PhaseDone(AutomationCheckType /*customCheckType*/) {}
};

}  // namespace Quennet::Base
