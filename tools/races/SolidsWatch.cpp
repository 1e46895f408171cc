/*
 * Holds one runner against the colliders around it and tells the first rule that it breaks in a
 * frame. check() runs its tests in a fixed order and leaves out the rest once one has found a
 * fault. The tests compare the present with what they kept from earlier frames, and add up frame
 * times for faults that need to last. That is why check() belongs after each frame, and why such a
 * fault is told just when its time crosses the limit.
 */
#include "tools/races/SolidsWatch.hpp"

#include "engine/physics/Physics.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/flow/RuntimeStatisticsBase.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/level/objects/LevelTrigger.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/skills/LikesSystem.hpp"
#include "game/util/gameplay/Gval.hpp"

#include <algorithm>
#include <sstream>

using engine::Vector3;
using State = MOVEMENTSTATE;

namespace {

constexpr float longestInside = 0.2f, longestOnAir = 0.6f, longestHeld = 0.2f;  // seconds
constexpr float edge = 0.45f, thinnestCore = 0.1f;                              // metres

// The span points into one static array, which the next call overwrites: finish with one result
// before asking for another. It holds at most 32 colliders.
std::span<engine::Ref<engine::Collider>> collidersNear(const Vector3& place, float distance, std::int32_t layers) {
  static std::array<engine::Ref<engine::Collider>, 32> found;
  return std::span(found).first(engine::Physics::overlapSphere(place, distance, layers, found));
}

bool isWithin(const Vector3& place, const Vector3& half) {
  return std::abs(place.x) < half.x && std::abs(place.y) < half.y && std::abs(place.z) < half.z;
}

// More than a brushed edge: the way leads through what is left of the box without its edge.
bool leadsThrough(const Vector3& half, const Vector3& from, const Vector3& to) {
  // Takes the edge off each half extent but leaves a core. Of 1 m it leaves 0.55; 0.5 would leave
  // 0.05 and is raised to 0.1; 0.08 is thinner than that and stays whole.
  const auto core = [](float extent) { return std::max(extent - edge, std::min(extent, thinnestCore)); };
  // Tries points a fiftieth of the way apart: if the runner moved 0.5 m in the frame, they lie 1
  // cm from each other.
  for (float share = 0; share <= 1; share += 0.02f)
    if (isWithin(engine::lerp(from, to, share), {core(half.x), core(half.y), core(half.z)})) return true;
  return false;
}

bool isHole(const engine::Collider& collider) {
  const engine::Ref<LevelTrigger> trigger = collider.getComponent<LevelTrigger>();
  return trigger && trigger->GlobalType == GLOBALTYPE::Hole;
}

std::int32_t swipes() {
  using enum RUNTIMESTAT;
  std::int32_t sum = 0;
  for (const RUNTIMESTAT kind : {CountSwipeLeft, CountSwipeRight, CountJump, CountSlide})
    sum += RuntimeStatisticsBase::Get(kind);
  return sum;
}

}  // namespace

SolidsFault SolidsWatch::check(bool waits) {
  if (runner->goalReached || !runner->enabled()) return SolidsFault::None;
  SolidsFault found = checkWay();
  if (found == SolidsFault::None) found = checkFooting(waits);
  if (found == SolidsFault::None) found = checkWallRun(waits);
  if (found == SolidsFault::None && runner->IsPlayerController) found = checkLikes();
  return found;
}

// Returns the kind it was given, so that a test can write the details and return its fault in one
// step. The obstacle goes by the name of the LaneObject it belongs to, or else by its own.
SolidsFault SolidsWatch::fault(SolidsFault kind, const engine::Collider* obstacle) {
  const Vector3 at = runner->Position();
  std::ostringstream text;
  text << "at " << at.x << ", " << at.y << ", " << at.z << " in the state " << engine::nameOf(runner->MovementState());
  if (obstacle) {
    const engine::Ref<LaneObject> object = obstacle->getComponentInParents<LaneObject>();
    const Vector3 front = obstacle->bounds().min;
    text << ", " << (object ? object->name() : obstacle->name()) << " from " << front.x << ", " << front.y << ", "
         << front.z;
  }
  details_ = text.str();
  return kind;
}

