#pragma once

#include "game/ui/events/InputListener.hpp"

namespace engine {
class GraphicRaycaster;
class Image;
}  // namespace engine

// A listener that can also be dragged with a finger, and dropped on other listeners. It then sends their events.
class DraggableInputObject : public InputListener {
public:
  // Sent when a drag starts; the id None sends nothing.
  std::string dragStartedArg;
  Quennet::Input::ID dragStartedEvent{};
  // The event that a listener must send to accept the drop.
  Quennet::Input::ID listenerTargetEvent{};
  // Sent if the object was not dropped on such a listener.
  std::string listenerNotFoundArg;
  Quennet::Input::ID listenerNotFoundEvent{};

  bool allowDrag = true;
  bool allowClicks = true;
  bool returnToOriginalPosition = true;
  bool useCenteredCopy = true;  // a copy of the image follows the finger, instead of the object

  void SetDragStartedArgs(std::string argument, Quennet::Input::ID id);
  void SetListenerNotFoundArgs(std::string argument, Quennet::Input::ID id);

  void onStart() override;
  void onFrame() override;
  void onDisable() override;
  void onFocus(bool focused) override;
  void onDestroy() override;
  void onPointerDown(engine::PointerEvent& event) override { PointerDown(event); }
  void onPointerUp(engine::PointerEvent& event) override;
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

  engine::Ref<engine::Image> mainImage;                          // image for the copy; null: the image on this object
  engine::Ref<engine::GraphicRaycaster> parentGraphicRaycaster;  // null: the nearest one among the parents
  engine::Ref<engine::RectTransform> centeredCopy;

  bool pointerDown = false;
  bool followingInput = false;
  std::int32_t touchID = 0;  // the finger that presses the object
  engine::Vector3 origPos;
  engine::Vector2 lastDragPos;
};
