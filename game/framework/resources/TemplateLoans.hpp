#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/Ref.hpp"

namespace engine {
class Template;
class Transform;
}  // namespace engine

// The game keeps templates by their roots, in pools and caches, and a root does not keep its template from being
// unloaded. So all whose root was handed out are held here until the next level loads. What outlives the scenes keeps
// the load or the asset instead of the root.
namespace TemplateLoans {

// None for none.
engine::Ref<engine::Transform> lendRoot(const engine::Asset<engine::Template>& loaded);
void endAll();

}  // namespace TemplateLoans
