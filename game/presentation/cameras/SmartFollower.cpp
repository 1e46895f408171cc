/*
 * Moves the race camera after the runner in each frame. SetSetting, LaneSwap and ResetDefault
 * choose a preset through switchTo, which may hold a request back until the present preset's exit
 * time is over. onFrame then smooths the runner's height, adds the preset's offset, corrects the
 * wanted place for obstacles, blends the camera towards it and puts the running signal on top. The
 * preset table points into `settings`, so that vector must not grow or shrink after onCreate.
 */
#include "game/presentation/cameras/SmartFollower.hpp"

#include "engine/base/Random.hpp"
#include "engine/base/Registration.hpp"
#include "engine/graphics/ImpulseSource.hpp"
#include "engine/physics/Physics.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/core/EventChannel.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/level/LevelController.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/util/gameplay/Gval.hpp"

#include <algorithm>
#include <cmath>

using engine::Quaternion;
using engine::Ref;
using engine::Time;
using engine::Vector3;

COMPONENT(SmartFollower, engine::Behaviour);

namespace {

constexpr float minDistanceZ = 1;  // metres behind the runner within which obstacles are ignored
constexpr float Vector3::*everyAxis[] = {&Vector3::x, &Vector3::y, &Vector3::z};

// Lengths below 0.00001 count as not set.
bool isSet(const Vector3& blend) { return blend.lengthSquared() >= 1e-10f; }

// A vector that is set is used whole: {0, 4, 0} moves the camera by height alone.
Vector3 positionBlendOf(const FollowerSetting& setting) {
  return isSet(setting.positionBlend3D) ? setting.positionBlend3D : Vector3::one * setting.blendValue;
}

// Returns `to`, or if that lies in an obstacle, a step without its sideways part, its vertical part or both.
Vector3 slideAlongWalls(const Vector3& from, const Vector3& to) {
  // One hit is enough to reject a place, so there is room for just one.
  std::array<Ref<engine::Collider>, 1> wall;
  for (const Vector3& end : {to, {from.x, to.y, to.z}, {to.x, from.y, to.z}, {from.x, from.y, to.z}})
    if (engine::Physics::overlapSphere(end, 0.3f, Gval::LayerMask_Obstacle, wall) == 0) return end;
  // With all four places blocked, the camera takes the full step and passes through the obstacle
  // instead of stopping.
  return to;
}

// Without a level or a character the runner counts as on the ground.
bool isPlayerInAir() {
  const LevelController* const level = LevelController::instance.get();
  return level && level->MainCharacterController_ && level->MainCharacterController_->BasicRunner->IsInAir();
}

}  // namespace

void SmartFollower::onCreate() {
  // A surplus follower leaves before it subscribes to events, and onDestroy skips it for the same
  // reason.
  if (instance) return engine::destroy(object());
  instance = this;
  // Jumps to the Default pose first, so that the start view blends in from there and not from
  // where the camera was before.
  const auto showStart = [] {
    ResetDefault();
    SetSetting(FollowerSettingType::StartOverView, true);
  };
  // Not forced, so the exit time of the start view can delay it.
  const auto followRunner = [] { SetSetting(FollowerSettingType::Default, true); };
  loadEvent = EventChannel::AddEvent(GlobalEvent::MultiplayerLoad, showStart, "SmartFollower");
  roundStartEvent = EventChannel::AddEvent(GlobalEvent::RoundStart, followRunner, "SmartFollower");
  // The tables must be filled before ResetDefault looks up its preset, and `instance` must be set
  // because the static functions go through it.
  buildTables();
  ResetDefault();
}

void SmartFollower::onDestroy() {
  if (instance != this) return;
  EventChannel::RemoveEvent(GlobalEvent::MultiplayerLoad, loadEvent);
  EventChannel::RemoveEvent(GlobalEvent::RoundStart, roundStartEvent);
}

