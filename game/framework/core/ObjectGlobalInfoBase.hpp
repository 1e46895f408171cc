#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/framework/core/GlobalTypes.hpp"
#include "game/framework/core/ObjectPool.hpp"

// Says what a pooled object is, and keeps it active or not in step with its pool.
class ObjectGlobalInfoBase : public engine::Behaviour {
public:
  engine::Asset<engine::ConfigAsset> configAssetInfo;
  GLOBALTYPE globalType{};
  engine::Ref<engine::Transform> myTransform;
  bool killed = false;                                // counts as not there
  ObjectPool::ItemReference objectPoolItemReference;  // the item that holds this object
  bool destroyed = false;

  // The pool hands the object out.
  void SetActive(const ObjectPool::ItemReference& reference, bool printError);
  // For an object without a pool.
  void SetActiveNonPooled();
  // Gives the object back to its pool, or just switches it off.
  void SetDeactive(bool printError);

  virtual void Activate();
  virtual void Deactivate();

  void onCreate() override;
  void onDestroy() override;

  FIELDS(configAssetInfo, globalType)
};
