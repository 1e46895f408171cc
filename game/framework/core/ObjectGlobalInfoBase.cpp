/*
 * Switches an object on and off and keeps its `killed` flag in step with the pool item that holds
 * it. SetActive and SetDeactive change the flag first and then call the virtual Activate or
 * Deactivate.
 */
#include "game/framework/core/ObjectGlobalInfoBase.hpp"

#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/core/Quitting.hpp"
#include "game/util/scene/SceneTools.hpp"

COMPONENT(ObjectGlobalInfoBase, engine::Behaviour);

void ObjectGlobalInfoBase::onCreate() { myTransform = transform(); }

void ObjectGlobalInfoBase::SetActive(const ObjectPool::ItemReference& reference, bool printError) {
  if (!killed) {
    if (printError)
      Log::WriteError("Object already active " + engine::nameOf(globalType) + " " + Tools::getFullPath(&object()));
    return;
  }
  killed = false;
  // The pool stores a reference when it makes the item, so a pooled object is valid before its
  // first activation. Only the validity is compared, because the instance id differs from one take
  // to the next.
  const bool was = objectPoolItemReference.IsValid(), is = reference.IsValid();
  if (was != is) {
    const auto text = [](bool value) { return value ? "True" : "False"; };
    Log::WriteError(std::string("ObjectPool.ItemReference validity changed from ") + text(was) + " to " + text(is) +
                    Tools::getFullPath(&object()));
  }
  objectPoolItemReference = reference;
  Activate();
}

void ObjectGlobalInfoBase::SetActiveNonPooled() {
  killed = false;
  if (objectPoolItemReference.IsValid())
    Log::WriteError("SetActiveNonPooled called for pooled item " + Tools::getFullPath(&object()));
  Activate();
}

void ObjectGlobalInfoBase::SetDeactive(bool printError) {
  if (killed) {
    if (printError)
      Log::WriteError("Object already deactive " + engine::nameOf(globalType) + " " + Tools::getFullPath(&object()));
    return;
  }
  killed = true;
  Deactivate();
}

void ObjectGlobalInfoBase::Activate() { object().setActive(true); }

void ObjectGlobalInfoBase::Deactivate() {
  // Null without a pool, and also once the reference is dead.
  if (const auto item = objectPoolItemReference.Item())
    item->ReturnToPool(true, destroyed);
  else if (!destroyed)
    object().setActive(false);
}

void ObjectGlobalInfoBase::onDestroy() {
  if (programIsQuitting) return;
  // Set before SetDeactive, so that the pool learns of the destruction and neither moves the
  // object to another parent nor destroys it again.
  destroyed = true;
  if (!killed) SetDeactive(true);
}
