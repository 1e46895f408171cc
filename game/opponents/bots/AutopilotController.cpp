#include "game/opponents/bots/AutopilotController.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Random.hpp"
#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/opponents/bots/BotMovement.hpp"
#include "game/opponents/bots/BotScanMode.hpp"
#include "game/opponents/bots/MissionObject.hpp"
#include "game/opponents/race/MultiplayerController.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/util/gameplay/Gval.hpp"

COMPONENT(AutopilotController, engine::Behaviour);

AutopilotController::AutopilotController() = default;
AutopilotController::~AutopilotController() = default;

void AutopilotController::onCreate() {
  if (!missionObject) missionObject = getComponent<MissionObject>();
  if (!basicRunner) basicRunner = getComponent<BasicRunnerController>();
  if (basicRunner) missionObject = nullptr;
  frameCountOffset = engine::Random::range(0, 100);
}

void AutopilotController::onStart() {
  if (!useNewBotMechanics) scanMode = std::make_unique<BotScanMode>(*this);
}

void AutopilotController::onDisable() {
  if (scanMode) scanMode->StopExecuting();
}

// Ends a boost, because the runner may continue to exist without this controller.
void AutopilotController::onDestroy() {
  if (std::exchange(isBoosting, false) && basicRunner) basicRunner->SpeedBoostModifier = 1;
}

// --- start and finish

void AutopilotController::StartAutopilot() {
  if (!basicRunner) return;
  basicRunner->MainController->EnableCharacter();
  basicRunner->ControlState = CONTROLSTATE::FullControl;
  basicRunner->GetAnimator()->setTrigger(RunnerAnimatorIds::RunId);
  basicRunner->SetSpeedUpModifier(engine::Random::range(0.5f, 1.5f));
  basicRunner->SetRunningState();
  autopilotMachenics = std::make_unique<BotMovement>(*this);
  Finished = false;
}

void AutopilotController::StartAutoplay() {
  skill = 100;
  behavior = ResLoad::instance->BotBehaviors->GetBehaviorDefinition(BotBehaviorAsset::BotLevel::Grandmaster);
  nextBoost = behavior.FirstBoostInSec;
  const auto asset = ResLoad::LoadBundleAsset<BotPersonalityAsset>("XFiles/BotPersonality", ResLoad::AssetExtension);
  if (asset && !asset->personalities.empty()) personality = asset->personalities.back();
  skillLevel = AutopilotSkillLevel::Max;
  isMainPlayer = true;
  autopilotMachenics = std::make_unique<BotMovement>(*this);
}

void AutopilotController::StopAutopilot() {
  StopBoosting();
  if (!basicRunner) return;
  MainCharacterController& character = *basicRunner->MainController;
  character.DisableCharacter();
  basicRunner->ControlState = CONTROLSTATE::NoControl;
  character.MyAnimator->resetTriggers();
  character.PlayAnimation("MoveToPos", "Super_Brinmo_MM_Move_To_Position");
  character.MyAnimator->setTrigger(RunnerAnimatorIds::PrepareID);
  character.MyAnimator->setBool(RunnerAnimatorIds::SuperHeroID, false);
}

void AutopilotController::RunEnd() {
  Finished = true;
  basicRunner->ControlState = CONTROLSTATE::NoControl;
  StopBoosting();
}

void AutopilotController::Teleport(const engine::Vector3& toPos) {
  telePosition = toPos;
  hasTeleport = true;
}

void AutopilotController::Death(float /*zPos*/) {
  if (!basicRunner) return;
  if (const auto& race = LevelController::instance->multiplayerController) race->OnMultiplayerOpponentFallen(true);
  setEnabled(false);
}

// --- frame update

void AutopilotController::onFrame() {
  if (Finished) basicRunner->SpeedBoostModifier = 0;
  // The player's runner, and this controller with it, outlives the level.
  if (Finished || Finishsing || !LevelController::instance) return;
  if (scanMode) return scanMode->Tick();
  if (!basicRunner) return;

  CheckBlockActivePosition();
  if (isBlocked(WaitForBlockActive)) return;
  CheckPendingTeleport();
  if (autopilotMachenics) autopilotMachenics->Tick();
}

void AutopilotController::CheckBlockActivePosition() {
  constexpr float trackNeededAhead = 20;
  const bool hasWaited = isBlocked(WaitForBlockActive);
  const bool mustWait =
      LevelController::instance->LastActiveBlockPosZ() <= basicRunner->Position().z + trackNeededAhead;
  if (!hasWaited && !mustWait) return;

  // This comes first because it may end the ride, which changes the control state.
  if (mustWait && basicRunner->IsIn(MOVEMENTSTATE::Lifting)) basicRunner->RequestSlide();

  // The runner's movement state stays active during the wait and may set another control state, even in the frame in
  // which the wait ends.
  CONTROLSTATE& control = basicRunner->ControlState;
  const bool heldByItsState = basicRunner->IsIn(MOVEMENTSTATE::FreeFalling, MOVEMENTSTATE::Dead);
  if (!hasWaited || control != CONTROLSTATE::NoControl || heldByItsState) controlAfterWaiting = control;

  if (mustWait) {
    EnableBlocker(WaitForBlockActive);
    control = CONTROLSTATE::NoControl;
  } else {
    autopilotBlockers &= ~WaitForBlockActive;
    control = controlAfterWaiting;
  }
}