void SmartFollower::buildTables() {
  for (FollowerSetting& setting : settings) {
    if (preset(setting.type))
      Log::WriteError("Multiple follower settings with same value: " + engine::nameOf(setting.type));
    preset(setting.type) = &setting;
  }
  // Types without a preset of their own fall back to Default. A slot stays null only if there is
  // no Default preset either.
  for (FollowerSetting*& slot : presets)
    if (!slot) slot = preset(FollowerSettingType::Default);

  // Signals are copied, unlike presets. A type that nobody authored keeps a time of 0, which makes
  // addSignal end it at once.
  for (const FollowerSignal& authored : signals) {
    if (signal(authored.type).type != SignalType::None)
      Log::WriteError("Multiple signal settings with same value: " + engine::nameOf(authored.type));
    signal(authored.type) = authored;
  }
}

void SmartFollower::SetTarget(Ref<engine::Transform> target) {
  if (instance) instance->targetTransform = target;
}

void SmartFollower::SetCamera(Ref<engine::VirtualCamera> camera) {
  if (instance) instance->myCamera = camera;
}

// Restarts the clock that limits the Path state.
void SmartFollower::SetState(FollowerState state) {
  if (!instance) return;
  instance->state = state;
  instance->fixedDuration = 0;
}

// --- presets

void SmartFollower::SetSetting(FollowerSettingType type, bool isPlayer, bool force) {
  // Asking for the present type changes nothing, not even a queued preset or the exit timer. The
  // overload below has no such test.
  if (!isPlayer || !instance || (instance->currentSetting && instance->currentSetting->type == type)) return;
  instance->switchTo(instance->preset(type), force);
}

void SmartFollower::SetSetting(FollowerSetting* setting, bool force) {
  if (instance) instance->switchTo(setting, force);
}

void SmartFollower::switchTo(FollowerSetting* setting, bool force) {
  if (!setting) return Log::WriteError("Tried to set null follower setting.");
  // There is one place in the queue, so the latest request wins. With an exitTime of 0.5 and 0.2 s
  // gone, the preset waits another 0.3 s in stepExitTimer.
  if (!force && currentSetting && currentExitTime < currentSetting->exitTime) {
    queuedSetting = setting;
    return;
  }
  // The old preset is kept because its transition blends control the way to the new one.
  previousSetting = std::exchange(currentSetting, setting);
  currentExitTime = 0;
  queuedSetting = nullptr;

  if (setting->transitionTo == FollowerSettingType::None) return;
  const FollowerSetting* const next = preset(setting->transitionTo);
  // Allows one automatic step only. Two presets without exit times that name each other would
  // otherwise call switchTo without end.
  if (next && next->transitionTo != FollowerSettingType::None)
    return Log::WriteError("Stacked transitions in follower settings: " + engine::nameOf(setting->transitionTo) +
                           " -> " + engine::nameOf(next->transitionTo));
  // Not forced, so the next preset waits in the queue for this one's exit time, or takes over at
  // once if that is 0.
  SetSetting(setting->transitionTo, true);
}

void SmartFollower::ResetDefault() {
  SetSetting(FollowerSettingType::Default, true, true);
  if (!instance || !instance->currentSetting) return;
  SmartFollower& self = *instance;
  const FollowerSetting& setting = *self.currentSetting;
  // Must come before targetPosition(), which reads prevY; otherwise the camera would jump to the
  // old height.
  if (self.targetTransform) self.prevY = self.targetTransform->position().y;
  self.currentOffset = setting.offset;
  // Keeps the transition blends of the earlier preset from acting after the jump.
  self.previousSetting = nullptr;
  self.currentFollower = {self.targetPosition() + setting.offset, Quaternion::euler(setting.angle), setting.cameraFOV};
  self.show(self.currentFollower);
}

