// Throws back a runner who was hit, and coins out of an obstacle.

#include "engine/physics/Physics.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/level/objects/LevelTrigger.hpp"
#include "game/level/objects/movers/MoveTowardsTarget.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/MovementController.hpp"
#include "game/util/gameplay/GameUtil.hpp"
#include "game/util/gameplay/Gval.hpp"

namespace {

// Goes through GeneralConfigs on each call because OverrideAsset can replace that asset; do not
// keep the returned reference beyond the call that uses it.
const BasicRunnerSettings& flightSettings() { return ResLoadBase::_instance->GeneralConfigs->BasicRunnerSettings; }

// Switches off the player's overlap check. Otherwise it would push the player out of the objects that the flight passes
// through.
void ignoreOverlaps(const engine::Transform& character) {
  const auto brain = character.getComponent<MainCharacterController>();
  if (brain && brain->AllowCameraControl()) brain->ActiveController->CheckOverlaps = false;
}

}  // namespace

// Fly_Back and the side spins become flights in an arc; the other types that move the character
// are plain transitions to a point further back. `isPlayer` also decides whether a flight looks
// for the ground where it lands.
void LevelController::FlyCharacter(
    TransformRef obj, bool isPlayer, CollisionAnimType collisionAnimType, bool useUnscaledDeltaTime) {
  const BasicRunnerSettings& s = flightSettings();
  const Vector3 from = obj->position();
  const auto pushBack = [&](float minX, float maxX, float distance, float duration) {
    const Vector3 to(from.x + engine::Random::range(minX, maxX), CurrentGroundY, from.z - distance);
    GameUtil::TransitionToPosition(obj, to, duration, useUnscaledDeltaTime);
  };
  switch (collisionAnimType) {
    case CollisionAnimType::Fly_Back: return FlyCharacterBack(obj, isPlayer, useUnscaledDeltaTime);
    case CollisionAnimType::Side_Spin_L: return FlyCharacterSide(obj, false, isPlayer, useUnscaledDeltaTime);
    case CollisionAnimType::Side_Spin_R: return FlyCharacterSide(obj, true, isPlayer, useUnscaledDeltaTime);
    // Keeps x and ends on the floor that GetLayerYFloor gives for the present height, whereas
    // pushBack ends at CurrentGroundY with a random shift in x.
    case CollisionAnimType::Col_Boost_Basic:
      return GameUtil::TransitionToPosition(obj,
          {from.x, GetLayerYFloor(from.y, 1), from.z - s.colBoostBasicDistanceZ},
          s.colBoostBasicDuration,
          useUnscaledDeltaTime);
    case CollisionAnimType::Col_Front1:
      return pushBack(s.colFront1MinXOffset, s.colFront1MaxXOffset, s.colFront1DistanceZ, s.colFront1Duration);
    // Takes Col_Front2 and the types without a case of their own. The latter push back other
    // characters but leave the player in place.
    default:
      if (isPlayer && collisionAnimType != CollisionAnimType::Col_Front2) return;
      return pushBack(s.colFront2MinXOffset, s.colFront2MaxXOffset, s.colFront2DistanceZ, s.colFront2Duration);
  }
}

void LevelController::FlyCharacterBack(TransformRef obj, bool checkLandingPos, bool unscaledDeltaTime) {
  const BasicRunnerSettings& s = flightSettings();
  const float aside = engine::Random::range(s.colFlyBackMinXOffset, s.colFlyBackMaxXOffset);
  ignoreOverlaps(*obj);
  FlyObjectToPos(obj,
      obj->position() + Vector3(aside, 0, -s.colFlyBackDistance),
      s.colFlyBackDuration,
      s.colFlyBackHeight,
      checkLandingPos,
      s.colFlyBackBounceReduction,
      s.colFlyBackMaxBounces,
      false,
      unscaledDeltaTime);
}

