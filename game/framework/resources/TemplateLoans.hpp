#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/Ref.hpp"

namespace engine {
class Template;
class Transform;
}  // namespace engine

// The game keeps the roots of templates in pools and caches, but a root does not prevent that its template is unloaded.
// So this keeps all templates whose root was handed out, until the next level loads. Objects that outlive the scenes
// must keep the load or the asset instead of the root.
namespace TemplateLoans {

// Returns null if `loaded` is null.
engine::Ref<engine::Transform> lendRoot(const engine::Asset<engine::Template>& loaded);
void endAll();

}  // namespace TemplateLoans
