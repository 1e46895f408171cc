/*
 * Lends the root object of a loaded template and lets a routine wait, frame by frame, until a load
 * is done.
 */
#include "game/framework/resources/AsyncLoad.hpp"

#include "engine/content/Template.hpp"
#include "engine/scene/Transform.hpp"
#include "game/framework/resources/TemplateLoans.hpp"

engine::Ref<engine::Transform> AsyncLoad::transform() const { return TemplateLoans::lendRoot(get<engine::Template>()); }

engine::Routine loaded(AsyncLoadPtr load) {
  while (load && !load->isDone()) co_await engine::nextFrame;
}
