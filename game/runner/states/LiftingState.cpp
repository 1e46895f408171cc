/*
 * Carries the runner with the drone through a rise, a forward flight and a release, with the
 * values of the ride kept in `ride`. Nothing moves in `Tick` until the drone has found a safe
 * spot. Then the drone's obstacle checks decide whether speed and height should go up or down,
 * these trends are applied, and lane changes come last. Some steps move the transform at once,
 * others go through the shared `Movement`. `LateTick` puts the drone at the runner and hangs the
 * model from the drone's bone. `RequestSlide` ends the ride and marks the drop for
 * `DroppingState`.
 */
#include "game/runner/states/LiftingState.hpp"

#include "engine/animation/Animator.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/presentation/audio/AudioClips.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/drone/RotoNPC.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/movement/RunnerSupport.hpp"
#include "game/ui/race/UiCanvas_GamePlay.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/util/gameplay/Gval.hpp"

#include <utility>

using engine::RayHit;
using engine::Vector3;
using RunnerSupport::count;
using RunnerSupport::hundredths;
using RunnerSupport::level;
using RunnerSupport::record;
using RunnerSupport::recordPosition;
using RunnerSupport::topOf;
using Blocked = RotoNPC::BlockedDirection;

namespace {

// Takes the display from the list of screens, because the level knows it only in a race.
void showDroneInstruction(bool show) {
  if (const auto display = GUIPanels::instance->GetInstance<UiCanvas_GamePlay>()) display->SetRotoInstruction(show);
}

}  // namespace

RotoNPC& LiftingState::rotoNPC() const { return *runner.RotoNPC; }

// Replaces the whole ride, so the other values go back to their defaults, with `liftingUp` true.
void LiftingState::InitProgressValues() { ride = {.endHeightValue = settings().LiftHeight}; }

void LiftingState::OnStateEnter() {
  InitProgressValues();
  InProgress = runner.IgnoreHoles = true;
  runner.ControlState = CONTROLSTATE::NoControl;
  runner.SetSpeedUpModifier(1);
  runner.SetActiveCollider(runner.RotoCollider);
  runner.transform().setPosition(rotoNPC().rotoCurrentPos);
  rotoNPC().fadeAwaySpeed = settings().RotoFadeAwaySpeed;
  rotoNPC().RotoActivation();

  rootDefaultRotation = animator().transform().localRotation();
  // The lean of a speed pad has ended by the end of the ride.
  if (runner.LaneSpeedUpModifier != 1) rootDefaultRotation = {};
  animator().setBool(liftingUpID, true);
  record(runner, &GhostDataRecorder::ReviveLiftUp);
  count(RUNTIMESTAT::Falls, isPlayer());
  level().PlayRotoSound(isPlayer());
  level().StopCharacterSoundLooping(AudioEffectLoopingClips::SFX_Roto_Loop, isPlayer());
  level().PlayCharacterSoundLooping(AudioEffectLoopingClips::SFX_Roto_Loop, isPlayer());
  if (isPlayer()) showDroneInstruction(true);
}

void LiftingState::Tick() {
  if (!rotoNPC().safeSpotFound) return;
  // Once the first request has waited for the drone to turn, this stays true for the rest of the
  // ride.
  if (ride.LaneChangeRequestPending && rotoNPC().RotoTurnAnimFinished()) ride.laneChangeEnabled = true;
  if (!ride.rotoSteering && runner.Position().y > 0) StartSteering();

  // `LiftUp` sets the forward step to 0, so `CarryForward` must run after it to move the runner
  // forward during the rise.
  if (ride.liftingUp) LiftUp();
  if (ride.movingForward) CarryForward();
  SpeedChange();
  HeightChange();
  addTimeTo(&RuntimeStatistics::helicopterTime);
  if (ride.laneChangeEnabled && ride.LaneChangeRequestPending) PerformLaneChange();
  if (ride.LaneChangeInProgress) LaneChangeProgressCheck();
}

void LiftingState::LateTick() {
  recordPosition(runner);
  rotoNPC().transform().setPosition(runner.Position());
  if (const engine::Ref<engine::Transform> bone = rotoNPC().rotoMasterBoneTransform) {
    animator().transform().setPosition(bone->position() - bone->up() * 0.6f);
    animator().transform().setRotation(engine::Quaternion::look(Vector3::forward, bone->up()));
  }
}

void LiftingState::OnStateExit() {
  InProgress = runner.IgnoreHoles = false;
  runner.ControlState = CONTROLSTATE::FullControl;
  runner.SetActiveCollider(runner.StandCollider);
  if (runner.RotoNPC && rotoNPC().activeAndEnabled()) rotoNPC().DropAndFadeAway();

  // `LateTick` placed the model in world space, so its local rotation and position have to be
  // restored.
  animator().transform().setLocalRotation(rootDefaultRotation);
  animator().transform().setLocalPosition({});
  animator().setBool(liftingUpID, false);
  level().StopCharacterSoundLooping(AudioEffectLoopingClips::SFX_Roto_Loop, isPlayer());
  if (isPlayer()) showDroneInstruction(false);
  runner.MainController->EnableShadow(runner.Position());
}

