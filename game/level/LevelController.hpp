#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/level/track/Lane.hpp"
#include "game/presentation/characters/Character.hpp"
#include "game/services/analytics/Analytics.hpp"

#include <cstdint>
#include <string>

class MainCharacterController;

// Runs a race: one in the race scene, none elsewhere. So far the track is a street that the scene brings along, whose
// first piece goes to its end when the runner has left it behind.
class LevelController : public engine::Behaviour {
public:
  static inline engine::Ref<LevelController> instance;

  // --- how far the race is

  std::int32_t InitializeState = 0;  // the milestone of its preparation
  bool InitializeDone() const { return InitializeState > 9999; }
  // The preparation, while it runs.
  engine::RoutineHandle InitializeRoutine;
  bool RunEnding = false;
  bool RunGoalReached = false;
  // Once a run.
  void RunEnded(Analytics::GAME_RESULT result);
  bool runEndedCalled = false;

  // The player's; none before it is created.
  engine::Ref<MainCharacterController> MainCharacterController_;
  // A new character. The selected one is the player's: it is made once, outlives the scenes, and is the same the next
  // time.
  static engine::Ref<engine::Transform> InstantiatePlayer(
      Character character, bool isSelected, CharacterType characterType);

  // --- the track

  static inline float LaneWidth = 0;        // metres; whoever loads the tuning asset sets it
  std::int32_t CurrentLaneCount = 3;        // of the block that the player is in
  float CurrentGroundY = 0;                 // the running surface
  float zPosForNextBlock = 0;               // where the next block will be placed
  std::int32_t ChangeSiteOngoingCount = 0;  // changes of the site that are under way

  // Outside of a race 0.
  static float GetGroundYPos() { return instance ? instance->CurrentGroundY : 0; }
  static std::int32_t MinLane() { return -MaxLane(); }
  static std::int32_t MaxLane() { return instance ? instance->CurrentLaneCount / 2 : 0; }
  // The middle of an object so many lanes wide; an even width lies between two lanes.
  static float GetLaneXPos(std::int32_t lane, std::uint8_t objectWidth);
  static float GetLaneXPos(LANE lane, std::uint8_t objectWidth) {
    return GetLaneXPos(std::int32_t{engine::toInt(lane)}, objectWidth);
  }
  // The block that the player is in, for error reports; empty when there is none.
  static std::string GetCurrentBlockString();

  // --- the frame rates of this race, written by the collector on its camera

  std::int32_t avgFpsCount = 0;  // samples
  std::int32_t avgFpsTotal = 0;  // their sum
  std::int32_t minFps = 0;       // 0: none yet
  std::string averageFpsString;  // the samples, separated by commas

  void onCreate() override;
  void onStart() override;
  void onFrame() override;

  FIELDS(Street, pieceLength)

private:
  engine::Routine initialize();
  void bringPlayer();
  void run(float metres);

  engine::Ref<engine::Transform> Street;  // its children are the pieces, in their order
  float pieceLength = 10;
  float runningSpeed = 0;        // 0: there is no runner yet
  engine::Vector3 cameraOffset;  // from the runner

  Analytics::GAME_RESULT runEndedResult{};
};
