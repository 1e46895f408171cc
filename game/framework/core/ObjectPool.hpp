#pragma once

#include "engine/base/Enum.hpp"
#include "engine/base/Math.hpp"
#include "engine/scene/Ref.hpp"

#include <cstdint>
#include <list>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class ObjectGlobalInfo;
namespace engine {
class SceneObject;
class Transform;
}  // namespace engine

namespace Quennet::Base {

// Keeps copies of a template for use again and again. A reference to an item is alive from the take that gave it until
// the item's return; whatever becomes of the item then, the reference notices. Main thread only.
class ObjectPool {
public:
  class ObjectPoolItem;
  using ItemPtr = std::shared_ptr<ObjectPoolItem>;

  class ItemReference {
  public:
    ItemReference() = default;
    ItemReference(std::int32_t instanceId, ItemPtr item) : _ObjectInstanceId(instanceId), MyItem(std::move(item)) {}

    std::int32_t ObjectInstanceId() const { return _ObjectInstanceId; }
    // Was given an item at all.
    bool IsValid() const { return _ObjectInstanceId != 0; }
    bool IsAlive() const;
    // None unless it is alive.
    ItemPtr Item() const { return IsAlive() ? MyItem : nullptr; }

  private:
    std::int32_t _ObjectInstanceId = 0;
    ItemPtr MyItem;
  };

  // One pooled object.
  class ObjectPoolItem : public std::enable_shared_from_this<ObjectPoolItem> {
  public:
    ObjectPoolItem(ObjectPool& pool, engine::Transform& transform, std::int32_t id, std::int32_t instanceId);

    ObjectPool* MyPool;   // none once the pool has let go of it
    bool Pooled = false;  // goes back to the free list; else its return destroys it
    bool Active = true;   // between take and return
    std::int32_t Id;
    std::int32_t InstanceId;  // a new one with every take and return
    std::int32_t InstanceIdOld = 0;
    std::int32_t MyType = 0;   // in pools with several templates
    std::string OriginalName;  // likewise
    engine::Ref<engine::Transform> MyTransform;
    engine::Ref<ObjectGlobalInfo> objectGlobalInfo;  // may be none
    bool correctlyDestroyed = false;                 // by the pool and nobody else

    ItemReference GetReference() { return {InstanceId, shared_from_this()}; }
    // `calledFromOnDestroy`: the object is just being destroyed.
    void ReturnToPool(bool disableAndMove, bool calledFromOnDestroy = false);
    // Moves the item in AliveObjects to where its z belongs; false for one that is not in use.
    bool FixPositionInPool();

  private:
    friend class ObjectPool;
    void SetInstanceId(std::int32_t id);
    std::optional<std::list<ItemPtr>::iterator> MyNode;  // while it is in AliveObjects
  };

  // What becomes of an item that was made by AddItemToPool when it returns.
  ENUM_IN_CLASS(OnObjectPooledBehaviour, std::int32_t, Disable, Destroy, DisableAndRemoveFromPool)

  ObjectPool(engine::Ref<engine::Transform> temp, std::string_view name, std::int32_t initialCapacity);
  // The template follows with SetTemplate.
  ObjectPool(std::string_view name, std::int32_t initialCapacity);
  // The objects in use stay; their return finds no pool any more. Clear destroys them.
  ~ObjectPool();
  ObjectPool(const ObjectPool&) = delete;

  void SetTemplate(engine::Ref<engine::Transform> temp);

  // The item that was returned last, or a new one, which its return will destroy.
  ItemPtr TakeItem(bool enable);
  ItemReference TakeItemReference(bool enable) { return TakeItem(enable)->GetReference(); }
  // The same among the items of this type; without `temp` there is no new one.
  ItemPtr TakeItem(std::int32_t type, engine::Ref<engine::Transform> temp, bool enable);
  // One more for the free list; disableAndMove: switched off and parked.
  ItemPtr AddItemToPool(bool disableAndMove);
  ItemPtr AddItemToPool(engine::Ref<engine::Transform> instance, std::int32_t type, bool disableAndMove);

  // Destroys all objects, also those in use. The pool can be filled again.
  void Clear();
  static void Destroy(std::unique_ptr<ObjectPool>& pool);
  void ReservePoolSize(std::int32_t capacity) { PooledItems.reserve(capacity); }
  std::int32_t Capacity() const { return static_cast<std::int32_t>(PooledItems.capacity()); }
  std::int32_t CountAvailable() const { return static_cast<std::int32_t>(PooledItems.size()); }

  std::vector<ItemPtr> PooledItems;  // the free list; the last one is taken first
  std::list<ItemPtr> AliveObjects;   // in use, in the order of their takes
  engine::Ref<engine::Transform> Template;
  bool TemplateSet = false;
  std::string Name;
  std::int32_t ObjectIdCounter = 0;
  std::int32_t InstanceIdCounter = 1;
  std::int32_t CountInstantiated = 0;
  std::int32_t CountTakenFromPool = 0;
  std::int32_t CountReturnedToPool = 0;
  std::int32_t CountInstantiatedDestroyed = 0;
  // Where items are parked: this, and so much more for each id.
  engine::Vector3 DefaultPosition;
  engine::Vector3 DefaultPositionOffsetPerItem;
  engine::Ref<engine::Transform> DefaultParent;
  OnObjectPooledBehaviour onObjectPooledBehaviour = OnObjectPooledBehaviour::Disable;

private:
  static constexpr std::string_view NameSuffixPooled = "(pooled) id ";
  static constexpr std::string_view NameSuffixPooledActive = "(pooled - active) id ";
  static constexpr std::string_view NameSuffixNotPooledActive = "(not pooled - active) id ";

  ItemPtr makeItem(engine::Transform& transform);
  ItemPtr makeActiveItem(engine::Transform& temp);
  void handOut(const ItemPtr& item, bool enable);
  void addToFreeList(const ItemPtr& item, bool disableAndMove);
  void takeBack(ObjectPoolItem& item, bool disableAndMove, bool calledFromOnDestroy);
  void addToAlive(const ItemPtr& item);
  bool removeFromAlive(ObjectPoolItem& item);
  void placeByDepth(ObjectPoolItem& item);
  void letGo(ObjectPoolItem& item);
  void setName(ObjectPoolItem& item, std::string_view suffix);
  engine::Vector3 parkingPosition(std::int32_t id) const {
    return DefaultPosition + DefaultPositionOffsetPerItem * static_cast<float>(id);
  }

  std::list<ItemPtr> spareNodes;  // of AliveObjects
  std::string nameBuffer;
};

inline bool ObjectPool::ItemReference::IsAlive() const {
  return _ObjectInstanceId != 0 && MyItem->InstanceId == _ObjectInstanceId;
}

}  // namespace Quennet::Base

using Quennet::Base::ObjectPool;