// Told in the frame of each box, so that it does not matter which of the two has moved.
SolidsFault SolidsWatch::checkWay() {
  const Vector3 center = runner->GetCenterInWorld();
  // The last sightings become the earlier ones, and the list starts empty. This comes before the
  // return below, so that after a lift there is no old place from which a way could seem to lead
  // through a box.
  std::swap(near, nearBefore);
  near.clear();
  if (runner->IsIn(State::Lifting) && center.y < 0) return SolidsFault::None;  // the drone fetches it from anywhere
  const engine::Collider* passed = nullptr;
  const engine::Collider* around = nullptr;
  for (const engine::Ref<engine::Collider> solid : collidersNear(center, 4, Gval::LayerMask_Ground)) {
    const auto* const box = dynamic_cast<const engine::BoxCollider*>(solid.get());
    if (!box) continue;
    const Vector3 half = box->size() / 2, place = box->transform().inverseTransformPoint(center) - box->center();
    const auto before = std::ranges::find(nearBefore, solid, &Sighting::box);
    // The second call has the same start and end, so it asks whether the runner was in the core
    // already. Then he does not enter it now, and the time he stays inside decides instead.
    if (before != nearBefore.end() && leadsThrough(half, before->place, place) &&
        !leadsThrough(half, before->place, before->place))
      passed = box;
    if (isWithin(place, half)) around = box;
    near.push_back({solid, place});
  }
  const float before = secondsInside;
  secondsInside = around ? secondsInside + engine::Time::frameTime() : 0;
  if (passed) return fault(SolidsFault::PassesThrough, passed);
  // Both halves hold in one frame only. With frames of 0.03 s that is the seventh, when the sum
  // goes from 0.18 to 0.21. The time is above 0 only if a box is around, so there is one to name.
  if (before <= longestInside && secondsInside > longestInside) return fault(SolidsFault::StaysInside, around);
  return SolidsFault::None;
}

SolidsFault SolidsWatch::checkFooting(bool waits) {
  const float before = secondsOnAir;
  secondsOnAir = waits || isCarried() ? 0 : secondsOnAir + engine::Time::frameTime();
  // Stored last, because isCarried() compares the feet with their height in the frame before.
  lastHeight = runner->Position().y;
  return before <= longestOnAir && secondsOnAir > longestOnAir ? fault(SolidsFault::RunsOnAir, nullptr)
                                                               : SolidsFault::None;
}

bool SolidsWatch::isCarried() const {
  const Vector3 feet = runner->Position();
  if (runner->IsIn(State::Jumping, State::FreeFalling, State::Lifting, State::Zipline)) return true;
  // These states carry him only while he sinks. If he hovers in one, something has to be under his
  // feet, as when he runs.
  if (runner->IsIn(State::Dropping, State::QuickLanding) && feet.y < lastHeight) return true;
  if (runner->IsIn(State::WallRun, State::WallClimb))
    return !collidersNear(runner->BodyCenter(), 1.2f, Gval::LayerMask_Ground).empty();
  // At the height of the ground no collider is needed: he is carried unless a trigger at his feet
  // is a hole.
  if (feet.y < LevelController::GetGroundYPos() + 0.1f)
    return std::ranges::none_of(
        collidersNear(feet, 0.05f, Gval::LayerMask_Trigger), [](const auto& one) { return isHole(*one); });
  return !collidersNear(feet, 0.4f, Gval::LayerMask_Ground).empty();
}

SolidsFault SolidsWatch::checkWallRun(bool waits) {
  const float z = runner->Position().z, way = z - std::exchange(lastZ, z);
  // Held means less than a tenth of the way that his speed promises: at 12 m/s and 1/60 s that
  // would be 0.2 m, so less than 0.02 m counts.
  const bool isHeld =
      !waits && runner->IsIn(State::WallRun) && way < runner->CurrentMovementSpeed() * engine::Time::frameTime() / 10;
  const float before = std::exchange(secondsHeld, isHeld ? secondsHeld + engine::Time::frameTime() : 0);
  return before <= longestHeld && secondsHeld > longestHeld ? fault(SolidsFault::HangsOnWall, nullptr)
                                                            : SolidsFault::None;
}

// Who swipes again has earned something anew.
SolidsFault SolidsWatch::checkLikes() {
  constexpr double sameContact = 1;  // seconds
  const std::int32_t before = std::exchange(likes, RaceModule::Instance()->likesCurrent);
  if (likes <= before) return SolidsFault::None;
  const LikesAsset::ActionType action = LikesSystem::Instance->LastAward();
  if (action == LikesAsset::ActionType::SpeedRun) return SolidsFault::None;  // the boost's, again and again

  const Vector3 center = runner->GetCenterInWorld();
  // The award tells its action but not its object, so the nearest obstacle within 1.5 m is taken
  // for the one that was paid for.
  const auto touched = collidersNear(center, 1.5f, Gval::LayerMask_AllObstacles);
  if (touched.empty()) return SolidsFault::None;
  const auto distanceTo = [&](const auto& one) { return engine::distance(one->closestPoint(center), center); };
  const engine::Ref<engine::Collider> nearest = *std::ranges::min_element(touched, {}, distanceTo);
  const engine::Ref<LaneObject> object = nearest->getComponentInParents<LaneObject>();
  const double now = engine::Time::time();
  // The same object and the same action within a second. An obstacle without a LaneObject cannot
  // be told from others and does not count.
  const bool again = object && object == paidFor && action == paidAction && now - paidAt < sameContact;
  paidFor = object;
  paidAction = action;
  paidAt = now;
  const bool unasked = std::exchange(swipesThen, swipes()) == swipesThen;
  return again && unasked ? fault(SolidsFault::IsPaidTwice, nearest.get()) : SolidsFault::None;
}
