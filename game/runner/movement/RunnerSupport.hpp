#pragma once

#include "engine/physics/Physics.hpp"
#include "game/framework/flow/RuntimeStatisticsBase.hpp"
#include "game/level/LevelController.hpp"
#include "game/opponents/ghosts/GhostDataRecorder.hpp"
#include "game/runner/movement/MovingObject.hpp"
#include "game/runner/skills/LikesAsset.hpp"

#include <cmath>

class GeneralConfigsAsset;
class MovementController;
class RuntimeStatistics;

// What the runner's controllers and states keep asking of the world around them. Only for their .cpp files.
namespace RunnerSupport {

inline LevelController& level() { return *LevelController::instance; }
const GeneralConfigsAsset& configs();
RuntimeStatistics& runRecord();

// In the statistics of the run, if it is the player's.
inline void count(RUNTIMESTAT stat, bool isPlayer) {
  if (isPlayer) RuntimeStatisticsBase::Add(stat, 1);
}
void showAudience(LikesAsset::ActionType action, bool isPlayer);

// Writes an event with the time of the run clock, if this runner's run is being recorded.
template <class... Parameters, class... Values>
void record(
    const MovingObject& runner, void (GhostDataRecorder::*event)(std::int32_t, Parameters...), Values... values) {
  GhostDataRecorder* const recorder = runner.ghostDataRecorder.get();
  if (recorder && !recorder->hasEnded()) (recorder->*event)(level().runDurationMicros, values...);
}
void recordPosition(const MovingObject& runner);
void recordRamp(const MovementController& runner);
// After each step of a runner: writes down where it stands, as far as a ghost would not know that.
void recordFooting(const MovementController& runner);

// For logs.
std::string vectorText(const engine::Vector3& v);

// --- hits

// Nearer than this, two places are the same. Metres.
constexpr float tolerance = 0.01f;

inline bool isOnLayer(const engine::RayHit& hit, std::int32_t layer) {
  return hit.collider && hit.collider->object().layer() == layer;
}
inline float topOf(const engine::RayHit& hit) { return hit.collider->bounds().max.y; }
// Faces are told apart by their normals in whole hundredths.
inline int hundredths(float value) { return static_cast<int>(engine::roundHalfToEven(value * 100)); }
inline bool isSideFace(const engine::RayHit& hit) { return std::abs(hundredths(hit.normal.x)) == 100; }
inline bool isFrontFace(const engine::RayHit& hit) { return hundredths(hit.normal.z) == -100; }

inline engine::RayHit probe(const engine::Vector3& from, const engine::Vector3& reach, std::int32_t mask) {
  return engine::Physics::lineCast(from, from + reach, mask);
}

}  // namespace RunnerSupport
