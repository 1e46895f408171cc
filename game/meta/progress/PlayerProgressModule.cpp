#include "game/meta/progress/PlayerProgressModule.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(PlayerProgressModule, engine::Behaviour);

static engine::Ref<PlayerProgressModule> _instance;

engine::Ref<PlayerProgressModule> PlayerProgressModule::instance() {
  if (!_instance) engine::SceneObject::create("PlayerProgressModule")->addComponent<PlayerProgressModule>();
  return _instance;
}

template <class Container> static void load(engine::Asset<Container>& container) {
  container = engine::createAsset<Container>();
  container->Load();
}

void PlayerProgressModule::onCreate() {
  _instance = this;
  engine::keepAcrossScenes(&object());
  load(resources);
  load(skinsProgress);
  load(customization);
}