// --- rising out of the hole

void LiftingState::StartSteering() {
  ride.rotoSteering = true;
  rotoNPC().StartAvoidance();
  runner.CurrentLane = LevelController::GetClosestLane(runner.Position().x);
  const float clearHeight = rotoNPC().GetForwardHitObstacleHeight();
  // Compared before the end height is raised, since afterwards it could not be lower. With a lift
  // height of 8, a clear height of 11 sets the flag and raises the end to 11, while 6 leaves both
  // as they are.
  ride.highObstacleFront = clearHeight > ride.endHeightValue;
  ride.endHeightValue = std::max(ride.endHeightValue, clearHeight);
}

void LiftingState::LiftUp() {
  constexpr float inputsAllowedYPos = -5, lowestEnd = 4, freeSky = 15;
  const float y = runner.Position().y;
  if (y > inputsAllowedYPos && !std::exchange(ride.liftedAboveGround, true)) {
    setCamera(FollowerSettingType::RotoLifted);
    runner.ControlState = CONTROLSTATE::RotoControl | CONTROLSTATE::InputControl;
  }
  runner.Movement.z = 0;

  // The last step is cut to what is left. At 7.9 with an end of 8 and a step of 0.15, the runner
  // rises by 0.1 and the rise ends. It cannot end before steering has begun, because
  // `StartSteering` may still raise the end.
  const float left = std::max(ride.endHeightValue, lowestEnd) - y;
  const float step = stepOf(settings().LiftUpSpeed);
  moveBy(Vector3::up * std::min(step, left));
  ride.liftingUp = step < left || !ride.rotoSteering;
  // Above 15 m the flight forward may begin before the rise ends, if no high obstacle is in front.
  if (!ride.liftingUp || (y > freeSky && !ride.highObstacleFront && !rotoNPC().GetBlockedDirection(Blocked::Front)))
    EnableForwardMoving();
}

void LiftingState::EnableForwardMoving() {
  if (!std::exchange(ride.movingForward, true)) rotoNPC().Turn();
}

void LiftingState::DisableForwardMoving() {
  ride.movingForward = false;
  ride.currentSpeedUp = 0;
}

// --- flying over the track

void LiftingState::CarryForward() {
  const bool front = rotoNPC().GetBlockedDirection(Blocked::Front);
  const bool straightAhead = rotoNPC().directforwardHit;
  runner.Movement.z = front && straightAhead && rotoNPC().frontHitDistance < 2 ? 0 : stepOf(ride.currentSpeedUp);

  // Sinking starts only from more than 2 m above the lift height, and `HeightChange` ends it less
  // than 0.2 m above. With a lift height of 8, it starts above 10 and ends below 8.2, so it does
  // not start again at once.
  if (!ride.liftingUp && (front || straightAhead))
    SetHeightTrend(Trend::Up);
  else if (!ride.liftingUp && ride.heightTrend == Trend::Steady && runner.Position().y > settings().LiftHeight + 2 &&
           !rotoNPC().GetBlockedDirection(Blocked::Down))
    SetHeightTrend(Trend::Down);

  if (front && straightAhead) {
    if (ride.currentSpeedUp > 0) SetSpeedTrend(Trend::Down);
  } else if (ride.speedTrend == Trend::Steady && ride.heightTrend != Trend::Up &&
             ride.currentSpeedUp < settings().LiftForwardSpeed) {
    SetSpeedTrend(Trend::Up);
  }
}

void LiftingState::SetSpeedTrend(Trend trend) {
  // `CarryForward` can ask for the same trend on many ticks in a row. Restarting the clock each
  // time would keep the change from progressing.
  if (std::exchange(ride.speedTrend, trend) == trend) return;
  ride.speedChangeEventValue = ride.currentSpeedUp;
  ride.speedUpStartTime = runner.Now();
}

void LiftingState::SetHeightTrend(Trend trend) {
  if (std::exchange(ride.heightTrend, trend) == trend) return;
  ride.heightbeforeIncrease = runner.Position().y;
  ride.heightChangeTime = runner.Now();
}

void LiftingState::SpeedChange() {
  constexpr float forwardSpeedChangeDuration = 0.35f;
  const bool up = ride.speedTrend == Trend::Up;
  // Speeding up pauses while the drone rises over an obstacle, but slowing down goes on.
  if (ride.speedTrend == Trend::Steady || (up && ride.heightTrend == Trend::Up)) return;
  const float speedRawProgress = progressSince(ride.speedUpStartTime, forwardSpeedChangeDuration);
  const float target = up ? settings().LiftForwardSpeed : 0;
  // The end value is assigned exactly, so a stop gives 0 and `CarryForward` does not ask to slow
  // down again.
  ride.currentSpeedUp =
      speedRawProgress >= 1 ? target : engine::lerp(ride.speedChangeEventValue, target, speedRawProgress);
  if (speedRawProgress >= 1) ride.speedTrend = Trend::Steady;
}