void SmartFollower::LaneSwap(std::int32_t direction, bool isPlayer) {
  if (!isPlayer || !instance || !instance->currentSetting) return;
  SmartFollower& self = *instance;
  FollowerSetting* const swap = self.preset(FollowerSettingType::SwapLane);
  // A second lane change during the first one must later return to the preset from before the first one.
  FollowerSetting* const base =
      self.currentSetting == swap && self.queuedSetting ? self.queuedSetting : self.currentSetting;
  if (!swap) return;
  // The swap preset becomes a copy of the base in all but its sideways blend. If the base has a
  // blendValue of 5 and no positionBlend3D, and the swap has an x of 12, the result is {12, 5, 5}.
  const Vector3 blend = positionBlendOf(*base);
  swap->offset = base->offset;
  swap->angle = base->angle;
  swap->blendValue = base->blendValue;
  swap->positionBlend3D = {swap->positionBlend3D.x, blend.y, blend.z};

  const Vector3 target = self.targetPosition();
  // Looks 6 m back along the new lane, from 1.75 m above the followed point, for an obstacle that
  // the camera would swing into.
  const Vector3 newLane = target + Vector3(LevelController::LaneWidth * static_cast<float>(direction), 1.75f, 0);
  if (engine::Physics::lineCast(newLane, newLane - Vector3::forward * 6, Gval::LayerMask_Obstacle)) {
    self.targetZ = target.z;
    SetState(FollowerState::Path);
  }
  // The order matters, because switchTo empties the queue. The base is requested second, so it
  // waits there until the exit time of the swap is over.
  self.switchTo(swap, true);
  self.switchTo(base, false);
}

// --- signals

void SmartFollower::SetSignal(SignalType type, bool isPlayer) {
  if (!isPlayer || !instance) return;
  SignalInfo& running = instance->currentSignal;
  // An impulse plays by itself and leaves a running curve signal alone.
  if (const FollowerSignal& wanted = instance->signal(type); wanted.useImpulse) {
    const Ref<engine::ImpulseSource> source = instance->getComponent<engine::ImpulseSource>();
    source->rawSignal = wanted.signalAsset;
    source->generate();
  } else if (type == running.type) {
    // Keeps the elapsed time, so a signal that was playing backwards turns round without a jump.
    running.reverse = 1;
  } else {
    // The directions are drawn once per signal, so the curves swing the camera along one line
    // instead of a new one in each frame.
    running = {.type = type,
        .positionDirection = engine::Random::insideUnitSphere().normalized(),
        .rotationDirection = engine::Random::insideUnitSphere().normalized()};
  }
}

void SmartFollower::ResetSignal() {
  if (!instance) return;
  SignalInfo& running = instance->currentSignal;
  running.reverse = -1;
  // The test also covers `None`, whose time of 0 would divide by zero.
  if (const float time = instance->signal(running.type).signalData.time; time > 0)
    running.timeElapsed -= Time::frameTime() / time;
}

void SmartFollower::addSignal(engine::CameraState& pose) {
  if (currentSignal.type == SignalType::None) return;
  const FollowerSignalData& data = signal(currentSignal.type).signalData;
  if (data.time <= 0) {
    currentSignal = {};
    return;
  }
  // Elapsed time is a share of the signal: with a time of 2 s, a frame of 0.02 s adds 0.01. The
  // upper limit holds a persisting signal at its end. There is no lower limit, because a value
  // below 0 marks the end of backward play.
  const float t = std::min(currentSignal.timeElapsed + Time::frameTime() * currentSignal.reverse / data.time, 1.0f);
  currentSignal.timeElapsed = t;
  pose.position += currentSignal.positionDirection * data.positionCurve.evaluate(t);
  pose.rotation = pose.rotation * Quaternion::euler(currentSignal.rotationDirection * data.rotationCurve.evaluate(t));
  pose.fieldOfView += data.fovCurve.evaluate(t);
  if (t < 0 || (t >= 1 && !data.persist)) currentSignal = {};
}

// --- following

Vector3 SmartFollower::targetPosition() const {
  if (!targetTransform) return {};
  const Vector3 target = targetTransform->position();
  // Ground below 0 counts as 0, so a prevY of -2 gives a height of 1 and a prevY of 3 gives 4.
  return {target.x, std::max(prevY, 0.0f) + 1, target.z};
}