void LevelController::FlyCharacterSide(TransformRef obj, bool right, bool checkLandingPos, bool unscaledDeltaTime) {
  const BasicRunnerSettings& s = flightSettings();
  // The distance to the side is fixed while z varies at random: with a distance of 3, a runner at
  // x 1 goes to 4 or -2.
  const float ahead = engine::Random::range(s.colFlySideMinZOffset, s.colFlySideMaxZOffset);
  ignoreOverlaps(*obj);
  FlyObjectToPos(obj,
      obj->position() + Vector3(right ? s.colFlySideDistance : -s.colFlySideDistance, 0, ahead),
      s.colFlySideDuration,
      s.colFlySideHeight,
      checkLandingPos,
      s.colFlySideBounceReduction,
      s.colFlySideMaxBounces,
      false,
      unscaledDeltaTime);
}

engine::RoutineHandle LevelController::FlyObjectToPos(TransformRef obj,
    Vector3 target,
    float duration,
    float arcHeight,
    bool checkLandingPos,
    float bounceReduction,
    std::int32_t maxBounces,
    bool disableObjects,
    bool unscaledDeltaTime) {
  if (disableObjects)
    DisableLaneObjectsInCurrentBlock(
        obj->position().z - 0.5f, /*flyOff=*/false, /*force=*/true, /*recordDisabled=*/true);
  // The y that the caller passed is discarded. This height stays if the check below is off or
  // finds no ground.
  target.y = GetGroundYPos();
  // Looks straight down from five layers to height 0, so ground below 0 is not found.
  if (checkLandingPos)
    if (const engine::RayHit hit = engine::Physics::lineCast(
            {target.x, 5 * LayerHeight, target.z}, {target.x, 0, target.z}, Gval::LayerMask_Ground))
      target.y = hit.point.y;
  return GameUtil::FlyToPositionInParabola(
      obj, target, duration, arcHeight, bounceReduction, maxBounces, checkLandingPos, unscaledDeltaTime);
}

MoveTowardsTarget& LevelController::FlyCoinToPosition(
    engine::Ref<LaneObject> coin, Vector3 target, float movementSpeed, bool checkLandingPos) {
  const auto& settings = ResLoadBase::_instance->GeneralConfigs->destructionCoinSettings;
  // Made once per coin, then reused for its later flights. The coin holds it, so the returned
  // reference depends on the coin keeping it.
  if (!coin->moveTowardsTarget) coin->moveTowardsTarget = std::make_shared<MoveTowardsTarget>(&coin->transform());
  const float arcHeight = settings.CoinHeightModifier * engine::Random::range(1.0f, 1.5f);
  if (checkLandingPos) target = CheckLandingPosition(coin, target);
  // A speed of 0.01 or less stands for a default that grows with the runner's forward movement.
  if (movementSpeed <= 0.01f)
    movementSpeed = (MainCharacterController_->ActiveController->Movement.z + engine::Time::maximumFrameTime()) *
                    settings.CoinSpeedModifier;
  coin->moveTowardsTarget->PerformMoveTowardsInParabola(target, movementSpeed, arcHeight, coin);
  return *coin->moveTowardsTarget;
}

engine::Vector3 LevelController::CheckLandingPosition(engine::Ref<LaneObject>, Vector3 target) const {
  const auto lookDown = [&target](std::int32_t layers) {
    // The cast spans 6 units on both sides of the target: for a height of 1, from 7 down to -5.
    constexpr Vector3 reach(0, 6, 0);
    return engine::Physics::lineCast(target + reach, target - reach, layers);
  };
  if (const engine::RayHit hit = lookDown(Gval::LayerMask_Trigger)) {
    const auto trigger = hit.collider->getComponent<LevelTrigger>();
    if (trigger && trigger->GlobalType == GLOBALTYPE::Hole) {
      const auto hole = static_cast<LANE>(GetClosestLane(target.x));
      LANE lane = GetRandomLane();
      // The limit keeps this from running endlessly if GetRandomLane keeps returning the lane of
      // the hole. After 100 draws, counting the one above, that lane is accepted.
      for (int draws = 1; lane == hole && draws < 100; ++draws) lane = GetRandomLane();
      target.x = GetLaneXPos(lane, 1);
    }
  }
  // Comes after the change of lane, because the height has to be that of the new x. Collectables
  // count as well as ground, so a coin can land on top of one; with no hit, y stays as given.
  if (const engine::RayHit hit = lookDown(Gval::LayerMask_Collectable | Gval::LayerMask_Ground)) target.y = hit.point.y;
  return target;
}
