// Operations on many lane objects, for example clearing the way for a runner who lands or continues.

#include "engine/scene/SceneObject.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Scheduler.hpp"
#include "game/framework/core/ObjectPool.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/blocks/Block.hpp"
#include "game/level/blocks/BlockPromise.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/level/objects/LevelTrigger.hpp"
#include "game/runner/character/MainCharacterController.hpp"

#include <algorithm>

namespace {

using SweptObjects = std::vector<engine::Ref<LaneObject>>;

// Returns true if the object is removed only with `force`.
bool isSpared(const LaneObject& object) {
  // CanBeDestroyed is not consulted here; the callers test it separately to judge whether the way
  // ends up clear.
  return object.destroyType == LaneObjectDestroyType::Indestructible || object.IsCollectable() ||
         object.ObjectType == LaneObjectType::Obstacle_Trigger;
}

// Tested again after each wait of the coroutine below, because an object can be destroyed,
// switched off or sent flying between frames.
bool isStanding(engine::Ref<LaneObject> object) {
  return object && object->object().activeSelf() && !object->IsFlyingOff();
}

void sweepAway(LaneObject& object, bool flyOff) {
  if (!flyOff) return object.object().setActive(false);
  const auto& booms = LevelController::instance
                          ->EffectPools[engine::toInt(ResourceNames::EffectTemplates::Effect_Character_Power_Boom)];
  object.FlyOff(booms && booms->CountAvailable() > 0);
}

bool isHoleAhead(const LevelController& level) {
  const float z = level.playerPosition().z;
  // The block is looked up 3 ahead of the player, so close to the end of a block the next one is
  // searched. With the player at z 98 the lookup is made for 101.
  const engine::Ref<Block> block = level.GetBlockFromPositionZ(z + 3, level.RotatingWithJunction);
  return block && std::ranges::any_of(block->LevelTriggersHolder->children(), [z](const engine::Transform* child) {
    const auto trigger = child->getComponent<LevelTrigger>();
    return trigger && trigger->GlobalType == GLOBALTYPE::Hole && child->position().z > z;
  });
}

void movePlayerToSafety(const LevelController& level, bool wayIsClear) {
  // After a fall the player goes to a continue spot even if the way is blocked. Otherwise a
  // blocked way calls for a safe lane, and a clear way needs a move only if a hole lies ahead.
  const bool fell = level.reasonOfDeath == LevelController::ReasonOfDeath_Hole;
  if (!wayIsClear && !fell)
    level.MainCharacterController_->MoveToSafeLane(true, true);
  else if (fell || isHoleAhead(level))
    level.MainCharacterController_->MoveToSafeContinueSpot(20);
}

// The list and the level reference are taken by value because the coroutine runs on after its
// caller has returned. Colliders go off in one pass, then the player is moved, then the objects
// leave one by one: 10 objects take at least 0.2 seconds.
engine::Routine DisableLaneObjectsAsync(engine::Ref<LevelController> level,
    SweptObjects objects,
    float cutOffZ,
    bool flyOff,
    bool forceDestroy,
    bool allowMoveToSafeLane) {
  constexpr float secondsEach = 0.02f;
  if (objects.empty()) co_return;
  const float playerZ = level->playerPosition().z;
  bool allDestroyed = true;
  SweptObjects leaving;
  for (const engine::Ref<LaneObject> object : objects) {
    if (!isStanding(object) || object->GetFrontPosition().z > cutOffZ || object->GetBackPosition().z < playerZ)
      continue;
    // A lasting object marks the way as blocked even when `forceDestroy` removes it.
    const bool lasting = !object->CanBeDestroyed() || object->ObjectType == LaneObjectType::Obstacle_Trigger;
    if (lasting) allDestroyed = false;
    if (!forceDestroy && (lasting || isSpared(*object))) continue;
    object->EnableColliders(false);
    leaving.push_back(object);
  }
  co_await engine::nextFrame;

  // The level may be gone after the wait, so the reference is tested again.
  if (allowMoveToSafeLane && level && !level->RunEnding) {
    movePlayerToSafety(*level, allDestroyed);
    co_await engine::nextFrame;
  }
  for (const engine::Ref<LaneObject> object : leaving) {
    if (!isStanding(object)) continue;
    sweepAway(*object, flyOff);
    co_await engine::seconds(secondsEach);
  }
}

}  // namespace

