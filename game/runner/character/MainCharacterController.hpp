#pragma once

#include "game/framework/input/SwipeType.hpp"
#include "game/opponents/ghosts/GhostDataForward.hpp"
#include "game/runner/character/CharacterController.hpp"
#include "game/runner/paths/PathSlices.hpp"

#include <functional>
#include <limits>
#include <memory>

class BasicRunnerController;
class GadgetSystem;
class LaneObject;
class LevelTrigger;
class MovementController;
class NameTag;
class StatSystem;
struct GadgetConfigValue;
struct GadgetProgress;
namespace engine {
class ImpulseSource;
struct RayHit;
}  // namespace engine

// Controls the hero or a bot. It passes swipes to the active movement controller, reacts to hits, ends and continues
// the run, and puts a character that has left the track back on it.
class MainCharacterController : public MabbetRozadev::CharacterController {
public:
  ENUM_IN_CLASS(CharacterState, std::int8_t, Alive, Dead, Paused)
  ENUM_IN_CLASS(
      EndGameSituation, std::uint8_t, None, Collision, Drop, MissionTargetReached, MissionOutOfEnergy, MultiplayerWin)

  // A lane to run in, and the action needed there.
  struct SafeLane {
    std::int32_t lane = 0;
    bool needToJump = false, needToSlide = false, isRamp = false, isBad = false, used = false, isHole = false;
    float obstacleZ = std::numeric_limits<float>::quiet_NaN();
  };

  static constexpr float HitDuration = 2;  // seconds during which `FullHitOn` or `PartialHitOn` stays true after a hit

  CharacterState MyState{};  // change it with `SetState`
  engine::Ref<BasicRunnerController> BasicRunner;
  engine::Ref<NameTag> nameTag;
  engine::Ref<GadgetSystem> gadgetSystem;  // null without a gadget
  engine::Ref<::StatSystem> StatSystem;    // null before `SetStat` is called
  engine::Ref<MovementController> ActiveController, PreviousController;
  engine::Ref<LevelTrigger> GameModeActivator;
  engine::Ref<engine::ImpulseSource> cameraImpulseSource;
  bool FullHitOn = false, PartialHitOn = false;  // hit from the front, hit from the side
  double FullHitTime = 0, PartialHitTime = 0;
  SWIPETYPE lastSwipeType{};
  bool trackStuntLaneMisses = false, stuntLaneMissed = false;
  bool isInvulnerable = false;
  bool continueTimerRunning = false;
  bool IsHolding = false;
  std::int32_t Step = 0;  // the current speed step
  engine::RoutineHandle InvulnerabilityHandle;
  std::shared_ptr<GhostDataRecorder> ghostDataRecorder;  // recording of this character's run, until it is saved

  CharacterState State() const { return MyState; }
  // Sets the state. While the player's character is not `Alive`, the energies of the level are paused.
  void SetState(CharacterState state);
  bool AllowCameraControl() const { return characterType == CharacterType::Player; }

  // --- enabling and disabling

  void EnableCharacter();
  void DisableCharacter();
  void DisableAllControllers();
  // In the default game mode, makes `BasicRunner` the active controller.
  void CheckGameMode(float changeDistance);
  void ChangeActiveController(
      engine::Ref<MovementController> nextActiveController, float changeDistance, bool changeCurveSettings);
  // Called when the tuning asset has changed.
  void GeneralConfigsReload();

  // --- stats and gadget

  // Uses the saved stats for the player's runner (`IsPlayerController`), and random ones for all others.
  void SetStat();
  // Replaces the current gadget. `item` may be null. The body shows the item until its model is rebuilt.
  void SetGadget(const GadgetItem* item, const GadgetProgress& gadgetProgress, const GadgetConfigValue& configValue);
  void RechargeGadget(float reduceDuration);

  // --- swipes and keys

  void HandleTapStart() {}
  // Ends a hold.
  void HandleTapEnd();
  // Returns true if the character starts to hold, and false if it is already holding.
  bool HandleHold();
  // Returns `SWIPETYPE::None` if this is not the player's character.
  SWIPETYPE HandleSwipeInput(float distanceX, float distanceY);
  // The arrow keys act as swipes, the space bar as a hold.
  void CheckKeyboardInput();

