/*
 * Hands out copies of a template and takes them back for reuse. An item in use sits in
 * AliveObjects and remembers its node there; a free one sits in PooledItems, which TakeItem
 * searches from the back. A take ends in handOut for a reused item or in makeActiveItem for a new
 * one, and a return goes from ReturnToPool to takeBack. Both draw a new number from
 * InstanceIdCounter, which makes older references to the item dead.
 */
#include "game/framework/core/ObjectPool.hpp"

#include "engine/scene/SceneObject.hpp"
#include "engine/scene/Transform.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/core/ObjectGlobalInfo.hpp"
#include "game/util/scene/SceneTools.hpp"

#include <algorithm>
#include <utility>

using engine::Ref;
using engine::Transform;

namespace Quennet::Base {

// --- items

ObjectPool::ObjectPoolItem::ObjectPoolItem(
    ObjectPool& pool, Transform& transform, std::int32_t id, std::int32_t instanceId)
    : MyPool(&pool),
      Id(id),
      InstanceId(instanceId),
      MyTransform(transform),
      objectGlobalInfo(transform.getComponent<ObjectGlobalInfo>()) {}

void ObjectPool::ObjectPoolItem::SetInstanceId(std::int32_t id) { InstanceIdOld = std::exchange(InstanceId, id); }

void ObjectPool::ObjectPoolItem::ReturnToPool(bool disableAndMove, bool calledFromOnDestroy) {
  if (!Active || !MyPool)
    return Log::WriteError("ReturnToPool called for inactive item " + std::to_string(Id) + " " +
                           Tools::getFullPath(MyTransform ? &MyTransform->object() : nullptr));
  // takeBack clears the pointer in AliveObjects, which may be the last one. Without this copy the
  // item could be deleted while its own method runs.
  const ItemPtr keptUntilReturn = shared_from_this();
  // Cleared first, so that a nested call from the callbacks of the return ends at the check above.
  Active = false;
  MyPool->takeBack(*this, disableAndMove, calledFromOnDestroy);
}

bool ObjectPool::ObjectPoolItem::FixPositionInPool() {
  if (!Active || !MyPool) return false;
  MyPool->placeByDepth(*this);
  return true;
}

// --- the pool

ObjectPool::ObjectPool(Ref<Transform> temp, std::string_view name, std::int32_t initialCapacity)
    : ObjectPool(name, initialCapacity) {
  SetTemplate(temp);
  if (!TemplateSet) Log::WriteError("no template given for pool " + Name);
}

ObjectPool::ObjectPool(std::string_view name, std::int32_t initialCapacity) : Name(name) {
  PooledItems.reserve(initialCapacity);
  if (name.empty()) Log::WriteError("no name given for pool");
}

ObjectPool::~ObjectPool() {
  // letGo does not unlink the items, so the lists can be walked here. Items that others still hold
  // outlive the pool with a null MyPool.
  for (const ItemPtr& item : AliveObjects) letGo(*item);
  for (const ItemPtr& item : PooledItems) letGo(*item);
}

void ObjectPool::SetTemplate(Ref<Transform> temp) {
  if (!temp) return;
  Template = temp;
  TemplateSet = true;
}

ObjectPool::ItemPtr ObjectPool::makeItem(Transform& transform) {
  // The first item gets Id 1 and InstanceId 2. The counter starts above 0 because 0 marks an
  // invalid reference.
  const auto item = std::make_shared<ObjectPoolItem>(*this, transform, ++ObjectIdCounter, ++InstanceIdCounter);
  // Has to wait until the item is owned by a shared pointer, since GetReference uses
  // shared_from_this. The component then shares the ownership of the item.
  if (item->objectGlobalInfo) item->objectGlobalInfo->objectPoolItemReference = item->GetReference();
  return item;
}

// --- takes

ObjectPool::ItemPtr ObjectPool::TakeItem(bool enable) {
  // Remove items whose object was destroyed by other code.
  while (!PooledItems.empty() && !PooledItems.back()->MyTransform) PooledItems.pop_back();
  // `enable` has no influence on a new item.
  if (PooledItems.empty()) return makeActiveItem(*Template);
  const ItemPtr item = std::move(PooledItems.back());
  PooledItems.pop_back();
  handOut(item, enable);
  return item;
}

ObjectPool::ItemPtr ObjectPool::TakeItem(std::int32_t type, Ref<Transform> temp, bool enable) {
  // Searches from the back, so the free item of this type that was added last wins. Items whose
  // object is gone are passed over and stay in the list.
  const auto found = std::find_if(PooledItems.rbegin(), PooledItems.rend(), [type](const ItemPtr& item) {
    return item->MyType == type && item->MyTransform;
  });
  if (found != PooledItems.rend()) {
    const ItemPtr item = std::move(*found);
    // The base of a reverse iterator lies one element further on. For a match at index 3,
    // found.base() is at index 4 and std::next(found).base() at 3, the element to erase.
    PooledItems.erase(std::next(found).base());
    handOut(item, enable);
    return item;
  }
  if (!temp) return nullptr;
  const ItemPtr item = makeActiveItem(*temp);
  item->MyType = type;
  return item;
}

void ObjectPool::handOut(const ItemPtr& item, bool enable) {
  if (enable) item->MyTransform->object().setActive(true);
  ++CountTakenFromPool;
  setName(*item, NameSuffixPooledActive);
  // Must precede GetReference below: a reference with the former number would be dead at once.
  item->SetInstanceId(++InstanceIdCounter);
  item->Active = true;
  addToAlive(item);
  if (item->objectGlobalInfo) item->objectGlobalInfo->SetActive(item->GetReference(), true);
}

ObjectPool::ItemPtr ObjectPool::makeActiveItem(Transform& temp) {
  // Uses the Id that makeItem is about to assign. With ObjectIdCounter at 2, the copy starts at
  // DefaultPosition plus three offsets, the parking position of Id 3.
  const engine::Placement placement{parkingPosition(ObjectIdCounter + 1), {}};
  const ItemPtr item = makeItem(engine::instantiate(temp.object(), placement, DefaultParent)->transform());
  ++CountInstantiated;
  item->OriginalName = temp.object().name();
  setName(*item, NameSuffixNotPooledActive);
  addToAlive(item);
  if (item->objectGlobalInfo) {
    // A new component starts with `killed` false, and SetActive would reject the object as already
    // active.
    item->objectGlobalInfo->killed = true;
    item->objectGlobalInfo->SetActive(item->GetReference(), true);
  }
  return item;
}

// --- the free list

ObjectPool::ItemPtr ObjectPool::AddItemToPool(bool disableAndMove) {
  const engine::Placement placement{DefaultPosition, {}};
  const ItemPtr item = makeItem(engine::instantiate(Template->object(), placement, DefaultParent)->transform());
  item->OriginalName = Template->object().name();
  addToFreeList(item, disableAndMove);
  return item;
}

ObjectPool::ItemPtr ObjectPool::AddItemToPool(Ref<Transform> instance, std::int32_t type, bool disableAndMove) {
  const ItemPtr item = makeItem(*instance);
  item->MyType = type;
  item->OriginalName = instance->object().name();
  addToFreeList(item, disableAndMove);
  return item;
}

void ObjectPool::addToFreeList(const ItemPtr& item, bool disableAndMove) {
  item->Pooled = true;
  if (item->objectGlobalInfo) item->objectGlobalInfo->killed = true;
  if (disableAndMove) {
    item->MyTransform->object().setActive(false);
    item->MyTransform->setPosition(parkingPosition(item->Id));
  } else if (item->objectGlobalInfo) {
    item->objectGlobalInfo->SetActive(item->GetReference(), true);
  }
  setName(*item, NameSuffixPooled);
  PooledItems.push_back(item);
}

// --- returns

void ObjectPool::takeBack(ObjectPoolItem& item, bool disableAndMove, bool calledFromOnDestroy) {
  // Done before the object is touched, so that callbacks from the deactivation or destruction
  // already find the old references dead.
  item.SetInstanceId(++InstanceIdCounter);
  if (!removeFromAlive(item))
    Log::WriteError("nothing removed from AliveObjects id " + std::to_string(item.Id) + " instanceId " +
                    std::to_string(item.InstanceId));
  if (!item.MyTransform) return;  // other code has destroyed it
  // Keeps a later onDestroy of the object from returning the item a second time.
  if (item.objectGlobalInfo) item.objectGlobalInfo->killed = true;
  engine::SceneObject& object = item.MyTransform->object();
  if (!calledFromOnDestroy) item.MyTransform->setParent(DefaultParent);
  if (disableAndMove && onObjectPooledBehaviour != OnObjectPooledBehaviour::Destroy) object.setActive(false);

  if (!item.Pooled) {
    item.correctlyDestroyed = true;
    ++CountInstantiatedDestroyed;
    if (!calledFromOnDestroy) engine::destroy(object);
    return;
  }
  if (!calledFromOnDestroy) {
    // With DisableAndRemoveFromPool neither branch applies: the object is left in the scene, but
    // neither list holds the item any longer.
    if (onObjectPooledBehaviour == OnObjectPooledBehaviour::Disable) {
      PooledItems.push_back(item.shared_from_this());
      item.MyTransform->setPosition(parkingPosition(item.Id));
      item.MyTransform->setRotation({});
    } else if (onObjectPooledBehaviour == OnObjectPooledBehaviour::Destroy) {
      engine::destroy(object);
    }
  }
  ++CountReturnedToPool;
  setName(item, NameSuffixPooled);
}

// Cuts the tie to the pool but leaves the lists to the caller. With MyPool null, a later
// ReturnToPool only logs an error and FixPositionInPool returns false.
void ObjectPool::letGo(ObjectPoolItem& item) {
  item.SetInstanceId(++InstanceIdCounter);  // invalidates all references to the item
  item.Active = false;
  item.MyNode.reset();
  item.MyPool = nullptr;
}

void ObjectPool::Clear() {
  // Callbacks during the destruction may ask for items, so both lists are emptied first.
  const auto alive = std::exchange(AliveObjects, {});
  const auto pooled = std::exchange(PooledItems, {});
  const auto discard = [this](const ItemPtr& item) {
    // Comes before the destruction, so that onDestroy of the component finds a dead reference and
    // does not call back into the pool.
    letGo(*item);
    item->correctlyDestroyed = true;
    if (item->MyTransform) engine::destroy(item->MyTransform->object());
  };
  std::for_each(alive.rbegin(), alive.rend(), discard);
  std::for_each(pooled.rbegin(), pooled.rend(), discard);
}

void ObjectPool::Destroy(std::unique_ptr<ObjectPool>& pool) {
  if (pool) pool->Clear();
  pool.reset();
}

// --- the objects in use

void ObjectPool::addToAlive(const ItemPtr& item) {
  // Nodes are recycled: splice relinks an existing node without allocating, and iterators to it
  // stay valid. A new node is made only when no spare one is left.
  if (spareNodes.empty()) spareNodes.emplace_back();
  spareNodes.front() = item;
  AliveObjects.splice(AliveObjects.end(), spareNodes, spareNodes.begin());
  item->MyNode = std::prev(AliveObjects.end());
}

bool ObjectPool::removeFromAlive(ObjectPoolItem& item) {
  if (!item.MyNode) return false;
  const auto node = *std::exchange(item.MyNode, std::nullopt);
  spareNodes.splice(spareNodes.begin(), AliveObjects, node);
  // Releases the item but keeps the empty node for the next take. This can drop the last pointer
  // to the item, so the caller must hold one.
  node->reset();
  return true;
}

// Walks from the back to the first other item whose z is not greater, and places the item directly
// behind it; equal depths therefore put it last. For z values 4, 3, 5 with the first item to be
// placed, 5 is passed, 3 stops the walk, and the order becomes 3, 4, 5. The other items must
// already be sorted.
void ObjectPool::placeByDepth(ObjectPoolItem& item) {
  const auto depth = [](const ItemPtr& one) { return one->MyTransform->position().z; };
  const float own = item.MyTransform->position().z;
  const auto node = *item.MyNode;
  auto after = AliveObjects.end();  // the item belongs directly before this node
  while (after != AliveObjects.begin()) {
    const auto previous = std::prev(after);
    // The item's own node never stops the walk. If it already stands in the right place, `after`
    // ends on it and nothing is moved.
    if (previous != node && depth(*previous) <= own) break;
    after = previous;
  }
  if (after != node) AliveObjects.splice(after, AliveObjects, node);
}

void ObjectPool::setName(ObjectPoolItem& item, std::string_view suffix) {
  // The buffer is a member so that its memory is reused. An item 7 made from "Tree" becomes
  // "Tree(pooled) id 7" on its return.
  nameBuffer = item.OriginalName;
  nameBuffer += suffix;
  nameBuffer += std::to_string(item.Id);
  item.MyTransform->object().setName(nameBuffer);
}

}  // namespace Quennet::Base
