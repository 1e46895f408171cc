#pragma once

#include "engine/scene/SceneObject.hpp"

#include <string>

namespace engine {
class RectTransform;
}

// Small helpers for scene objects and screens; the others are in Tools.hpp.
namespace Tools {

// "/Canvas/Panel/Button", for error texts; "null" for none.
std::string getFullPath(engine::Ref<engine::SceneObject> object);

// Keeps a panel that fills the screen away from notches and rounded corners, by its anchors.
void HandleSafeAreaForPanel(engine::Ref<engine::RectTransform> panel, bool onlyMaxY = false);

}  // namespace Tools