void LiftingState::HeightChange() {
  constexpr float heightToIncrease = 3, heightDecreaseActivationTime = 4.5f;
  const auto seconds = static_cast<float>(runner.Now() - ride.heightChangeTime);
  const bool blocked = rotoNPC().GetBlockedDirection(Blocked::Down) || rotoNPC().GetBlockedDirection(Blocked::Front);

  if (ride.heightTrend == Trend::Up) {
    // The rise gains speed over 2 s. With a lift speed of 12 it is 5 m/s after 1 s and 10 m/s from
    // 2 s on.
    moveBy(Vector3::up * stepOf(engine::clamp01(seconds / 2) * settings().LiftUpSpeed / 1.2f));
    if (!blocked && runner.Position().y >= ride.heightbeforeIncrease + heightToIncrease)
      ride.heightTrend = Trend::Steady;
  } else if (ride.heightTrend == Trend::Down && seconds >= heightDecreaseActivationTime) {
    // Sinking begins after 4.5 s with a share of 0.5625, which the smoothing below turns into
    // about 0.59 of a quarter of the lift speed. The full quarter is reached after 8 s.
    const float share = engine::clamp01(seconds / 8);
    runner.Movement.y = -stepOf(share * share * (3 - 2 * share) * settings().LiftUpSpeed / 4);
    if (blocked || runner.Position().y < settings().LiftHeight + 0.2f) ride.heightTrend = Trend::Steady;
  }
}

void LiftingState::CheckHit(const RayHit& hit) {
  if (runner.Position().y < 3) return;
  const bool underside = hundredths(hit.normal.y) < 0;
  const bool faceAhead = hundredths(hit.normal.z) < 0;
  // Tested before the trend is set to up below, so the small lift is not repeated on further hits
  // during that rise.
  if (underside && !ride.liftingUp && ride.heightTrend != Trend::Up) {
    moveBy(Vector3::up * 0.0025f);
    rotoNPC().SetBlocked(Blocked::Down, true);
  }
  // A top less than 1.5 m above the bottom of the collider stops the forward step at once, while a
  // taller face slows the flight gradually.
  if (faceAhead && topOf(hit) - runner.GetColliderBottomPos().y < 1.5f)
    runner.Movement.z = 0;
  else if (faceAhead)
    SetSpeedTrend(Trend::Down);
  if ((underside || faceAhead) && !ride.liftingUp) SetHeightTrend(Trend::Up);
}

// --- lane change and release

void LiftingState::RequestLaneChange() {
  ride.LaneChangeRequestPending = true;
  if (!ride.laneChangeEnabled) rotoNPC().Turn();
}

void LiftingState::PerformLaneChange() {
  // Cleared before the check, so a request that finds the lane blocked is dropped and not
  // repeated.
  ride.LaneChangeRequestPending = false;
  const float x = runner.Position().x;
  const float endX = LevelController::GetLaneXPos(runner.RequestedLane, 1);

  // The drone only checks the way ahead. It does not change lane if a wall there is too close for it to rise in time.
  const float reach = ride.currentSpeedUp * settings().RotoLaneChangeDuration + 2;
  engine::Ref<engine::Collider> inTheWay[1];
  const Vector3 center{endX, runner.BodyCenter().y, runner.Position().z + reach / 2};
  if (engine::Physics::overlapBox(center, {0.5f, 0.5f, reach / 2 + 0.5f}, Gval::LayerMask_Ground, inTheWay) > 0) return;

  ride.laneChangeStartX = x;
  ride.laneChangeEndX = endX;
  ride.laneChangeStartTime = runner.Now();
  ride.LaneChangeInProgress = true;
  runner.PreviousLane = std::exchange(runner.CurrentLane, runner.RequestedLane);
  rotoNPC().PlayLaneChangeAnimation(endX > x ? 1 : -1);
}

void LiftingState::LaneChangeProgressCheck() {
  const float laneChangeRawProgress = progressSince(ride.laneChangeStartTime, settings().RotoLaneChangeDuration);
  if (laneChangeRawProgress < 1) {
    const float share = settings().WallClimbLaneChangeMovementCurve.evaluate(laneChangeRawProgress);
    runner.Movement.x = engine::lerp(ride.laneChangeStartX, ride.laneChangeEndX, share) - runner.Position().x;
    return;
  }
  ride.LaneChangeInProgress = false;
  runner.SetX(ride.laneChangeEndX);
  runner.PreviousLane = runner.CurrentLane;
  // Must run after `LaneChangeInProgress` is cleared, or `RequestSlide` would only store the
  // request again.
  if (std::exchange(ride.SlideRequestPending, false)) RequestSlide();
}

void LiftingState::RequestSlide() {
  if (ride.LaneChangeInProgress) {
    ride.SlideRequestPending = true;
  } else if (runner.Position().y > 2.5f) {
    DisableForwardMoving();
    // Set before the exit call, because `DroppingState` reads `DropFromRoto` on entry to choose
    // the kind of fall.
    runner.DropInProgress = runner.DropFromRoto = true;
    runner.OnLiftingStateExit();
    level().PlayRotoReleaseSound(isPlayer());
  }
}