  // --- speeds in metres per second

  float GetMovementSpeed() const;
  float GetDefaultModeMovementSpeed() const;
  // Returns the speed without the effects that slow the runner down.
  float GetBaseMovementSpeed() const;
  float GetDefaultModeBaseMovementSpeed() const;
  // Increases the speed by one step, unless the last step is reached.
  void IncreaseSpeed(bool checkMinSpeed);
  bool CheckMinSpeedReached() const { return true; }

  // --- the run

  // Continues the run after a turn of the track.
  void Continue();
  // Called when the player has chosen to continue the run.
  void ContinueRun();
  void RunResumed();
  void EndRun();
  void EndMultiplayerRun();
  void ShowGameOverPanel() { EndRun(); }
  void ShowContinueRunPanel();
  // Continues the run as if the player had pressed the button of that screen.
  void AutoResumeRun();
  // Waits for `seconds` of real time, not counting the pause menu. Then calls `callback`, unless the timer was
  // cancelled.
  engine::Routine ContinueTimer(
      std::function<void()> callback, float seconds, bool animatorUnscaled, bool cameraUnscaled);
  void CancelContinueTimer() { continueTimerRunning = false; }
  void ContinueTimerEnded() { continueTimerRunning = false; }
  // Ends the recording and passes it to the level, which saves it.
  void SaveGhostData();
  std::int32_t CurrentTimestampMicros() const;
  void WinConditionReached(EndGameSituation situation);
  bool IsWinConditionReached(EndGameSituation) const { return false; }
  bool IsLaneHeightChangeOngoing() const { return false; }
  void PlayMissionVictorySequence();
  void LoadMissionCompletedMenu();
  // Lets an `AutopilotController` with the skill of the best bot steer the runner.
  void StartAutopilot();
  void StopAutopilot();

  // --- hits

  void HeadOnCollision(engine::Ref<LaneObject> obstacle);
  void SideCollision();
  bool IsInvulnerable() const { return isInvulnerable; }
  void SetInvulnerable(float duration) { SetInvulnerable(true, duration); }
  // With a `duration` of 0, the state stays until it is changed. Otherwise it ends after `duration` seconds.
  void SetInvulnerable(bool on, float duration);

  // --- safe places, from the grid of `PathSliceBuilder`

  // Returns the free metres ahead in one cell, or -1 if there are none. With `allowSearchBelow`, the ground below rows
  // 1 and 2 must be free, too.
  static float LaneSafeDistanceLeft(
      std::int32_t row, std::int32_t col, float posZ, bool allowSearchBelow, float minDistanceOnTrigger);
  // Returns the metres to the end of the slice at `posZ`, free or not. Returns minus infinity if there is no slice.
  static float GetSliceDistanceLeft(
      std::int32_t row, std::int32_t col, float posZ, Slice::FieldType& fieldType, Slice::Change& forceChange);
  // Returns the index of the largest value, the first one if there are several.
  static std::int32_t GetBestIndex(std::span<const float> values, float& best);
  // Moves the character sideways or up. It stays in place if nothing is safe.
  void MoveToSafeLane(bool allowMoveForward, bool allowDoubleLaneChange);
  // Moves the character ahead. `safetyCounter` limits the further attempts if the place is above a hole.
  void MoveToSafeContinueSpot(std::int32_t safetyCounter);
  void WarpToPos(engine::Vector3 pos, std::int32_t row, std::int32_t col, std::int32_t safetyCounter);
  SafeLane GetSafestLane(TransformRef t, std::int32_t currentLane, float minDistance) const;
  SafeLane GetSafeLaneBoxCast(float checkDistance) const;
  engine::RayHit RaycastObjectInLane(std::int32_t lane, const engine::Vector3& pos, float distance) const;
  std::vector<engine::Ref<LaneObject>> GetCollectablesInFront(float range) const;

  void SetItemHighJumpEnabled(bool enabled) override;
  void DestroyVehicle() override;

  void onCreate() override;
  void onStart() override;
  void onFrame() override;
  void onDestroy() override;

  FIELDS(BasicRunner)

private:
  bool isPlayer() const { return characterType == CharacterType::Player; }
  engine::Routine stayInvulnerable(float duration);
  void restoreTimeScale();
};
