#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/SceneObject.hpp"

namespace engine {

// A tree of objects outside every scene. It gets no callbacks and is neither drawn nor hit, but its fields, look-ups
// and transforms work. Make copies with instantiate(template->root()).
class Template : public AssetObject {
public:
  explicit Template(Ref<SceneObject> root = {}) : root_(root), whole_(static_cast<bool>(root)) {}
  ~Template() override;
  Ref<SceneObject> root() const { return root_; }
  // False while its file is being read.
  bool isWhole() const { return whole_; }

private:
  friend struct TemplateFile;
  Ref<SceneObject> root_;
  bool whole_ = false;
};

}  // namespace engine