void AutopilotController::CheckPendingTeleport() {
  if (!hasTeleport) return;
  if (transform().position().z < telePosition.z) {
    transform().setPosition(telePosition);
    basicRunner->ChangeMovementState(MOVEMENTSTATE::Running);
  }
  if (transform().position().x != telePosition.x) basicRunner->SetX(telePosition.x);
}

// --- waiting

void AutopilotController::SetPausedUntilWorldZ(float z) {
  pausedUntilWorldZ = z;
  EnableBlocker(WaitForWorldZ);
}

bool AutopilotController::passWaits() {
  if (isBlocked(WaitForWorldZ) && basicRunner->Position().z < pausedUntilWorldZ) return false;
  if (isBlocked(WaitForJumpStart))
    jumpEndPos = basicRunner->JumpInProgress
                     ? basicRunner->jumpStartPos + engine::Vector3::forward * basicRunner->jumpDistance
                     : engine::Vector3::zero;
  autopilotBlockers &= ~(WaitForWorldZ | WaitForJumpStart);
  return true;
}

bool AutopilotController::IsCheckFrame() {
  if (engine::Time::timeScale() <= 0) return false;
  return std::exchange(checkSafeLaneAgainImmediate, false) ||
         (engine::Time::frameCount() + frameCountOffset) % std::max(interval, 1) == 0;
}

// --- actions

void AutopilotController::PerformBasicRunnerAction() {
  using namespace LaneStateFlags;
  if (!basicRunner || !basicRunner->enabled()) return;
  if (basicRunner->CurrentLane != safeLane.lane) return approachSafeLane();

  if (safeLane.CheckFlagAny(Slide | QuicklandCantReachObstacle | QuicklandToTopOfObstacle)) {
    slide();
  } else if (safeLane.CheckFlag(Jump)) {
    jump(Jump, 0.2f);
  } else if (safeLane.CheckFlag(LandToTopOfObstacle)) {
    SetPausedUntilWorldZ(safeLane.obstacleFrontZ + 0.01f);
    checkSafeLaneAgainImmediate = true;
    ActionTaken(true, LandToTopOfObstacle);
  } else if (safeLane.CheckFlag(Hole)) {
    jump(Hole, 5);
  } else if (safeLane.CheckFlag(Ramp)) {
    // The collider may have been destroyed. The action is cleared anyway, because it would stay pending otherwise.
    if (safeLane.collider) SetPausedUntilWorldZ(safeLane.collider->bounds().max.z);
    ActionTaken(true, Ramp);
  } else if (safeLane.CheckFlag(Trampoline)) {
    skipTrampolineZ = safeLane.obstacleFrontZ + 5;
    SetPausedUntilWorldZ(skipTrampolineZ);
    EnableBlocker(WaitForJumpStart);
    ActionTaken(true, Trampoline);
  } else {
    ActionTaken(false, All);
  }
}

void AutopilotController::approachSafeLane() {
  if (LevelController::IsLaneOutOfBounds(safeLane.lane)) return ActionTaken(false, LaneStateFlags::All);
  if (isChangingLane()) return;
  ActionTaken(true, LaneStateFlags::Empty);
  swipeTo(safeLane.lane - basicRunner->CurrentLane);
}

void AutopilotController::slide() {
  using namespace LaneStateFlags;
  const std::int32_t quickLanding = safeLane.flags & (QuicklandCantReachObstacle | QuicklandToTopOfObstacle);
  if (!quickLanding && !SlideTimingOk()) return;
  if (safeLane.CheckFlag(Slide)) {
    if (safeLane.collider) SetPausedUntilWorldZ(safeLane.collider->bounds().max.z + 1);
  } else if (quickLanding == QuicklandToTopOfObstacle) {
    SetPausedUntilWorldZ(safeLane.obstacleFrontZ);
  }
  checkSafeLaneAgainImmediate = true;
  jumpEndPos = {};
  ActionTaken(true, Slide | quickLanding);
  basicRunner->Slide(swipeDistance);
}

void AutopilotController::jump(std::int32_t reason, float pauseBeyondObstacle) {
  if (!JumpTimingOk()) return;
  SetPausedUntilWorldZ(safeLane.obstacleFrontZ + pauseBeyondObstacle);
  EnableBlocker(WaitForJumpStart);
  checkSafeLaneAgainImmediate = true;
  ActionTaken(true, reason);
  basicRunner->Jump(swipeDistance);
}

bool AutopilotController::JumpTimingOk() const {
  const float reach = safeLane.CheckFlag(LaneStateFlags::Hole) ? 2 : 0.4f * basicRunner->Settings->JumpDistance;
  return safeLane.obstacleFrontZ <= basicRunner->Position().z + reach;
}

