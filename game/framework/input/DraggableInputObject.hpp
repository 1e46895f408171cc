#pragma once

#include "game/ui/events/InputListener.hpp"

namespace engine {
class GraphicRaycaster;
class Image;
}  // namespace engine

// A listener that can also be dragged with a finger and dropped on other listeners. It then sends their id and argument
// to its own target.
class DraggableInputObject : public InputListener {
public:
  // Sent when a drag starts; the id None sends nothing.
  std::string dragStartedArg;
  Quennet::Input::ID dragStartedEvent{};
  // What a listener must send to be dropped on.
  Quennet::Input::ID listenerTargetEvent{};
  // Sent when it was dropped on none of them.
  std::string listenerNotFoundArg;
  Quennet::Input::ID listenerNotFoundEvent{};

  bool allowDrag = true;
  bool allowClicks = true;
  bool returnToOriginalPosition = true;
  bool useCenteredCopy = true;  // a copy of its image follows the finger in its place

  void SetDragStartedArgs(std::string argument, Quennet::Input::ID id);
  void SetListenerNotFoundArgs(std::string argument, Quennet::Input::ID id);

  void onStart() override;
  void onFrame() override;
  void onDisable() override;
  void onFocus(bool focused) override;
  void onDestroy() override;
  void onPointerDown(engine::PointerEvent& event) override { PointerDown(event); }
  void onPointerUp(engine::PointerEvent&) override { StopDragging(true); }
  void onPointerClick(engine::PointerEvent& event) override;

  FIELDS(dragStartedArg,
      dragStartedEvent,
      listenerTargetEvent,
      listenerNotFoundArg,
      listenerNotFoundEvent,
      allowDrag,
      allowClicks,
      returnToOriginalPosition,
      useCenteredCopy,
      mainImage,
      parentGraphicRaycaster)

protected:
  virtual void PointerDown(const engine::PointerEvent& event);
  virtual void StartDragging();
  virtual void StopDragging(bool allowRaycast);

private:
  void makeCenteredCopy();
  void drop();

  engine::Ref<engine::Image> mainImage;                          // that the copy shows; none: its own
  engine::Ref<engine::GraphicRaycaster> parentGraphicRaycaster;  // none: the nearest above
  engine::Ref<engine::RectTransform> centeredCopy;

  bool pointerDown = false;
  bool followingInput = false;
  std::int32_t touchID = 0;  // of the finger that presses it
  engine::Vector3 origPos;
  engine::Vector2 lastDragPos;
};
