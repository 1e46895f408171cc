#include "game/framework/resources/AsyncLoad.hpp"

#include "engine/content/Template.hpp"
#include "engine/scene/Transform.hpp"

engine::Ref<engine::Transform> AsyncLoad::transform() const {
  const auto loaded = get<engine::Template>();
  return loaded && loaded->root() ? engine::Ref<engine::Transform>(loaded->root()->transform()) : nullptr;
}

engine::Routine loaded(AsyncLoadPtr load) {
  while (load && !load->isDone()) co_await engine::nextFrame;
}
