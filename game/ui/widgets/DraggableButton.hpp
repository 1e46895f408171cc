#pragma once

#include "engine/ui/Controls.hpp"

// A button that also tells how it is dragged; a drag is no click.
class DraggableButton : public engine::Button {
public:
  engine::Signal<engine::Vector2> OnDragged;  // by how many pixels
  engine::Signal<> OnDragEnded;

  void onPointerClick(engine::PointerEvent& event) override;
  void onDrag(engine::PointerEvent& event) override;
  void onEndDrag(engine::PointerEvent& event) override;
  void onDisable() override { isDragged = false; }  // hidden under the finger

private:
  bool isDragged = false;
};
