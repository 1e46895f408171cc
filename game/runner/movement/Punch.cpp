// MovementController: the punch and its shock wave, which clears the lane ahead.

#include "engine/animation/Animator.hpp"
#include "engine/time/Routine.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/effects/EffectPlayer.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/presentation/characters/CharacterInfoAsset.hpp"
#include "game/presentation/characters/CharacterModelAsset.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/MovementController.hpp"
#include "game/util/gameplay/GameUtil.hpp"
#include "game/util/gameplay/Gval.hpp"

#include <algorithm>
#include <cmath>

namespace Shockwave {
namespace {

using engine::Ref;
using engine::Vector3;
using Objects = std::vector<Ref<LaneObject>>;

// Returns the objects that the box hits while it moves along `way`, each object once.
Objects objectsMetBy(const Vector3& center, const Vector3& halfExtents, const Vector3& way, std::int32_t layers) {
  std::array<engine::RayHit, 10> hits;
  // The buffer takes ten hits, so one sweep yields ten objects at most, and fewer when one object
  // has several colliders.
  const int count = engine::Physics::boxSweep(center, halfExtents, way, way.length(), layers, hits);
  Objects objects;
  for (int i = 0; i < count; ++i) {
    const Ref<LaneObject> object = GameUtil::GetLaneObjectFromCollider(hits[i].collider);
    // Colliders that belong to no lane object give null and are dropped, so callers may
    // dereference each entry of a fresh result.
    if (object && std::ranges::find(objects, object) == objects.end()) objects.push_back(object);
  }
  return objects;
}

// Lets the obstacle fly off, and throws the collectables above it onto the ground ahead.
void DestroyObjectAndSpawnCoins(LaneObject& obstacle) {
  // An obstacle that is already flying off is left alone, so its collectables are not thrown a
  // second time.
  if (!obstacle.CanBeDestroyed() || obstacle.IsFlyingOff()) return;
  LevelController& level = *LevelController::instance;
  const float lane = LevelController::LaneWidth;
  // The box is placed by the obstacle's top and size, so the sweep is made before `FlyOff` can
  // move the obstacle. It is 0.8 lanes wide and therefore stays clear of the neighbouring lanes.
  const Objects coins = objectsMetBy(obstacle.GetTopPosition(),
      {0.4f * lane, 8 * lane, 0.9f * obstacle.ObstacleSize().z},
      Vector3::up,
      Gval::LayerMask_Collectable);
  obstacle.FlyOff(true, false);

  float ahead = ResLoad::instance->GeneralConfigs->destructionCoinSettings.CoinSpawnDistance;
  for (const Ref<LaneObject>& coin : coins) {
    const Vector3 place = coin->transform().position();
    // A collectable at or below the ground stays where it is and does not use up a place in the
    // row.
    if (place.y <= level.CurrentGroundY) continue;
    const float x = LevelController::GetLaneXPos(level.GetRandomLane(), 1);
    level.FlyCoinToPosition(coin, {x, level.CurrentGroundY, place.z + ahead}, 0, true);
    // Each further coin lands 3 units farther on. With a spawn distance of 10, three coins at z
    // 100 land at 110, 113 and 116.
    ahead += 3;
  }
}

// Removes the entries it has dealt with, so the list keeps just the obstacles not yet reached.
// Distance counts in both directions: with z 100 and `maxDist` 6, obstacles from 94 to 106 go.
// Entries that have become null are dropped as well.
void destroyNear(float z, float maxDist, Objects& obstacles) {
  std::erase_if(obstacles, [&](const Ref<LaneObject>& obstacle) {
    if (obstacle && std::abs(obstacle->transform().position().z - z) > maxDist) return false;
    if (obstacle) DestroyObjectAndSpawnCoins(*obstacle);
    return true;
  });
}

engine::Routine roll(Ref<MovementController> runner, float range) {
  const float lane = LevelController::LaneWidth;
  Vector3 start = runner->GetCenterInWorld();
  // Snapping to the closest lane keeps the wave on one lane even if the punch happens during a
  // lane change.
  start.x = LevelController::GetLaneXPos(LevelController::GetClosestLane(start.x), 1);
  // The half extent along z is the whole range. With a start at z 100 and a range of 20, the box
  // covers 90 to 130 and its front then moves on to 150.
  Objects obstacles = objectsMetBy(start + Vector3::forward * (range / 2),
      {0.4f * lane, 6 * lane, range},
      Vector3::forward * range,
      Gval::LayerMask_Obstacle);
  if (obstacles.empty()) co_return;
  const Character character = DataHandler::instance->SelectedCharacter();
  const ResLoad::EffectTemplates effect{
      ResLoad::instance->GetCharacterInfo(character).characterModelAsset->shockwaveEffect};
  // This exit comes before any collider is switched off, so nothing has to be restored.
  if (effect == ResLoad::EffectTemplates::None)
    co_return Log::WriteError("Shockwave effect not set for " + engine::nameOf(character));

  const float maxDist = runner->Movement.z + 5;
  // Indestructible obstacles leave the list first and so keep their colliders.
  std::erase_if(obstacles, [](const Ref<LaneObject>& obstacle) { return !obstacle->CanBeDestroyed(); });
  for (const Ref<LaneObject>& obstacle : obstacles) obstacle->EnableColliders(false);
  destroyNear(runner->Position().z, maxDist, obstacles);

  // From here on `start` is the wave's own starting point, and the range is measured from it.
  start += {0, 0.2f, runner->StandCollider->radius() + 6 + 2 * runner->Movement.z};
  const Ref<EffectPlayer> wave = LevelController::instance->PlayEffect(effect, start, {}, {}, 10);
  const float speed = (runner->Movement.z + engine::Time::maximumFrameTime()) * 2;
  const auto advance = [&] {
    // `Movement.z` is read anew on each step, so the wave follows changes in the runner's pace,
    // while `speed` stays fixed.
    const float step = speed * engine::Time::frameTime() + 2 * runner->Movement.z;
    wave->transform().setPosition(wave->transform().position() + Vector3::forward * step);
  };
  if (wave) wave->transform().setLocalScale(Vector3::one);
  // The reference is tested on every pass because the effect may vanish between frames. The
  // runner's death also ends this phase.
  while (wave && wave->transform().position().z < start.z + range && !runner->IsDead()) {
    advance();
    destroyNear(wave->transform().position().z, maxDist, obstacles);
    co_await engine::nextFrame;
  }
  // The wave shrinks from scale 1 to 0.3 at 4 per second, which takes about 0.175 seconds. It
  // still moves, but destroys nothing more.
  while (wave && wave->transform().localScale().x > 0.3f) {
    advance();
    wave->transform().setLocalScale(wave->transform().localScale() - Vector3::one * (4 * engine::Time::frameTime()));
    co_await engine::nextFrame;
  }
  // Whatever is still listed was not reached, and gets back the colliders that were switched off
  // at the start.
  for (const Ref<LaneObject>& spared : obstacles)
    if (spared) spared->EnableColliders(true);
  if (wave) wave->Stop();
}

}  // namespace
}  // namespace Shockwave