bool AutopilotController::SlideTimingOk() const {
  const BasicRunnerSettings& settings = *basicRunner->Settings;
  const engine::Vector3 position = basicRunner->Position();
  if (!basicRunner->IsInAir()) return safeLane.obstacleFrontZ <= position.z + 0.75f * settings.SlideDistance;
  const float height = std::isnan(safeLane.obstacleY) ? 0 : std::max(0.0f, position.y - safeLane.obstacleY);
  const float whileFalling = height / settings.QuickLandingSpeed * basicRunner->CurrentMovementSpeed();
  return safeLane.obstacleFrontZ <= position.z + whileFalling + 0.75f * settings.QuickLandingRollDistance;
}

void AutopilotController::ActionTaken(bool clearBadLanes, std::int32_t clearFlags) {
  framesSinceAction = 0;
  safeLane.ClearFlag(clearFlags | LaneStateFlags::IsBad);
  if (clearBadLanes) badLanes.clear();
}

void AutopilotController::swipeTo(std::int32_t side) {
  side < 0 ? basicRunner->MoveLeft(swipeDistance) : basicRunner->MoveRight(swipeDistance);
}

void AutopilotController::SafeLandingClimbingBlocked() {
  const std::int32_t side = engine::Random::range(0, 2) == 1 ? 1 : -1;
  swipeTo(LevelController::IsLaneOutOfBounds(basicRunner->CurrentLane + side) ? -side : side);
}

bool AutopilotController::isChangingLane() const {
  return basicRunner->LaneChangeInProgress || basicRunner->LaneChangeRequestPending;
}

bool AutopilotController::isClimbingStraight() const {
  return basicRunner->IsIn(MOVEMENTSTATE::WallClimb) && std::abs(basicRunner->Movement.x) < 0.01f && !isChangingLane();
}

// --- decisions

void AutopilotController::SafeLanding(LaneState& laneState, bool force) {
  const bool landsQuickly = MakeDecision(behavior.QuickLandingPercent) || force;
  if (!landsQuickly) return SetPausedUntilWorldZ(laneState.obstacleFrontZ);
  laneState.obstacleFrontZ = -1;
  laneState.ClearFlag(LaneStateFlags::OnHighGround);
  laneState.EnableFlag(LaneStateFlags::QuicklandToTopOfObstacle | LaneStateFlags::Slide);
}

bool AutopilotController::MakeDecision(float percentage, std::int32_t min, std::int32_t max) {
  return static_cast<float>(engine::Random::range(min, max)) < percentage;
}

bool AutopilotController::CanJumpOver(const LaneState& laneState, const engine::Vector3& currentPos) const {
  const BasicRunnerSettings& settings = *basicRunner->Settings;
  const bool isSecondJump = basicRunner->IsInAir() || basicRunner->CurrentJumpIndex == 1;
  return laneState.obstacleTopY <= currentPos.y + (isSecondJump ? settings.DoubleJumpHeight : settings.JumpHeight);
}

bool AutopilotController::CanJumpOver(const LaneObject& laneObject) {
  const LaneObjectType type = laneObject.ObjectType;
  return (type >= LaneObjectType::Obstacle_H1 && type <= LaneObjectType::Obstacle_H1W3g) ||
         type == LaneObjectType::Obstacle_LH1W5;
}

bool AutopilotController::IsMovementStateOkForJump(MOVEMENTSTATE state) {
  using enum MOVEMENTSTATE;
  return state != Jumping && state != Dropping && state != QuickLanding && state != FreeFalling;
}

float AutopilotController::GetRandomActionChance() const {
  switch (skillLevel) {
    case AutopilotSkillLevel::Low: return 0.3f;
    case AutopilotSkillLevel::Medium: return 0.15f;
    case AutopilotSkillLevel::High: return 0.05f;
    case AutopilotSkillLevel::OnlyRandom: return 1;
    default: return 0;
  }
}

// --- boosting

engine::Routine AutopilotController::Boosting() {
  const GeneralConfigsAsset::BoosterInfo booster = ResLoad::instance->GeneralConfigs->boosterInfo;
  isBoosting = true;
  float boost = 0;
  for (float stamina = booster.staminaStart; stamina > 0 && !InPreventBoostRange();) {
    boost = engine::lerp(boost, booster.speedBoostMultiplier, MainBase::deltaTime * booster.speedBoostSmoothing);
    basicRunner->SpeedBoostModifier = 1 + boost;
    stamina -= MainBase::deltaTime * booster.speedBoostStaminaDrain;
    co_await engine::nextFrame;
  }
  basicRunner->SpeedBoostModifier = 1;
  isBoosting = false;
  boostUsed = 0;
  nextBoost = behavior.SequenceBoostInSec;
}

bool AutopilotController::InPreventBoostRange() const {
  const engine::Vector3 apart = basicRunner->Position() - Gval::playerTransform->position();
  return std::abs(apart.x) <= behavior.PreventBoostWide && std::abs(apart.z) <= behavior.PreventBoostFar;
}
