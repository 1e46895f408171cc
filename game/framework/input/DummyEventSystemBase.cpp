/*
 * Builds the scene object that carries the event system and its input module, and makes that
 * system the current one for all scenes.
 */
#include "game/framework/input/DummyEventSystemBase.hpp"

#include "engine/base/Registration.hpp"
#include "engine/scene/SceneObject.hpp"
#include "game/framework/flow/MainBase.hpp"

COMPONENT(DummyInputModuleBase, engine::InputModule);
COMPONENT(DummyEventSystemBase, engine::EventSystem);

engine::Ref<DummyEventSystemBase> DummyEventSystemBase::create() {
  const engine::Ref<engine::SceneObject> object = engine::SceneObject::create("EventSystem");
  const auto system = object->addComponent<DummyEventSystemBase>();
  object->addComponent<DummyInputModuleBase>();
  setCurrent(system);
  engine::keepAcrossScenes(object);
  // CheckForGraphicsClick sends nothing unless this instance is also the current system.
  MainBase::DummyEventSystemInstance = system;
  return system;
}
