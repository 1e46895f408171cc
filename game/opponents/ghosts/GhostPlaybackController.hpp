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

// An opponent that replays a recorded run. It does not collide with the track. The events of the run give its actions
// and positions; between them it moves like a runner, at the speed that takes it to the next recorded position in time.
// The `MultiplayerController` updates it in each frame.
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

  static constexpr std::int32_t lastSpotOnTrack = 10;  // spots with a higher index lie beside the track
  // Returns the place of the runner with this index on the start grid.
  static engine::Vector3 GetStartPos(std::int32_t cycle, std::int32_t index, std::int32_t round);

  // Creates the body and starts to play a valid run at the position of the object, beginning when the recorded runner
  // started to run. With `isMainChar`, the run steers the real runner on the same object instead. An unknown character
  // is replaced by the standard one.
  void Init(std::shared_ptr<GhostDataReader> reader,
      Character character,
      AccessoryType accessory,
      bool isMainChar,
      std::int32_t cycle,
      std::int64_t runId);
  void StartPlayback();
  void StopPlayback() { isPlaying = false; }
  // `UpdateManual` is called in each frame of the playback, `UpdateDead` in each frame after it.
  void UpdateManual(float seconds, float cameraZ);
  void UpdateDead();
  // Returns true if the run has ended at the finish line. The runner then comes to rest there and does not fall.
  bool hasFinished() const { return finished; }

  // Shows or hides the runner. It is hidden permanently if its run has ended and the player has passed it
  // (`playerPassed`).
  void SetHidden(bool hide, bool playerPassed);
  void EnableVisuals(bool enable);
  void UpdateCharacterRenderer(float cameraZ);

  // Reads the z at which the run ends. `finalPosZ` returns 0 before that, and for a run without an end.
  void ReadFinalPosZ();
  float finalPosZ() const { return finalPosZ_; }

  std::shared_ptr<GhostDataReader> MyDataReader;
  bool isPlaying = false;
  bool isLocalPlaybackTest = false;  // keep the visuals of the template
  std::int32_t cycle = 0;
  std::int64_t runId = 0;
  bool hidden = false;
  std::int32_t hiddenCooldown = 0;  // time of the run clock before which `hidden` does not change
  FIELDS(isLocalPlaybackTest)

  // --- used by the movement states

  const BasicRunnerSettings* Settings = nullptr;
  engine::Vector3 position;  // copied to the transform once a frame
  engine::Vector3 movement;  // of this step
  float SpeedUpModifier = 1;
  std::int32_t currentLane = 0;
  float CurrentMovementSpeed() const { return currentMovementSpeed * SpeedUpModifier; }
  void InterruptLaneChange();

  // Returns true if all of `flags` are set.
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

  engine::Ref<MainCharacterController> mainCharacter;  // the runner that the run steers, or null
  std::unique_ptr<BasicRunnerStateMachine> movementSM;
  std::int32_t movementStateFlags = None;
  std::int64_t currentTimestampMicros = 0;
  std::int64_t timestampOffsetMicros = 0;
  float currentMovementSpeed = 0;
  std::optional<float> pace;        // metres per second; empty while the next recorded position is unknown
  std::int32_t nextPlaceIndex = 0;  // index of the event from which `pace` is calculated
  bool knockedDown = false, finished = false;
  float currentGroundY = 0;  // the height to which the runner sinks
  float jumpProgress = 0, jumpModifier = 1, jumpStartHeight = 0;
  float laneChangeProgress = 0, laneChangeStartPosX = 0, laneChangeTargetPosX = 0;
  float slideElapsed = 0;
  engine::Vector3 rampDirection;
  bool deathAnimsStarted = false;  // the fall animation moves the transform
  float finalPosZ_ = 0;
  std::vector<engine::Ref<engine::Renderer>> myRenderers;
};
