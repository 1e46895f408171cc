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

// Functions that the runner's controllers and states use often. Include this header only in their .cpp files.
namespace RunnerSupport {

inline LevelController& level() { return *LevelController::instance; }
const GeneralConfigsAsset& configs();
RuntimeStatistics& runRecord();

// Adds 1 to a statistic of the run if `isPlayer` is true.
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
// Called after each step of a runner. Records its position where a replay could not know it from the events so far.
void recordFooting(const MovementController& runner);

// For log messages.
std::string vectorText(const engine::Vector3& v);

// --- hits

// Distance in metres below which two positions count as equal.
constexpr float tolerance = 0.01f;

inline bool isOnLayer(const engine::RayHit& hit, std::int32_t layer) {
  return hit.collider && hit.collider->object().layer() == layer;
}
inline float topOf(const engine::RayHit& hit) { return hit.collider->bounds().max.y; }
// The faces of a collider are identified by their normals, rounded to hundredths.
inline int hundredths(float value) { return static_cast<int>(engine::roundHalfToEven(value * 100)); }
inline bool isSideFace(const engine::RayHit& hit) { return std::abs(hundredths(hit.normal.x)) == 100; }
inline bool isFrontFace(const engine::RayHit& hit) { return hundredths(hit.normal.z) == -100; }

inline engine::RayHit probe(const engine::Vector3& from, const engine::Vector3& reach, std::int32_t mask) {
  return engine::Physics::lineCast(from, from + reach, mask);
}

}  // namespace RunnerSupport
