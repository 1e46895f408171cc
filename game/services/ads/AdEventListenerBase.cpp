#include "game/services/ads/AdEventListenerBase.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(AdEventListenerBase, engine::Behaviour);

static engine::Ref<AdEventListenerBase> instance;

engine::Ref<AdEventListenerBase> AdEventListenerBase::Instance() {
  if (!instance) engine::SceneObject::create("AdEventListener")->addComponent<AdEventListenerBase>();
  return instance;
}

void AdEventListenerBase::onCreate() {
  instance = this;
  engine::keepAcrossScenes(&object());
}
