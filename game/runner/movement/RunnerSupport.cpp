/*
 * Gives the runner's code access to the configuration and the run statistics, and writes position,
 * ramp and footing events to the recording of a run. The events go through `record`, which skips
 * them if there is no recorder or it has ended. `recordFooting` compares the runner with what the
 * recorder last noted, and adds an event only where the two have drifted apart or enough time has
 * passed.
 */
#include "game/runner/movement/RunnerSupport.hpp"

#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/runner/movement/MovementController.hpp"
#include "game/runner/skills/LikesSystem.hpp"

#include <sstream>

namespace RunnerSupport {

const GeneralConfigsAsset& configs() { return *ResLoadBase::_instance->GeneralConfigs; }

RuntimeStatistics& runRecord() { return *Main::instance->RuntimeStatisticsValues; }

void showAudience(LikesAsset::ActionType action, bool isPlayer) {
  if (LikesSystem::Instance) LikesSystem::Instance->ActionTriggered(action, isPlayer);
}

void recordPosition(const MovingObject& runner) {
  const engine::Vector3 at = runner.Position();
  record(runner, &GhostDataRecorder::SyncPosition_Pos3, at.x, at.y, at.z);
}

void recordRamp(const MovementController& runner) {
  // The angle is in radians: a direction with equal y and z gives about 0.785, a level one 0.
  const float angle = std::atan2(runner.rampDirection.y, runner.rampDirection.z);
  record(runner, &GhostDataRecorder::BeginRamp_RampData, Quennet::GhostData::RampData{runner.Position(), angle});
}

void recordFooting(const MovementController& runner) {
  using enum MOVEMENTSTATE;
  // A replay calculates its speed from one recorded position to the next.
  constexpr std::int32_t microsBetweenPlaces = 500'000;
  const GhostDataRecorder* const recorder = runner.ghostDataRecorder.get();
  if (!recorder || !runner.IsIn(Running, Sliding, Rolling, BounceLand, Stumble, Dead)) return;
  const engine::Vector3 at = runner.Position();
  if (runner.IsOnRamp) {
    // Only the start of a rising ramp is written. The return keeps the changing height on a ramp
    // from being recorded as a series of landings.
    if (runner.IsRampGoingUp() && !recorder->isOnRamp) recordRamp(runner);
    return;
  }
  if (recorder->isInAir || std::abs(at.y - recorder->groundY) > tolerance)
    record(runner, &GhostDataRecorder::Land_PosY, at.y);
  if (level().runDurationMicros - recorder->lastPlaceMicros >= microsBetweenPlaces)
    record(runner, &GhostDataRecorder::PermanentSpeedIncrease_PosZ, at.z);
}

std::string vectorText(const engine::Vector3& v) {
  std::ostringstream text;
  text << '(' << v.x << ", " << v.y << ", " << v.z << ')';
  return text.str();
}

}  // namespace RunnerSupport
