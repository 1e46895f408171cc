#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/ui/events/InputListener.hpp"

#include <string>

namespace engine {
class Image;
class Label;
class Sprite;
}  // namespace engine

// The card of a gadget in the collection.
class UiContent_GadgetCell : public engine::Behaviour {
public:
  bool isRecommended = false;
  bool isLocked = false;
  std::string gadgetId;
  engine::Ref<engine::Image> icon, frame, canLevel, lockIcon, alert;
  engine::Ref<InputListener> inputListener;
  engine::Ref<engine::SceneObject> highlight, recommended;
  engine::Ref<engine::Label> level;
  FIELDS(icon, frame, canLevel, lockIcon, alert, inputListener, highlight, recommended, level)

  void ShowHighlight() { highlight->setActive(true); }
  void HideHighlight() { highlight->setActive(false); }
  // Level 0 greys the card out and shows a lock.
  void SetLevel(std::int32_t gadgetLevel);
  void SetIsRecommended(bool on);
  void SetAlert(bool on);
};

// A small picture of a gadget, or of another reward.
class UiContent_GadgetCellSummary : public engine::Behaviour {
public:
  engine::Ref<engine::Image> frame, icon;
  engine::Ref<engine::Label> text;
  FIELDS(frame, icon, text)

  // A null sprite is not drawn.
  void Show(const engine::Asset<engine::Sprite>& iconSprite, const engine::Asset<engine::Sprite>& frameSprite);
};