void SmartFollower::onFrame() {
  constexpr float clippedBlendY = 25;
  if (!currentSetting || !targetTransform || !targetTransform->object().activeInHierarchy()) return;
  const float seconds = MainBase::deltaTime;
  // Comes first because it can replace currentSetting, which the steps after it read.
  stepExitTimer();
  stepOffset();
  stepHeight();

  Vector3 desired = targetPosition() + currentOffset;
  stepHeight();  // a second step, so that the checks for obstacles look a little ahead of the camera
  Vector3 blend = positionBlendOf(*currentSetting);
  if (state == FollowerState::Path) {
    stepPath(desired);
  } else {
    currentFollower.rotation = blendedRotation();
  }
  if (!currentSetting->ignoreCollision) {
    // The height is corrected first, so that keepClear tests the line to the place the camera will
    // really aim for.
    desired.y = passableHeight(desired);
    // In the Path state an obstacle between camera and runner is expected, so it does not pull the
    // camera forward.
    if (state == FollowerState::Follow && keepClear(desired)) blend.y = clippedBlendY;
  }
  Vector3 next = currentFollower.position;
  for (const auto axis : everyAxis) next.*axis = engine::lerp(next.*axis, desired.*axis, blend.*axis * seconds);
  currentFollower.position = currentSetting->ignoreCollision ? next : slideAlongWalls(currentFollower.position, next);

  const FollowerSetting* const usual = preset(FollowerSettingType::Default);
  const float view = currentSetting->cameraFOV > 0 || !usual ? currentSetting->cameraFOV : usual->cameraFOV;
  currentFollower.fieldOfView = engine::lerp(currentFollower.fieldOfView, view, currentSetting->blendValue * seconds);

  // The signal goes onto a copy, so a shake does not shift the place from which the next frame
  // blends.
  engine::CameraState pose = currentFollower;
  addSignal(pose);
  show(pose);
}

void SmartFollower::stepExitTimer() {
  // Nothing can be queued behind such a preset, because switchTo replaces it at once.
  if (currentSetting->exitTime <= 0) return;
  currentExitTime += MainBase::deltaTime;
  if (currentExitTime >= currentSetting->exitTime && queuedSetting) switchTo(queuedSetting, false);
}

void SmartFollower::stepOffset() {
  // Without a transition blend the offset changes at once, and the position blend in onFrame alone
  // smooths the move.
  if (!previousSetting || !isSet(previousSetting->transitionPositionBlend)) {
    currentOffset = currentSetting->offset;
    return;
  }
  const Vector3 share = previousSetting->transitionPositionBlend * Time::frameTime();
  for (const auto axis : everyAxis)
    currentOffset.*axis = engine::lerp(currentOffset.*axis, currentSetting->offset.*axis, share.*axis);
}

// In the air the height stays put until the runner leaves the dead zone: with a deadZone.y of 2, a
// runner at 3 lifts a prevY of 0 to 1. On the ground it closes a part of the gap, a tenth per call
// with frames of 0.02 s.
void SmartFollower::stepHeight() {
  constexpr float groundBlend = 5;
  const float y = targetTransform->position().y;
  prevY = isPlayerInAir() ? engine::clamp(prevY, y - deadZone.y, y + deadZone.y)
                          : engine::lerp(prevY, y, groundBlend * Time::frameTime());
}

Quaternion SmartFollower::blendedRotation() const {
  constexpr float lookBlend = 15;
  const Quaternion& now = currentFollower.rotation;
  // Looks from the position of the last frame, since onFrame moves the camera after turning it.
  if (currentSetting->looksAtTarget)
    return engine::lerp(
        now, Quaternion::look(targetPosition() - currentFollower.position), lookBlend * Time::frameTime());
  const Quaternion next =
      engine::lerp(now, Quaternion::euler(currentSetting->angle), currentSetting->blendValue * Time::frameTime());
  if (!previousSetting || !isSet(previousSetting->transitionRotationBlend)) return next;
  Vector3 degrees = next.toEuler();
  // Takes just a share of the step computed above, so 0.5 halves the turn on that axis. An axis
  // with 0 keeps the full step.
  for (const auto axis : everyAxis)
    if (const float share = previousSetting->transitionRotationBlend.*axis; share != 0)
      degrees.*axis = engine::lerp(now, next, share).toEuler().*axis;
  return Quaternion::euler(degrees);
}

