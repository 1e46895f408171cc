#include "game/util/SceneTools.hpp"

#include "engine/ui/RectTransform.hpp"
#include "engine/ui/Screen.hpp"

namespace Tools {

std::string getFullPath(engine::Ref<engine::SceneObject> object) {
  if (!object) return "null";
  std::string path;
  for (engine::Ref<engine::Transform> node = object->transform(); node; node = node->parent())
    path.insert(0, "/" + node->name());
  return path;
}

void HandleSafeAreaForPanel(engine::Ref<engine::RectTransform> panel, bool onlyMaxY) {
  const engine::Rect area = engine::Screen::safeArea();
  const auto width = static_cast<float>(engine::Screen::width());
  const auto height = static_cast<float>(engine::Screen::height());
  const float top = area.top() / height;
  if (!onlyMaxY) panel->setAnchorMin({area.x / width, area.y / height});
  panel->setAnchorMax({onlyMaxY ? panel->anchorMax().x : area.right() / width, top});
}

}  // namespace Tools
