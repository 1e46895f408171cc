#pragma once

#include "engine/scene/Behaviour.hpp"
#include "engine/ui/Image.hpp"
#include "game/ui/events/InputListener.hpp"

// A skin in the grid of all skins.
class UiContent_SkinCell : public engine::Behaviour {
public:
  engine::Ref<engine::Image> icon;
  engine::Ref<engine::Image> background;
  engine::Ref<engine::Image> obtainFrom;  // shown while it is locked
  engine::Ref<engine::Image> outline;
  engine::Ref<engine::Image> alert;
  engine::Ref<InputListener> inputListener;
  FIELDS(icon, background, obtainFrom, outline, alert, inputListener)

  void AppearAsLocked() { appear(true); }
  void AppearAsAvailable() { appear(false); }

private:
  void appear(bool locked);
};
