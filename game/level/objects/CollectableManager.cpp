/*
 * Keeps one object pool per collectable type and spreads its items over positions offered along
 * the track. InitPools has to come first, because an offer for a type without a pool is dropped.
 * Offers then gather until GenerateCollectables takes back passed items, thins the offers and
 * places items on what is left. The templates load through the job queue, so offers may wait for
 * several calls. DestroyCollectables drops pools and offers together, after which InitPools is
 * needed again.
 */
#include "game/level/objects/CollectableManager.hpp"

#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/framework/resources/ResourceJobs.hpp"
#include "game/level/LevelController.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/util/collections/ListExtensions.hpp"

#include <algorithm>

COMPONENT(CollectableManager, engine::Behaviour);

namespace {

using PickUps = CollectableManager::CollectablePool;

// Returns the job that fills the pool. The job queue outlives the level and its pools, so the job ends when the pool
// has been destroyed.
JobQueue::Callback fillingJob(const PickUps& pickUps, engine::Ref<engine::Transform> parent) {
  // The name of the enum value is also the file name of the template, so the two must change
  // together.
  const std::string path = "Templates/LaneObjects/Collectables/" + engine::nameOf(pickUps.type);
  const auto job = std::make_shared<PopulateObjectPool>(path,
      ResLoadBase::LoadBundleAssetAsync<engine::Transform>(path, ResLoadBase::TemplateExtension),
      *pickUps.pool,
      parent,
      static_cast<std::int16_t>(pickUps.maxCount),
      engine::toInt(pickUps.type));
  // The weak pointer leaves the manager in charge of the pool's lifetime. The check comes before
  // Update, which would otherwise fill a destroyed pool.
  return [job, pool = std::weak_ptr(pickUps.pool)](
             JobQueue* queue) { return pool.expired() ? JobQueue::JobBase::UPDATE_STATUS::Done : job->Update(queue); };
}

void takeBackPassed(ObjectPool& pool, float playerZ) {
  constexpr float distanceBehind = 10;
  // The front item is the one farthest back, so the loop can stop at the first item still in
  // range. With the player at z 200, an item at 185 is returned and one at 195 ends the loop.
  while (!pool.AliveObjects.empty()) {
    const ObjectPool::ItemPtr oldest = pool.AliveObjects.front();
    if (oldest->MyTransform->position().z >= playerZ - distanceBehind) return;
    oldest->ReturnToPool(true);
  }
}

// Removes positions that the player has nearly reached and those too close to another one. The order is random, so
// chance decides which of two neighbours stays.
void thinOut(PickUps& pickUps, float playerZ) {
  constexpr float distanceAhead = 30;
  std::vector<engine::Vector3>& positions = ListExtensions::Shuffle(pickUps.positions);
  auto kept = positions.begin();
  // Survivors are moved to the front of the same vector, so each position is copied before a slot
  // is overwritten. With the player at z 100 and a minimum distance of 20, an offer at 120 is
  // dropped for being below 130; of two in one lane at 140 and 150, the first in shuffled order
  // stays.
  for (const engine::Vector3 position : positions) {
    const auto crowds = [&](const engine::Vector3& other) { return distance(position, other) < pickUps.minDistance; };
    if (position.z >= playerZ + distanceAhead && std::none_of(positions.begin(), kept, crowds)) *kept++ = position;
  }
  positions.erase(kept, positions.end());
}

void putOut(PickUps& pickUps) {
  std::vector<engine::Vector3>& positions = pickUps.positions;
  // Offers beyond the maximum count stay in the list for later calls, until the player comes too
  // near to them.
  while (!positions.empty() && std::ssize(pickUps.pool->AliveObjects) < pickUps.maxCount) {
    const auto chosen = positions.begin() + engine::Random::range(0, static_cast<int>(positions.size()));
    const ObjectPool::ItemPtr item = pickUps.pool->TakeItem(true);
    item->MyTransform->setPosition(*chosen);
    // The pool is sorted by position; an entry out of order would keep those behind it from being returned.
    item->FixPositionInPool();
    positions.erase(chosen);
  }
}

}  // namespace

void CollectableManager::onStart() {
  // A later instance leaves the static reference untouched, so the pools of the first one stay in
  // use.
  if (instance) return engine::destroy(object());
  instance = this;
  engine::keepAcrossScenes(object());
}

void CollectableManager::InitPools(std::vector<LaneObjectType>& types, JobQueue& jobQueue) {
  std::erase_if(types, [this](LaneObjectType type) {
    return std::ranges::find(collectablePools, type, &PickUps::type) != collectablePools.end();
  });
  const auto& rows = ResLoadBase::_instance->GeneralConfigs->multiplayerCollectables;
  for (const LaneObjectType type : types) {
    // The entry is added even if the tuning row turns out to be missing. Its null pool marks the
    // type as handled, so the next call neither retries it nor logs again.
    PickUps& pickUps = collectablePools.emplace_back(PickUps{type});
    const auto row = std::ranges::find(rows, type, &GeneralConfigsAsset::CollectableInfo::type);
    if (row == rows.end() || type == LaneObjectType::None) {
      Log::WriteError("Couldn't find collectable info in general configs for type: " + engine::nameOf(type));
      continue;
    }
    pickUps.pool = std::make_shared<ObjectPool>(engine::nameOf(type), row->maxCount);
    pickUps.maxCount = row->maxCount;
    pickUps.minDistance = row->minDistance;
    jobQueue.AddToQueue(fillingJob(pickUps, transform()), true);
  }
}

void CollectableManager::AddCollectable(const engine::Vector3& pos, LaneObjectType type) {
  const auto found = std::ranges::find(collectablePools, type, &PickUps::type);
  if (found != collectablePools.end() && found->pool) found->positions.push_back(pos);
}

void CollectableManager::GenerateCollectables() {
  // Without a player, distances are measured from z 0.
  const auto player = LevelController::instance ? LevelController::instance->MainCharacterController_ : nullptr;
  const float playerZ = player ? player->transform().position().z : 0;
  for (PickUps& pickUps : collectablePools) {
    if (!pickUps.pool) continue;
    // Taking back comes first, because it frees places below the maximum count that putOut can
    // fill in the same call.
    takeBackPassed(*pickUps.pool, playerZ);
    thinOut(pickUps, playerZ);
    // Otherwise the template is still loading, and the positions are kept for the next call.
    if (pickUps.pool->TemplateSet) putOut(pickUps);
  }
}

void CollectableManager::DestroyCollectables() {
  for (const PickUps& pickUps : collectablePools)
    if (pickUps.pool) pickUps.pool->Clear();
  // Releases the pools, which lets filling jobs still in the queue finish.
  collectablePools.clear();
}
