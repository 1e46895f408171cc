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

// The brain of the hero or of a bot: it hands the gestures to the way of moving that is now active, answers hits, ends
// and continues the run, and puts a lost character back on the track.
class MainCharacterController : public MabbetRozadev::CharacterController {
public:
  ENUM_IN_CLASS(CharacterState, std::int8_t, Alive, Dead, Paused)
  ENUM_IN_CLASS(
      EndGameSituation, std::uint8_t, None, Collision, Drop, MissionTargetReached, MissionOutOfEnergy, MultiplayerWin)

  // Where to run, and what it takes there.
  struct SafeLane {
    std::int32_t lane = 0;
    bool needToJump = false, needToSlide = false, isRamp = false, isBad = false, used = false, isHole = false;
    float obstacleZ = std::numeric_limits<float>::quiet_NaN();
  };

  static constexpr float HitDuration = 2;  // seconds for which a hit is remembered

  CharacterState MyState{};  // written through SetState
  engine::Ref<BasicRunnerController> BasicRunner;
  engine::Ref<NameTag> nameTag;
  engine::Ref<GadgetSystem> gadgetSystem;  // none without a gadget
  engine::Ref<::StatSystem> StatSystem;    // none before SetStat
  engine::Ref<MovementController> ActiveController, PreviousController;
  engine::Ref<LevelTrigger> GameModeActivator;
  engine::Ref<engine::ImpulseSource> cameraImpulseSource;
  bool FullHitOn = false, PartialHitOn = false;  // head-on, from the side
  double FullHitTime = 0, PartialHitTime = 0;
  SWIPETYPE lastSwipeType{};
  bool trackStuntLaneMisses = false, stuntLaneMissed = false;
  bool isInvulnerable = false;
  bool continueTimerRunning = false;
  bool IsHolding = false;
  std::int32_t Step = 0;  // of the speed
  engine::RoutineHandle InvulnerabilityHandle;
  std::shared_ptr<GhostDataRecorder> ghostDataRecorder;  // of the own run, until it is saved

  CharacterState State() const { return MyState; }
  // A player who is not alive is held in place.
  void SetState(CharacterState state);
  bool AllowCameraControl() const { return characterType == CharacterType::Player; }

  // --- switching on and off

  void EnableCharacter();
  void DisableCharacter();
  void DisableAllControllers();
  // In the default mode of the level the runner takes over.
  void CheckGameMode(float changeDistance);
  void ChangeActiveController(
      engine::Ref<MovementController> nextActiveController, float changeDistance, bool changeCurveSettings);
  // The tuning asset has changed.
  void GeneralConfigsReload();

  // --- stats and gadget

  // The saved ones for the player's runner (IsPlayerController), drawn ones for all others.
  void SetStat();
  // In place of the present one. The body wears the item, which may be none, until its model is built anew.
  void SetGadget(const GadgetItem* item, const GadgetProgress& gadgetProgress, const GadgetConfigValue& configValue);
  void RechargeGadget(float reduceDuration);

  // --- gestures and keys

  void HandleTapStart() {}
  // Ends a hold.
  void HandleTapEnd();
  // True when the character begins to hold, not while it holds already.
  bool HandleHold();
  // None when this is not the player's character.
  SWIPETYPE HandleSwipeInput(float distanceX, float distanceY);
  // The arrows are swipes, the space bar is a hold.
  void CheckKeyboardInput();

  // --- speeds, in metres a second

  float GetMovementSpeed() const;
  float GetDefaultModeMovementSpeed() const;
  // Without what slows it down.
  float GetBaseMovementSpeed() const;
  float GetDefaultModeBaseMovementSpeed() const;
  // One step, up to the last.
  void IncreaseSpeed(bool checkMinSpeed);
  bool CheckMinSpeedReached() const { return true; }

  // --- the run

  // Runs on after a turn of the track.
  void Continue();
  // The player chose to go on.
  void ContinueRun();
  void RunResumed();
  void EndRun();
  void EndMultiplayerRun();
  void ShowGameOverPanel() { EndRun(); }
  void ShowContinueRunPanel();
  // As if the player had pressed that screen's button.
  void AutoResumeRun();
  // Counts real seconds outside of the pause menu, then calls back, unless it was cancelled.
  engine::Routine ContinueTimer(
      std::function<void()> callback, float seconds, bool animatorUnscaled, bool cameraUnscaled);
  void CancelContinueTimer() { continueTimerRunning = false; }
  void ContinueTimerEnded() { continueTimerRunning = false; }
  // Closes the recording and hands it to the level.
  void SaveGhostData();
  std::int32_t CurrentTimestampMicros() const;
  void WinConditionReached(EndGameSituation situation);
  bool IsWinConditionReached(EndGameSituation) const { return false; }
  bool IsLaneHeightChangeOngoing() const { return false; }
  void PlayMissionVictorySequence();
  void LoadMissionCompletedMenu();
  // The best bot drives.
  void StartAutopilot();
  void StopAutopilot();

  // --- hits

  void HeadOnCollision(engine::Ref<LaneObject> obstacle);
  void SideCollision();
  bool IsInvulnerable() const { return isInvulnerable; }
  void SetInvulnerable(float duration) { SetInvulnerable(true, duration); }
  // Without a duration it stays so.
  void SetInvulnerable(bool on, float duration);

  // --- safe places, by the grid of PathSliceBuilder

  // Free metres ahead in one cell; -1 for none. With `allowSearchBelow` the ground under rows 1 and 2 counts, too.
  static float LaneSafeDistanceLeft(
      std::int32_t row, std::int32_t col, float posZ, bool allowSearchBelow, float minDistanceOnTrigger);
  // What is left of the slice at this place, free or not; minus infinity without one.
  static float GetSliceDistanceLeft(
      std::int32_t row, std::int32_t col, float posZ, Slice::FieldType& fieldType, Slice::Change& forceChange);
  // The first of the largest.
  static std::int32_t GetBestIndex(std::span<const float> values, float& best);
  // Sideways or up; it stays where it is when nothing is safe.
  void MoveToSafeLane(bool allowMoveForward, bool allowDoubleLaneChange);
  // Ahead. The counter bounds how often it tries anew above a hole.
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
