#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/framework/core/GlobalTypes.hpp"
#include "game/framework/core/ObjectPool.hpp"

// Tells what a pooled object is, and activates or deactivates it together with its pool item.
class ObjectGlobalInfoBase : public engine::Behaviour {
public:
  engine::Asset<engine::ConfigAsset> configAssetInfo;
  GLOBALTYPE globalType{};
  engine::Ref<engine::Transform> myTransform;
  bool killed = false;                                // deactivated or returned to the pool
  ObjectPool::ItemReference objectPoolItemReference;  // the item that holds this object
  bool destroyed = false;

  // Called when the pool hands the object out.
  void SetActive(const ObjectPool::ItemReference& reference, bool printError);
  // For an object without a pool.
  void SetActiveNonPooled();
  // Returns the object to its pool; without a pool, only deactivates it.
  void SetDeactive(bool printError);

  virtual void Activate();
  virtual void Deactivate();

  void onCreate() override;
  void onDestroy() override;

  FIELDS(configAssetInfo, globalType)
};
