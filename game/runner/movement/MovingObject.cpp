/*
 * Moves an object along the track by planning a movement, testing it and only then applying it. A
 * frame is cut into steps that share `Movement`: the forward part is set first, subclasses add to
 * it, the collider is swept along it, and the handlers of the hits may still change it before the
 * position is set. Colliders touched in one step are compared with those of the step before, which
 * decides between enter, stay and exit. The applied distance feeds the run's statistics and the
 * building of the track, and for a player it is held back while the track ahead is too short.
 */
#include "game/runner/movement/MovingObject.hpp"

#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/LoadingScreenBase.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerSettings.hpp"
#include "game/runner/movement/RunnerSupport.hpp"
#include "game/runner/skills/EnergyController.hpp"
#include "game/ui/race/UiCanvas_GamePlay.hpp"
#include "game/util/gameplay/Gval.hpp"

#include <algorithm>

COMPONENT(MovingObject, engine::Behaviour);

using engine::Physics;
using engine::RayHit;
using engine::Vector3;
using RunnerSupport::configs;
using RunnerSupport::isOnLayer;
using RunnerSupport::level;
using RunnerSupport::runRecord;
using RunnerSupport::vectorText;

namespace {

// The line casts for walls and ground are about one metre long. A longer step could carry a runner through a hurdle or
// a roof.
constexpr float longestStepMetres = 1.05f;
// Limits the steps of a slow runner, for which the length limit alone would allow very long times.
constexpr float longestStepSeconds = 0.034f;
// This cap wins over both limits: a frame that needs more steps gets ten longer ones.
constexpr float mostStepsInAFrame = 10;

// Minimum forward length of a sweep, so that a standing runner detects contacts.
constexpr float raycastMinDist = 0.01f;

template <class Shape> const Shape* shapeAs(engine::Ref<engine::Collider> collider) {
  return dynamic_cast<const Shape*>(collider.get());
}

// The three shapes have no common centre in their base class, so each is tried in turn. Another
// kind of collider gives the local origin.
Vector3 localCenterOf(engine::Ref<engine::Collider> collider) {
  if (const auto* const sphere = shapeAs<engine::SphereCollider>(collider)) return sphere->center();
  if (const auto* const capsule = shapeAs<engine::CapsuleCollider>(collider)) return capsule->center();
  if (const auto* const box = shapeAs<engine::BoxCollider>(collider)) return box->center();
  return {};
}

// Moves the whole part out of the counter and leaves the fraction for later, so nothing is lost by
// rounding: 3.7 returns 3 and leaves 0.7.
std::int32_t takeWhole(float& counter) {
  const auto whole = static_cast<std::int32_t>(counter);
  counter -= static_cast<float>(whole);
  return whole;
}

}  // namespace

// --- frame update

void MovingObject::onCreate() { MyTransform = transform(); }

void MovingObject::onFrame() {
  if (isHaltAllMovement || !LevelController::instance) return;
  StartPosition = Position();
  StartCenterPosition = GetCenterInWorld();
  Movement = {};

  // There are no steps while the time scale is 0.
  const float needed =
      MainBase::deltaTime * std::max(1 / longestStepSeconds, CurrentMovementSpeed() / longestStepMetres);
  // The stricter limit decides. In a frame of 0.05 s, the time limit needs 1.47 steps, so a slow
  // runner gets 2. At 52.5 m/s, the length limit needs 2.5, which gives 3.
  const int steps = static_cast<int>(std::min(mostStepsInAFrame, std::ceil(needed)));
  // The conditions are tested again before each step, because a hit in one step may disable or
  // halt the object. The rest of the frame is then dropped.
  for (int left = steps - 1; left >= 0 && enabled() && !isHaltAllMovement; --left) {
    stepShare = 1.0f / static_cast<float>(steps);
    shareToCome = static_cast<float>(left) * stepShare;
    Step();
  }
  stepShare = 1;
  shareToCome = 0;
}

// The order matters. The sweep needs the complete movement, and exits are known only when all hits
// have been dispatched. `FixMovement` may clear the vertical movement, so the ramp sets its own
// after it. `LeaveSolids` corrects the position and so must follow `ApplyMovement`.
void MovingObject::Step() {
  BeginStep();         // sets the forward movement
  ControllerUpdate();  // adds the movement of the lane change and the state
  CheckWallHit();
  Sweep();
  SortHits();
  DispatchHits();
  DispatchExits();
  FixMovement();
  CheckHighGround();
  CheckRampMovementAndExit();
  ApplyMovement();
  LeaveSolids();
  ControllerLateCheck();
}