// Collects whole blocks, so callers must still compare each object with `cutOffZ`. With the player
// at 100 and a cut-off of 160, blocks starting at 90, 130 and 170 yield the objects of the first
// two.
SweptObjects LevelController::GetLaneObjectsInRange(float cutOffZ) const {
  const float z = playerPosition().z;
  const engine::Ref<Block> here = GetBlockFromPositionZ(z, RotatingWithJunction);
  if (!here) return {};
  SweptObjects objects = here->MyLaneObjects;
  for (const Promise& promise : ActiveBlocks) {
    if (promise->Position.z < z) continue;
    if (promise->Position.z >= cutOffZ) break;
    // The player's own block was copied above; without this test its objects could be listed
    // twice.
    if (promise->Activated() && promise->Block != here && isOnPlayersRoute(*promise))
      objects.insert(objects.end(), promise->Block->MyLaneObjects.begin(), promise->Block->MyLaneObjects.end());
  }
  return objects;
}

// Returns false for an empty list or if an object still in place cannot be destroyed. That test
// comes before the cut-off test, so an object beyond `cutOffZ` counts too.
bool LevelController::DisableLaneObjectsInCurrentBlock(float cutOffZ, bool flyOff, bool force, bool recordDisabled) {
  const SweptObjects objects = GetLaneObjectsInRange(cutOffZ);
  bool allCanGo = !objects.empty();
  for (const engine::Ref<LaneObject> object : objects) {
    if (!object || object->IsFlyingOff()) continue;
    if (!object->CanBeDestroyed()) allCanGo = false;
    if ((!force && isSpared(*object)) || object->GetFrontPosition().z > cutOffZ) continue;
    sweepAway(*object, flyOff);
    if (recordDisabled) disabledObjects.push_back(object);
  }
  return allCanGo;
}

void LevelController::DisableLaneObjectsInCurrentBlockAsync(
    float cutOffZ, bool flyOff, bool forceDestroy, bool allowMoveToSafeLane) {
  engine::Scheduler::shared().start(DisableLaneObjectsAsync(
      this, GetLaneObjectsInRange(cutOffZ), cutOffZ, flyOff, forceDestroy, allowMoveToSafeLane));
}

// The member list is emptied before the loop, so a change to it during FlyOffEnd cannot disturb
// the iteration.
void LevelController::ClearFlyingLaneObjects() {
  for (const engine::Ref<LaneObject> object : std::exchange(laneObjectsFlyingOff, {}))
    if (object && object->IsFlyingOff()) object->FlyOffEnd();
}

// Blocks starting up to 10 behind the player still turn: at z 100, one at 90 does and one at 89
// does not.
void LevelController::RotateAllCollectables() {
  const float z = playerPosition().z;
  for (const Promise& promise : ActiveBlocks)
    if (promise->Block && promise->Block->transform().position().z + 10 >= z) promise->Block->RotateCollectables();
}

// Runs once until the flag is cleared elsewhere; `force` repeats it and also leaves the flag set.
void LevelController::SyncLaneObjects(bool force) {
  if (std::exchange(multiplayerObstaclesSynced, true) && !force) return;
  for (const Promise& promise : ActiveBlocks) {
    if (!promise->Block) continue;
    for (const engine::Ref<LaneObject> object : promise->Block->MyLaneObjects)
      if (object) object->SyncObstacleWithTimestamp();
  }
}

void LevelController::CheckAndClearObjectPool(ObjectPool* pool) {
  if (pool) pool->Clear();
}
