#pragma once

#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/EventSystem.hpp"
#include "engine/ui/RectTransform.hpp"

#include <string>
#include <vector>

// A canvas with a raycaster. `add` puts rectangles on it, and `hitsAt` tells what a touch hits.
struct TestScreen {
  TestScreen() : canvas(engine::SceneObject::create("Canvas")->addComponent<engine::RectTransform>()->object()) {
    canvas->addComponent<engine::Canvas>();
    canvas->addComponent<engine::GraphicRaycaster>();
  }

  // `area` is relative to the lower left corner of the parent, or of the canvas, where it is in pixels.
  template <class... Components>
  engine::RectTransform& add(std::string_view name, engine::Rect area, engine::Ref<engine::SceneObject> parent = {}) {
    const auto object = engine::SceneObject::create(name, (parent ? parent : canvas)->transform());
    const auto rect = object->getComponent<engine::RectTransform>();
    rect->setAnchorMin({0, 0});
    rect->setAnchorMax({0, 0});
    rect->setPivot({0, 0});
    rect->setAnchoredPosition({area.x, area.y});
    rect->setSizeDelta(area.size());
    (object->addComponent<Components>(), ...);
    return *rect;
  }

  // Returns the names of the objects at this pixel from front to back, with spaces between them.
  static std::string hitsAt(float x, float y) {
    engine::PointerEvent event;
    event.position = {x, y};
    std::vector<engine::PointerHit> hits;
    engine::EventSystem::raycastAll(event, hits);
    std::string names;
    for (const engine::PointerHit& hit : hits) names += (names.empty() ? "" : " ") + hit.object->name();
    return names;
  }

  engine::Ref<engine::SceneObject> canvas;
};