void MovingObject::onLateFrame() {
  EndPosition = Position();
  EndCenterPosition = GetCenterInWorld();
}

float MovingObject::StepTime() const { return MainBase::deltaTime * stepShare; }

// The engine's time already stands at the end of the frame, so the part still to come is
// subtracted. After the first of three steps in a frame of 0.03 s, this is 0.02 s earlier.
double MovingObject::Now() const { return engine::Time::time() - engine::Time::frameTime() * shareToCome; }

void MovingObject::BeginStep() {
  const float forward = HasControl(CONTROLSTATE::MovementControl) ? StepTime() * CurrentMovementSpeed() : 0;
  // Drops the sideways and vertical movement of the last step. The limit for a frame is shared
  // out: with 5 m and two steps, a step may cover 2.5 m.
  Movement = {0, 0, std::min(MaxMovementPerFrame * stepShare, forward)};
  // Cleared for each step, so a long frame can handle one obstacle per step.
  CollidedOnThisFrame = false;
}

void MovingObject::Sweep() {
  // Only the sweep is lengthened. `Movement` keeps its real length, which `CheckHit` uses to
  // discard hits that are out of reach.
  const Vector3 RaycastMovement{Movement.x, Movement.y, std::max(Movement.z, raycastMinDist)};
  HitCount = Physics::colliderSweep(*ActiveCollider, RaycastMovement, RaycastMovement.length(), CollisionMask, hits);
  // A full buffer may have cut off further hits, so it is logged. The hits that were found are
  // still used.
  if (HitCount >= MaxRaycastHits)
    Log::WriteError("Too many raycast hits " + std::to_string(HitCount) + " from " + vectorText(GetCenterInWorld()) +
                    " dir " + vectorText(RaycastMovement));
}

void MovingObject::SortHits() {
  const auto rank = [](const RayHit& hit) {
    // False sorts before true, so triggers come first. Distances are compared in whole
    // millimetres: 0.5001 and 0.5004 both give 500 and count as equal.
    return std::pair(!isOnLayer(hit, Gval::layer_Trigger), static_cast<std::int32_t>(hit.distance * 1000));
  };
  // Uses an insertion sort: equal hits keep their order, and std::stable_sort would allocate memory.
  for (auto next = hits.begin(); next != hits.begin() + HitCount; ++next)
    std::rotate(std::ranges::upper_bound(hits.begin(), next, rank(*next), {}, rank), next, next + 1);
}

// Nearer hits go first and can block later ones through `CollidedOnThisFrame`. The hit is copied
// and the count is read again in each round, so a handler may call `ResetState`, which ends the
// loop.
void MovingObject::DispatchHits() {
  if (!CheckCollisions) return;
  for (int i = 0; i < HitCount; ++i)
    if (const RayHit hit = hits[i]; !CollidedOnThisFrame || isOnLayer(hit, Gval::layer_Trigger)) CheckHit(hit);
}

void MovingObject::CheckHit(const RayHit& hit) {
  if (hit.distance < 0) {
    Log::WriteError(
        "Hit something behind the character. Have to reconsider if extra raycast distance can be given behind.");
    return;
  }
  // An earlier handler may have shortened the movement, so the reach is tested for each hit and
  // not once for the sweep.
  if (!hit.collider || hit.distance > Movement.length()) return;
  // Comes before the test for known contacts, so a ramp that is hit twice in a step is still
  // checked twice.
  CheckRamp(hit);
  if (InterceptHit(hit) || Current.contains(hit.collider)) return;

  // A step adds at most one entry for a hit, and the list is as large as the hit buffer. The entry
  // is made before the handlers run, so a second hit on the same collider is ignored.
  Current.items[Current.count++] = hit.collider;
  if (Previous.contains(hit.collider))
    OnStay(hit);
  else
    OnEnter(hit);
}

// A collider missing from this step's contacts is left, even if it is still touched but its hit
// was skipped after a collision. It then enters again when its hit is next dispatched. With
// `CheckCollisions` off, all earlier contacts end here.
void MovingObject::DispatchExits() {
  for (int i = 0; i < Previous.count; ++i)
    if (!Current.contains(Previous.items[i])) OnExit(Previous.items[i]);
  Previous = Current;
  Current.count = 0;
}

void MovingObject::FixMovement() {
  // The result stays until the next step, where `IsOverlapping` reads it while hits are being
  // dispatched.
  Overlaps.count = Physics::overlapCollider(*ActiveCollider, SurroundMask, Overlaps.items);
  if (Overlaps.count > 0) Movement.y = 0;
}

