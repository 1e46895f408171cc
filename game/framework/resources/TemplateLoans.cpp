#include "game/framework/resources/TemplateLoans.hpp"

#include "engine/content/Template.hpp"
#include "engine/scene/Transform.hpp"

#include <unordered_map>

namespace TemplateLoans {

// Never destroyed: when the program ends, the engine no longer exists, which would have to destroy the templates'
// objects.
static auto& lent = *new std::unordered_map<const engine::Template*, engine::Asset<engine::Template>>;

engine::Ref<engine::Transform> lendRoot(const engine::Asset<engine::Template>& loaded) {
  if (!loaded || !loaded->root()) return {};
  lent.try_emplace(loaded.get(), loaded);
  return loaded->root()->transform();
}

void endAll() { lent.clear(); }

}  // namespace TemplateLoans