// Returns false before anything has changed if the obstacle cannot be punched. True means that the
// punch is played, even if no wave follows.
bool MovementController::PerformPunch(engine::Ref<LaneObject> obstacle) {
  if (!obstacle->CanBeDestroyed() || obstacle->RampCollider || obstacle->ObjectType == LaneObjectType::Obstacle_Trigger)
    return false;
  // Triggers still pending from earlier moves would compete with the punch, so they are cleared
  // first.
  GetAnimator()->resetTriggers();
  GetAnimator()->setTrigger(HitID);
  MainController->SetCapeTrigger(HitID);
  if (MainController->CharacterWeapon) MainController->CharacterWeapon->object().setActive(true);

  const GeneralConfigsAsset& tuning = *ResLoad::instance->GeneralConfigs;
  const Character character = ResLoad::instance->GetCharacterOriginalType(MainController->currentCharacter);
  const auto& ranges = tuning.destructionRange.destructionRanges;
  // Character 1 uses row 0. For character 0 the unsigned subtraction wraps to a huge number, which
  // the size check below catches.
  const std::size_t row = std::size_t{engine::toInt(character)} - 1;
  if (row >= ranges.size())
    Log::WriteError("DestructionRange not set in GeneralConfigs for " + engine::nameOf(character));
  else if (ranges[row].range > 0.1f && tuning.CheckFlag(GeneralConfigsAsset::BOOLEANFLAGS::EnableDestructionRange))
    LevelController::instance->startRoutine(Shockwave::roll(this, ranges[row].range));
  return true;
}
