#pragma once

#include "engine/ui/Controls.hpp"

// A button that also reports drags. A drag does not count as a click.
class DraggableButton : public engine::Button {
public:
  engine::Signal<engine::Vector2> OnDragged;  // distance in pixels since the last call
  engine::Signal<> OnDragEnded;

  void onPointerClick(engine::PointerEvent& event) override;
  void onDrag(engine::PointerEvent& event) override;
  void onEndDrag(engine::PointerEvent& event) override;
  void onDisable() override { isDragged = false; }  // the button may be hidden during a drag

private:
  bool isDragged = false;
};
