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

// Keeps copies of a template for reuse. A reference to an item is alive from the call that took the item until the item
// returns to the pool. It never comes alive again, even if the item is reused. Main thread only.
class ObjectPool {
public:
  class ObjectPoolItem;
  using ItemPtr = std::shared_ptr<ObjectPoolItem>;

  class ItemReference {
  public:
    ItemReference() = default;
    ItemReference(std::int32_t instanceId, ItemPtr item) : _ObjectInstanceId(instanceId), MyItem(std::move(item)) {}

    std::int32_t ObjectInstanceId() const { return _ObjectInstanceId; }
    // True if the reference was created with an item.
    bool IsValid() const { return _ObjectInstanceId != 0; }
    bool IsAlive() const;
    // Returns null unless the reference is alive.
    ItemPtr Item() const { return IsAlive() ? MyItem : nullptr; }

  private:
    std::int32_t _ObjectInstanceId = 0;
    ItemPtr MyItem;
  };

  // One pooled object.
  class ObjectPoolItem : public std::enable_shared_from_this<ObjectPoolItem> {
  public:
    ObjectPoolItem(ObjectPool& pool, engine::Transform& transform, std::int32_t id, std::int32_t instanceId);

    ObjectPool* MyPool;   // null if the pool no longer owns the item
    bool Pooled = false;  // returns to the free list; otherwise the object is destroyed on its return
    bool Active = true;   // in use
    std::int32_t Id;
    std::int32_t InstanceId;  // changes whenever the item is taken or returned
    std::int32_t InstanceIdOld = 0;
    std::int32_t MyType = 0;   // for pools with several templates
    std::string OriginalName;  // name of the template
    engine::Ref<engine::Transform> MyTransform;
    engine::Ref<ObjectGlobalInfo> objectGlobalInfo;  // may be null
    bool correctlyDestroyed = false;                 // by the pool, not by other code

    ItemReference GetReference() { return {InstanceId, shared_from_this()}; }
    // Set `calledFromOnDestroy` if the object is being destroyed.
    void ReturnToPool(bool disableAndMove, bool calledFromOnDestroy = false);
    // Moves the item to the position in AliveObjects that fits its z coordinate. Returns false if it is not in use.
    bool FixPositionInPool();

  private:
    friend class ObjectPool;
    void SetInstanceId(std::int32_t id);
    std::optional<std::list<ItemPtr>::iterator> MyNode;  // set while the item is in AliveObjects
  };

  // What happens to an item from AddItemToPool when it returns.
  ENUM_IN_CLASS(OnObjectPooledBehaviour, std::int32_t, Disable, Destroy, DisableAndRemoveFromPool)

  ObjectPool(engine::Ref<engine::Transform> temp, std::string_view name, std::int32_t initialCapacity);
  // Call SetTemplate afterwards.
  ObjectPool(std::string_view name, std::int32_t initialCapacity);
  // Objects in use stay, but no longer belong to a pool. Call Clear to destroy them.
  ~ObjectPool();
  ObjectPool(const ObjectPool&) = delete;

  void SetTemplate(engine::Ref<engine::Transform> temp);

  // Returns the item that was returned last. If there is none, creates one that is destroyed on its return.
  ItemPtr TakeItem(bool enable);
  ItemReference TakeItemReference(bool enable) { return TakeItem(enable)->GetReference(); }
  // Returns an item of this type. If there is none, creates one from `temp`, or returns null if `temp` is null.
  ItemPtr TakeItem(std::int32_t type, engine::Ref<engine::Transform> temp, bool enable);
  // Adds an item to the free list. `disableAndMove` deactivates its object and moves it to its parking position.
  ItemPtr AddItemToPool(bool disableAndMove);
  ItemPtr AddItemToPool(engine::Ref<engine::Transform> instance, std::int32_t type, bool disableAndMove);

  // Destroys all objects, also those in use. The pool can be filled again.
  void Clear();
  static void Destroy(std::unique_ptr<ObjectPool>& pool);
  void ReservePoolSize(std::int32_t capacity) { PooledItems.reserve(capacity); }
  std::int32_t Capacity() const { return static_cast<std::int32_t>(PooledItems.capacity()); }
  std::int32_t CountAvailable() const { return static_cast<std::int32_t>(PooledItems.size()); }

  std::vector<ItemPtr> PooledItems;  // the free list; the last one is taken first
  std::list<ItemPtr> AliveObjects;   // in use, in the order in which they were taken
  engine::Ref<engine::Transform> Template;
  bool TemplateSet = false;
  std::string Name;
  std::int32_t ObjectIdCounter = 0;
  std::int32_t InstanceIdCounter = 1;
  std::int32_t CountInstantiated = 0;
  std::int32_t CountTakenFromPool = 0;
  std::int32_t CountReturnedToPool = 0;
  std::int32_t CountInstantiatedDestroyed = 0;
  // The parking position of an item is `DefaultPosition`, plus the offset multiplied by the item's id.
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

  std::list<ItemPtr> spareNodes;  // unused nodes for AliveObjects
  std::string nameBuffer;
};

inline bool ObjectPool::ItemReference::IsAlive() const {
  return _ObjectInstanceId != 0 && MyItem->InstanceId == _ObjectInstanceId;
}

}  // namespace Quennet::Base

using Quennet::Base::ObjectPool;
