#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/SceneObject.hpp"

namespace engine {

// A tree of real objects outside every scene: no callbacks, not drawn, not hit, but its fields, look-ups and transforms
// work. Make copies with instantiate(template->root()).
class Template : public AssetObject {
public:
  explicit Template(Ref<SceneObject> root = {}) : root_(root) {}
  ~Template() override;
  Ref<SceneObject> root() const { return root_; }

private:
  Ref<SceneObject> root_;
};

}  // namespace engine
