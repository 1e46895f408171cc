#include "game/runner/movement/RunnerSupport.hpp"

#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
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

void recordNewHeight(const MovingObject& runner, float y) {
  if (runner.ghostDataRecorder && std::abs(y - runner.ghostDataRecorder->lastSyncPos.y) > tolerance)
    record(runner, &GhostDataRecorder::Land_PosY, y);
}

std::string vectorText(const engine::Vector3& v) {
  std::ostringstream text;
  text << '(' << v.x << ", " << v.y << ", " << v.z << ')';
  return text.str();
}

}  // namespace RunnerSupport
