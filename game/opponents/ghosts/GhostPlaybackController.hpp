#pragma once

#include "engine/base/Math.hpp"
#include "game/opponents/ghosts/GhostDataForward.hpp"
#include "game/runner/character/CharacterController.hpp"
#include "game/runner/movement/MovementState.hpp"
#include "game/runner/movement/RunnerAnimatorIds.hpp"

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

namespace engine {
class Renderer;
}
class BasicRunnerStateMachine;
class MainCharacterController;
struct BasicRunnerSettings;

// An opponent that replays a recorded run. It meets nothing on the track: the run's events tell what it does and where,
// and between them it moves as a runner would, at the pace that brings it to the next recorded place in time. The
// MultiplayerController gives it its frames.
class GhostPlaybackController : public MabbetRozadev::CharacterController, private RunnerAnimatorIds {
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

  GhostPlaybackController();
  ~GhostPlaybackController() override;

  static constexpr std::int32_t lastSpotOnTrack = 10;  // further ones lie beside it
  // Where the runner with this index stands on the start grid.
  static engine::Vector3 GetStartPos(std::int32_t cycle, std::int32_t index, std::int32_t round);

  // Builds the body and begins to play a valid run, from where the object stands. With `isMainChar` the run steers the
  // real runner on the same object instead. A character that the game does not know is shown as the standard one. The
  // playback begins with the moment at which the recorded runner set off.
  void Init(std::shared_ptr<GhostDataReader> reader,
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
  // Its run has ended at the finish line: it comes to rest there and does not fall.
  bool hasFinished() const { return finished; }

  // One that the player has passed after its end is hidden for good.
  void SetHidden(bool hide, bool playerPassed);
  void EnableVisuals(bool enable);
  void UpdateCharacterRenderer(float cameraZ);

  // Where the run ends, once that has been read; 0 for a run without an end.
  void ReadFinalPosZ();
  float finalPosZ() const { return finalPosZ_; }

  std::shared_ptr<GhostDataReader> MyDataReader;
  bool isPlaying = false;
  bool isLocalPlaybackTest = false;  // keeps the visuals that the template has
  std::int32_t cycle = 0;
  std::int64_t runId = 0;
  bool hidden = false;
  std::int32_t hiddenCooldown = 0;  // run clock before which `hidden` stays as it is
  FIELDS(isLocalPlaybackTest)

  // --- for the movement states

  const BasicRunnerSettings* Settings = nullptr;
  engine::Vector3 position;  // the transform follows it once a frame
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
  void buildBody(Character character, AccessoryType accessory);

  void CheckCurrentIndex();
  void ExecuteEventIndex(std::int32_t index);
  void takePace(std::int64_t fromMicros);
  bool moveTo(const engine::Vector3& place);
  void enterState(MOVEMENTSTATE state);
  void enterState(MOVEMENTSTATE state, std::int8_t phase);
  void changeLane(std::int32_t side);
  void changeLaneFromHere(std::int32_t side);
  void beginLaneChange();
  void jump(float modifier);
  void leaveGround(float modifier);
  void slide();
  void land();
  void drop(float groundY);
  void takeRamp(float angle);
  void runOnWall(float direction);
  void endPoses();
  void knockOut(std::uint8_t animationId);
  void finish();
  void runOut();

  void SimulatePlayback(float seconds);
  void showKnockDown();
  void stepJump(float seconds);
  void stepGround(float seconds);
  void stepLaneChange(float seconds);

  engine::Ref<MainCharacterController> mainCharacter;  // the runner that it steers, if any
  std::unique_ptr<BasicRunnerStateMachine> movementSM;
  std::int32_t movementStateFlags = None;
  std::int64_t currentTimestampMicros = 0;
  std::int64_t timestampOffsetMicros = 0;
  float currentMovementSpeed = 0;
  std::optional<float> pace;        // metres a second; none while the run does not tell where it goes next
  std::int32_t nextPlaceIndex = 0;  // of the event that the pace aims at
  bool knockedDown = false, finished = false;
  float currentGroundY = 0;  // what it sinks to
  float jumpProgress = 0, jumpModifier = 1, jumpStartHeight = 0;
  float laneChangeProgress = 0, laneChangeStartPosX = 0, laneChangeTargetPosX = 0;
  float slideElapsed = 0;
  engine::Vector3 rampDirection;
  bool deathAnimsStarted = false;  // its fall moves the transform
  float finalPosZ_ = 0;
  std::vector<engine::Ref<engine::Renderer>> myRenderers;
};