void MovingObject::ApplyMovement() {
  // Tests for exactly these two flags. `HasControl` would also accept a state with more flags,
  // such as full control.
  const bool climbing = ControlState == (CONTROLSTATE::ClimbControl | CONTROLSTATE::InputControl);
  if (climbing) Movement = {0, Movement.y, 0};

  if (climbing || HasControl(CONTROLSTATE::RotoControl)) {
    // The position is set before `CountProgress`, which may clear `Movement.z`. A waiting player
    // is therefore not held back in this branch, but its distance is not counted.
    transform().setPosition(Position() + Movement);
    CountProgress();
  } else if (HasControl(CONTROLSTATE::MovementControl)) {
    // Here the count comes first, so a cleared `Movement.z` does stop the player. The distance is
    // counted without `MovementMultiplier`.
    CountProgress();
    Movement = Movement * MovementMultiplier;
    Vector3 next = Position() + Movement;
    // Ends a fall 20 m below the ground: with the ground at 0, y does not go under -20.
    next.y = std::max(next.y, level().CurrentGroundY - 20);
    transform().setPosition(next);
  }
  if (debugMovementValue) Log::WriteDebug(name() + " movement : " + vectorText(Movement));
}

// --- distance and duration

void MovingObject::CountProgress() {
  const bool isPlayer = MainController->characterType == CharacterType::Player;
  if (isPlayer && !MayPlayerAdvance()) {
    Movement.z = 0;
    return;
  }
  DistanceTravelledCounter += Movement.z;
  RunDurationCounter += StepTime();
  if (isPlayer) ReportPlayerProgress();
}

// Returns false while the energies are paused, or while too little of the track is built. In the second case, a loading
// indicator is shown.
bool MovingObject::MayPlayerAdvance() const {
  LevelController& track = level();
  // Paused energies hold the player only during the run, not while it is ending.
  if (!track.RunEnding && track.energyController && track.energyController->paused) return false;

  const float z = Position().z;
  // At a junction the length of the track does not matter. Otherwise, with the last active block
  // at 100, the player at 70 and a minimum of 40, the 30 m left are too few and the player waits.
  const bool enoughAhead = track.RotatingWithJunction || track.WaitingToEnterJunction() ||
                           track.LastActiveBlockPosZ() - z >= track.MinimumDistanceAvailable;
  LoadingScreenBase& screen = *LoadingScreenBase::_instance;
  // Equal values mean that the indicator is wrong: shown with enough track, or hidden with too
  // little. It is thus switched only on a change, and the other branch runs while the player keeps
  // waiting.
  if (screen.transparentLoadingScreenVisible == enoughAhead) {
    screen.SetTransparentLoadingScreenVisible(!enoughAhead, LoadingScreenReason::NotEnoughDistanceAvailable);
  } else if (!enoughAhead && !track.RunEnding && track.LastBlockPosZ() - z < track.MinimumDistanceAvailable &&
             !track.WaitingToEnterJunctionNoActiveCheck()) {
    track.PlayerMovedForward(20, CharacterType::Player);  // requests more blocks, because a waiting player does not
  }
  return enoughAhead;
}

void MovingObject::ReportPlayerProgress() {
  if (RunDurationCounter >= 1) RuntimeStatisticsBase::Add(RUNTIMESTAT::SecondsRunned, takeWhole(RunDurationCounter));
  if (DistanceTravelledCounter < 1) return;

  // Reports whole metres only, so the fraction stays in the counter for a later step.
  const std::int32_t metres = takeWhole(DistanceTravelledCounter);
  if (runRecord().PlayMode() == PLAYMODE::free_run) {
    RuntimeStatisticsBase::Add(RUNTIMESTAT::FreeRunDistanceRunned, metres);
    // Read after the metres were added, so the display gets the new total.
    const std::int32_t total = RuntimeStatisticsBase::Get(RUNTIMESTAT::FreeRunDistanceRunned);
    if (const engine::Ref<UiCanvas_GamePlay> display = level().gameplayCanvas) {
      // Both calls pass the same number. Its type, 32 or 64 bits, selects the overload of
      // `UpdateFreeRunTarget`, so the cast must stay.
      if (configs().CheckFlag(GeneralConfigsAsset::BOOLEANFLAGS::MissionEnergyDisabled))
        display->UpdateFreeRunTarget(total);
      else
        display->UpdateFreeRunTarget(std::int64_t{total});
    }
  } else if (runRecord().PlayMode() != PLAYMODE::multiplayer) {
    Log::WriteError("Unknow PlayMode. Distance not added.");
  } else if (!level().RunEnding) {
    RuntimeStatisticsBase::Add(RUNTIMESTAT::MultiplayerDistanceRunned, metres);
  }
  // Runs in every play mode and also while the run is ending, when the multiplayer statistics no
  // longer grow.
  level().PlayerMovedForward(metres, CharacterType::Player);
}