void SmartFollower::stepPath(Vector3& desired) {
  constexpr float fixedDurationTarget = 1.5f;
  constexpr float turnShare = 0.2f;
  // Holds the camera in the old lane.
  desired.x = currentFollower.position.x;
  fixedDuration += Time::frameTime();
  // The time limit ends the state even if the runner stops before the camera has passed the
  // obstacle.
  if (fixedDuration > fixedDurationTarget || desired.z > targetZ) SetState(FollowerState::Follow);
  // Turns at a fifth of the preset's blend, so a blendValue of 5 acts as 1 per second.
  currentFollower.rotation = engine::lerp(currentFollower.rotation,
      Quaternion::look(targetPosition() - currentFollower.position),
      MainBase::deltaTime * currentSetting->blendValue * turnShare);
}

// Returns the height at which the camera can follow the runner's way from `desired`: below roofs and above walls.
float SmartFollower::passableHeight(const Vector3& desired) const {
  constexpr float radius = 0.4f;
  constexpr float clearance = 0.9f;
  const Vector3 target = targetPosition();
  const Vector3& now = currentFollower.position;
  // Starts from whichever place is further back, so the sweep covers the way from both.
  const float z = std::min(desired.z, now.z);
  std::array<engine::RayHit, 4> hits;
  // The box spans the present and the wanted place and is widened by the radius. With the runner
  // at z 10 and a start at 4, it travels 4.6 m, which puts its front at 9, a metre behind him.
  const int count = engine::Physics::boxSweep({(now.x + desired.x) / 2, (now.y + desired.y) / 2, z},
      Vector3(std::abs(now.x - desired.x), std::abs(now.y - desired.y), 0) / 2 + Vector3::one * radius,
      Vector3::forward,
      std::max(0.0f, target.z - minDistanceZ - radius - z),
      Gval::LayerMask_Obstacle,
      hits);
  float height = desired.y;
  for (int i = 0; i < count; ++i) {
    const engine::Bounds solid = hits[i].collider->bounds();
    // With the followed point at 1 and the camera at 4, a solid from 2 to 3 is a roof and limits
    // the height to 1.1. One from 0 to 3 is a wall and demands at least 3.9.
    const bool isRoof = solid.min.y > std::min(target.y, now.y);
    height = isRoof ? std::min(height, solid.min.y - clearance) : std::max(height, solid.max.y + clearance);
  }
  return height;
}

// Returns true if an obstacle has hidden the runner for too long, and then moves `desired` in front of the obstacle.
bool SmartFollower::keepClear(Vector3& desired) {
  constexpr float clipDistance = 1;
  const Vector3 start = targetPosition() - Vector3::forward * minDistanceZ;
  // Cast from the runner's side, so the hit is on the obstacle nearest to him.
  const engine::RayHit hit = engine::Physics::lineCast(start, desired, Gval::LayerMask_Obstacle);
  // One clear frame resets the timer. With a react time of 0.01 and frames of 0.004 s, the camera
  // reacts in the third hidden frame.
  cameraClipTimer = hit ? cameraClipTimer + Time::frameTime() : 0;
  if (!hit || cameraClipTimer < cameraClipReactTime) return false;
  // Stays a metre off the surface, on the runner's side.
  desired = engine::moveTowards(hit.point, start, clipDistance);
  return true;
}

// Position and rotation go to this object, and only the field of view goes to myCamera, which may
// be unset.
void SmartFollower::show(const engine::CameraState& pose) {
  transform().setPosition(pose.position);
  transform().setRotation(pose.rotation);
  if (myCamera) myCamera->setFieldOfView(pose.fieldOfView);
}
