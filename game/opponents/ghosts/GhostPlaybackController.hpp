#pragma once

#include "engine/base/Math.hpp"
#include "game/runner/character/CharacterController.hpp"

#include <cstdint>
#include <memory>
#include <vector>

namespace engine {
class Renderer;
}
namespace Quennet::GhostData {
class GhostDataReader;
struct KnockoutData;
}  // namespace Quennet::GhostData
class BasicRunnerStateMachine;
class MainCharacterController;
struct BasicRunnerSettings;

// An opponent that replays a recorded run. It meets nothing on the track: the run's events tell what it does and where,
// and between them it moves as a runner would. The MultiplayerController gives it its frames.
class GhostPlaybackController : public MabbetRozadev::CharacterController {
public:
  enum MovementStateFlags : std::int32_t {
    None = 0,
    Jump = 2,
    Slide = 4,
    Roll = 8,
    Quickland = 16,
    LaneChange = 32,
    Ramp = 64,
    SpeedChange = 128,
    Dead = 256,
    FreeFalling = 512,
    WallRun = 1024,
    Climb = 2048,
    ReviveLift = 4096,
    MoveUp = 8192,
    MoveDown = 16384,
    MAX = 16385,
  };

  // Where the runner with this index stands on the start grid.
  static engine::Vector3 GetStartPos(std::int32_t cycle, std::int32_t index, std::int32_t round);

  // Builds the body and begins to play a valid run, from where the object stands. With `isMainChar` the run steers the
  // real runner on the same object instead. A character that the game does not know is shown as the standard one.
  void Init(std::shared_ptr<Quennet::GhostData::GhostDataReader> reader,
      Character character,
      AccessoryType accessory,
      bool isMainChar,
      std::int32_t cycle,
      std::int64_t runId);
  void StartPlayback();
  void StopPlayback() { isPlaying = false; }
  // A frame while it plays, and one after that.
  void UpdateManual(float seconds, float cameraZ);
  void UpdateDead();

  // One that the player has passed after its end is hidden for good.
  void SetHidden(bool hide, bool playerPassed);
  void EnableVisuals(bool enable);
  void UpdateCharacterRenderer(float cameraZ);

  // Where the run ends, once that has been read; 0 for a run without an end.
  void ReadFinalPosZ();
  float finalPosZ() const { return finalPosZ_; }

  std::shared_ptr<Quennet::GhostData::GhostDataReader> MyDataReader;
  bool isPlaying = false;
  bool isLocalPlaybackTest = false;  // keeps the visuals that the template has
  std::int32_t cycle = 0;
  std::int64_t runId = 0;
  bool hidden = false;
  std::int32_t hiddenCooldown = 0;  // run clock before which `hidden` stays as it is
  FIELDS(isLocalPlaybackTest)

  // --- for the movement states

  const BasicRunnerSettings* Settings = nullptr;
  engine::Vector3 movement;  // of this step
  float SpeedUpModifier = 1;
  std::int32_t currentLane = 0;
  float CurrentMovementSpeed() const { return currentMovementSpeed * SpeedUpModifier; }
  void InterruptLaneChange();

  // True when all of them are set.
  bool CheckMovementStateFlag(std::int32_t flags) const { return (movementStateFlags & flags) == flags; }
  void EnableMovementStateFlag(std::int32_t flags) { movementStateFlags |= flags; }
  void ClearMovementStateFlag(std::int32_t flags) { movementStateFlags &= ~flags; }
  void SimulateWallRunTransition() { changeLane(-1); }
  void SimulateWallRun() { EnableMovementStateFlag(WallRun); }
  void SimulateSpeedChange() { EnableMovementStateFlag(SpeedChange); }

private:
  void changeLane(std::int32_t side);

  std::int32_t movementStateFlags = None;
  float currentMovementSpeed = 20;
  float finalPosZ_ = 0;
};
