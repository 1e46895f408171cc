#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/framework/input/TouchInfo.hpp"
#include "game/ui/events/InputId.hpp"

#include <cstdint>
#include <string_view>

namespace Quennet::Base {
enum class InputFlags : std::int32_t;
}

namespace Quennet::Input {

// Follows up to two fingers. Touches on elements of a screen are sent to these as pointer events; all others go to
// InputActions. There is one instance, whose object is kept when scenes change.
class InputHandlerBase : public engine::Behaviour {
public:
  static inline engine::Ref<InputHandlerBase> instance;

  // --- the input lock

  // Blocks input while it is above 0. Code that handles a press or a key increases it; other code checks that it is 0
  // before it handles one. New touches are ignored meanwhile. It decreases by 1 per frame, but not while screens, the
  // menu or the loading screen are loading.
  std::int32_t inputUsedForFrame = 0;
  // Milliseconds for which loading has kept the lock. Long work that keeps it on purpose resets this to 0.
  std::int32_t inputUsedForFrameStuck = 0;

  // --- the fingers

  ObjectDragList dragList{2};
  // The present touches have no further effect, except on the element that they press.
  void IgnoreAllCurrentTouches();
  // Ends a gesture with two fingers.
  static void clearGesture();
  static double GetTime();
  static bool CheckInputFlag(engine::Ref<engine::SceneObject> object, Quennet::Base::InputFlags flag);
  // Runs the code for touches once, so that the player's first touch is not slower than the others.
  void Warmup();

  // --- the screen

  std::int32_t screenWidth = 0, screenWidthFull = 0, screenHeight = 0, screenHeightFull = 0;
  float screenWidthMultiplier = 1, screenHeightMultiplier = 1;  // actual size divided by full size
  float ScreenDotsPerCentimeter = 150;
  void SetScreenResolution(std::int32_t width, std::int32_t height);
  // Coordinates from -0.5 to 0.5, with 0 in the middle of the screen.
  engine::Vector2 getCanvasPosition(engine::Vector2 screenPosition) const;
  engine::Vector2 PixelsToCentimeters(engine::Vector2 pixels) const;

  // --- simulated clicks

  ENUM_IN_CLASS(ClickResult,
      std::int32_t,
      Clicked,
      NothingPressed,  // there is no element at this position
      NoFreeSlot,
      OtherListenerReleased,
      NotTaken,       // there is an element, but none that handles presses
      OtherListener,  // another listener was pressed, or an element without one
      NothingReleased,
      OtherObjectReleased)

  // Returns null if two fingers are down already. The touch stays in the list until the next frame without a finger.
  TouchInfo* TryClickScreenPosition(engine::Vector2 position);
  // Releases only if the press has reached the listener with this id and argument.
  ClickResult TryClickInputListener(engine::Vector2 position, ID id, std::string_view argument);

  // --- the mouse; its button counts as finger 0

  float mousePinchSensitivity = 150;  // for the wheel and for two fingers
  // For tools that draw their own window over the game. At present there are none.
  virtual bool inputPositionInsideDebugWindow(engine::Vector2 /*position*/) const { return false; }

  void onCreate() override { instance = this; }
  void onStart() override;
  void onFrame() override;
  void onLateFrame() override;

  FIELDS(layerMask, mousePinchSensitivity)

protected:
  // If true, a press that reaches several elements counts only if the last of them is the topmost one.
  virtual bool DoGraphicsClicksForSameSceneObjectOnly() const { return false; }
  // Returns the object in the world under the finger, or null if the present state of the game does not need it.
  virtual engine::Ref<engine::Transform> fireRay(TouchInfo& touch);

private:
  void HandleTouch(engine::TouchPhase phase, engine::Vector2 position, std::int32_t fingerId, double time);
  void HandleBegan(TouchInfo& touch);
  void HandleMoved(TouchInfo& touch);
  void HandleRelease(TouchInfo& touch);
  // Calls the touch's own handler or, if it has none, InputActions. In this case `target`, unless null, is first set to
  // the object under the finger.
  void handOn(TouchInfo& touch, engine::Ref<engine::Transform>* target);
  bool CheckForGraphicsClick(TouchInfo& touch);
  void sendPointerEvents(TouchInfo& touch,
      engine::PointerEvent& event,
      const engine::PointerHit& first,
      const engine::Ref<engine::SceneObject>& target);
  engine::Ref<engine::Transform> fireRayImpl(engine::Vector2 position);
  void releaseLostTouches();
  void checkMouseWheel() const;
  void reportStuckLock();
  void readScreenSize();
  TouchInfo* newClick(engine::Vector2 position);
  ClickResult clickListener(TouchInfo& touch, ID id, std::string_view argument);

  std::int32_t layerMask = -1;  // layers that rays into the world can hit
  bool customScreenResolution = false;
  engine::Vector3 currentClickPosWorld;
};

}  // namespace Quennet::Input

using Quennet::Input::InputHandlerBase;
