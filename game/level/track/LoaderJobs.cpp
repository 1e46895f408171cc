/*
 * Runs two loading jobs in small steps, where each step tells the queue whether to call again,
 * wait for a load or stop. One job keeps a window of asynchronous loads open and stores their
 * results in number order. The other finds or builds an object pool and then puts one item into it
 * per step.
 */
#include "game/level/track/LoaderJobs.hpp"

#include "engine/scene/SceneObject.hpp"
#include "engine/scene/Transform.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/core/ObjectPool.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"

#include <algorithm>

namespace JobQueueJobs {

JobQueue::JobBase::UPDATE_STATUS LoadIndexedTemplates::Update(JobQueue*) {
  while (std::ssize(ListOngoingLoads) < std::max(countMaxQueue, 1)) {
    const int number = ++Index;
    const AsyncLoadPtr load = ResLoad::LoadBundleAssetAsync<engine::Transform>(
        folder + (number < 10 ? "0" : "") + std::to_string(number), ResLoad::TemplateExtension);
    // Only the first template has to exist. A later one may be missing, since that is how the job
    // finds the end of the folder.
    if (number > 1) load->allowNullAsset = true;
    ListOngoingLoads.push_back(load);
  }
  if (!ListOngoingLoads.front()->isDone()) return UPDATE_STATUS::AsyncLoad;
  const engine::Ref<engine::Transform> oldest = ListOngoingLoads.front()->transform();
  if (!oldest) return UPDATE_STATUS::Done;
  // `Index` is the number of the newest load, so with loads 1 to 3 pending the oldest goes to slot
  // 3 - 3 = 0.
  targetArray.Set(Index - static_cast<std::int32_t>(ListOngoingLoads.size()), oldest);
  ListOngoingLoads.pop_front();
  return UPDATE_STATUS::CallAgain;
}

JobQueue::JobBase::UPDATE_STATUS CreateCollectablePool::Update(JobQueue*) {
  auto& pools = LevelController::instance->DictObjectPools;
  if (!pool) pool = pools.Get(engine::toInt(collectableType));
  if (!pool) {
    pool = makePool();
    if (!pool) return UPDATE_STATUS::Done;
    // Creating the pool takes a step of its own. The items follow from the next call on.
    pools.Add(engine::toInt(collectableType), pool);
    return UPDATE_STATUS::CallAgain;
  }
  const engine::Ref<engine::SceneObject> item =
      engine::instantiate(&pool->Template->object(), {pool->DefaultPosition, {}}, pool->DefaultParent);
  pool->AddItemToPool(&item->transform(), type, true);
  return ++Index < count ? UPDATE_STATUS::CallAgain : UPDATE_STATUS::Done;
}

std::shared_ptr<ObjectPool> CreateCollectablePool::makePool() const {
  const std::string name = engine::nameOf(collectableType);
  const engine::Ref<engine::Transform> model =
      ResLoad::GetLaneObject(Site::None, collectableType, true, assetIndex, {});
  if (!model) {
    Log::WriteError("Template not found for " + name);
    return nullptr;
  }
  const auto made = std::make_shared<ObjectPool>(model, name, count);
  made->DefaultParent = &engine::SceneObject::create(name + " pool holder", parent)->transform();
  // Each type gets its own row: type 3 waits at z -30.
  made->DefaultPosition = {-50, 0, static_cast<float>(collectableType) * -10};
  made->DefaultPositionOffsetPerItem = {0, 2, 0};
  return made;
}

}  // namespace JobQueueJobs