std::int32_t MovingObject::GetRunDistanceTravelled() const {
  // The player's counter holds only the fraction not reported yet, so its total comes from the
  // statistics. For the others, the counter itself is the total.
  if (MainController->characterType != CharacterType::Player)
    return static_cast<std::int32_t>(DistanceTravelledCounter);
  switch (runRecord().PlayMode()) {
    case PLAYMODE::multiplayer: return RuntimeStatisticsBase::Get(RUNTIMESTAT::MultiplayerDistanceRunned);
    case PLAYMODE::free_run: return RuntimeStatisticsBase::Get(RUNTIMESTAT::FreeRunDistanceRunned);
    case PLAYMODE::None: Log::WriteError("PLAYMODE None"); return 0;
    default: return 0;
  }
}

// --- speed

float MovingObject::SpeedIncreasePerStep() const {
  // The first speed step is the starting speed, so there is one increase fewer than steps. From 10
  // to 20 m/s in 5 steps, an increase is 2.5. With a single step the result is 0, which avoids a
  // division by zero.
  const std::int32_t increases = configs().SpeedIncreaseSteps - 1;
  return increases > 0 ? (BaseSettings->MaxMovementSpeed - BaseSettings->MovementSpeed) / static_cast<float>(increases)
                       : 0;
}

float MovingObject::SpeedIncreased() const {
  // The count is not limited here, so more increases than configured would lead above
  // `MaxMovementSpeed`.
  return SpeedIncreasePerStep() * static_cast<float>(RuntimeStatisticsBase::Get(RUNTIMESTAT::SpeedIncreaseCount));
}

float MovingObject::BaseMovementSpeed() const {
  return statSpeedBoost + BaseSettings->MovementSpeed + SpeedIncreased();
}

// The stat boost is included, so the factor can differ from 1 before the first increase. With a
// starting speed of 10 and 5 added, it is 1.5. `MovementSpeed` must not be 0.
float MovingObject::SpeedModifiedMult() const { return BaseMovementSpeed() / BaseSettings->MovementSpeed; }

// --- position and body

void MovingObject::SetX(float x) {
  const Vector3 at = Position();
  transform().setPosition({x, at.y, at.z});
}

void MovingObject::SetY(float y) {
  const Vector3 at = Position();
  transform().setPosition({at.x, y, at.z});
}

float MovingObject::CharacterWidth() const {
  if (const auto* const sphere = shapeAs<engine::SphereCollider>(ActiveCollider)) return sphere->radius();
  if (const auto* const capsule = shapeAs<engine::CapsuleCollider>(ActiveCollider)) return capsule->height();
  if (const auto* const box = shapeAs<engine::BoxCollider>(ActiveCollider)) return box->size().x / 2;
  return 0;
}

float MovingObject::CharacterHeight() const {
  if (const auto* const sphere = shapeAs<engine::SphereCollider>(ActiveCollider)) return sphere->radius();
  if (const auto* const capsule = shapeAs<engine::CapsuleCollider>(ActiveCollider)) return capsule->radius();
  if (const auto* const box = shapeAs<engine::BoxCollider>(ActiveCollider)) return box->size().y;
  return 0;
}

// The offset is added in local space before the transformation, so the object's rotation and scale
// also apply to it.
Vector3 MovingObject::GetCenterInWorld(float distance) const {
  return transform().transformPoint(localCenterOf(ActiveCollider) + Movement.normalized() * distance);
}

Vector3 MovingObject::GetColliderBottomPos() const {
  return transform().transformPoint(localCenterOf(ActiveCollider) - Vector3::up * (CharacterHeight() / 2));
}

// --- contacts

template <std::size_t capacity>
bool MovingObject::Colliders<capacity>::contains(engine::Ref<engine::Collider> collider) const {
  // Only the first `count` entries are valid. Clearing a list just sets its count to 0, and old
  // entries behind it must not be found.
  return std::find(items.begin(), items.begin() + count, collider) != items.begin() + count;
}

bool MovingObject::IsOverlapping(engine::Ref<engine::Collider> collider) const { return Overlaps.contains(collider); }

// Contacts are dropped without a call of `OnExit`, and a collider that is still touched is
// reported through `OnEnter` again.
void MovingObject::ResetState() {
  EndCenterPosition = StartCenterPosition = GetCenterInWorld();
  EndPosition = Position();
  Previous.count = Current.count = Overlaps.count = HitCount = 0;
}
