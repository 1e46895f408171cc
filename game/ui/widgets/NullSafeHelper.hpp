#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/SceneObject.hpp"

#include <string_view>

namespace engine {
class Image;
class Label;
class Sprite;
}  // namespace engine

// Setters for parts that a template may leave out. A missing label or image logs a warning.
namespace NullSafeHelper {

void NullSafeSetText(engine::Ref<engine::Label> label, std::string_view text);
void NullSafeSetSprite(engine::Ref<engine::Image> image, const engine::Asset<engine::Sprite>& sprite);
void NullSafeSetOverrideSprite(engine::Ref<engine::Image> image, const engine::Asset<engine::Sprite>& sprite);
void NullSafeSetActive(engine::Ref<engine::SceneObject> object, bool active);
template <class T> engine::Ref<T> NullSafeGetComponent(engine::Ref<engine::SceneObject> object) {
  return object ? object->getComponent<T>() : nullptr;
}

}  // namespace NullSafeHelper
