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

// Follows up to two fingers. What they do on a screen's elements it sends to these as pointer events, all else goes to
// the gestures of InputActions. One for the whole run, in an object that outlives the scenes.
class InputHandlerBase : public engine::Behaviour {
public:
  static inline engine::Ref<InputHandlerBase> instance;

  // --- the input lock

  // Whoever uses a press or key raises it, and whoever wants to act on one asks that it is 0. No new touch counts while
  // it is above 0. It falls by one a frame, but not while screens, the menu or the loading screen load.
  std::int32_t inputUsedForFrame = 0;
  // Milliseconds for which loading has kept it up; long work that does so on purpose sets it to 0.
  std::int32_t inputUsedForFrameStuck = 0;

  // --- the fingers

  ObjectDragList dragList{2};
  // What the fingers now down still do has no effect, except on the element that they press.
  void IgnoreAllCurrentTouches();
  // No finger is one of two that belong together any more.
  static void clearGesture();
  static double GetTime();
  static bool CheckInputFlag(engine::Ref<engine::SceneObject> object, Quennet::Base::InputFlags flag);
  // Takes these paths once, so that the first touch of the player is no slower than others.
  void Warmup();

  // --- the screen

  std::int32_t screenWidth = 0, screenWidthFull = 0, screenHeight = 0, screenHeightFull = 0;
  float screenWidthMultiplier = 1, screenHeightMultiplier = 1;  // touches per full screen size
  float ScreenDotsPerCentimeter = 150;
  void SetScreenResolution(std::int32_t width, std::int32_t height);
  // From the middle of the screen, -0.5 to 0.5.
  engine::Vector2 getCanvasPosition(engine::Vector2 screenPosition) const;
  engine::Vector2 PixelsToCentimeters(engine::Vector2 pixels) const;

  // --- clicks that no finger makes

  ENUM_IN_CLASS(ClickResult,
      std::int32_t,
      Clicked,
      NothingPressed,  // no element lies there
      NoFreeSlot,
      OtherListenerReleased,
      NotTaken,       // an element lies there, but none takes presses
      OtherListener,  // that was pressed, or none
      NothingReleased,
      OtherObjectReleased)

  // None when two fingers are down already. The touch stays until the next frame without a finger.
  TouchInfo* TryClickScreenPosition(engine::Vector2 position);
  // Lifts the finger only when the press reached the listener with this id and argument.
  ClickResult TryClickInputListener(engine::Vector2 position, ID id, std::string_view argument);

  // --- the mouse: its button arrives as finger 0

  float mousePinchSensitivity = 150;  // of the wheel and of two fingers
  // No tool draws a window of its own over the game.
  virtual bool inputPositionInsideDebugWindow(engine::Vector2 /*position*/) const { return false; }

  void onCreate() override { instance = this; }
  void onStart() override;
  void onFrame() override;
  void onLateFrame() override;

  FIELDS(layerMask, mousePinchSensitivity)

protected:
  // A press that reaches several elements counts only when the last of them is the one on top.
  virtual bool DoGraphicsClicksForSameSceneObjectOnly() const { return false; }
  // What the finger points at in the world, when the state of the game wants to know.
  virtual engine::Ref<engine::Transform> fireRay(TouchInfo& touch);

private:
  void HandleTouch(engine::TouchPhase phase, engine::Vector2 position, std::int32_t fingerId, double time);
  void HandleBegan(TouchInfo& touch);
  void HandleMoved(TouchInfo& touch);
  void HandleRelease(TouchInfo& touch);
  // To its own handler or else to the gestures, once the target under the finger is found if one is asked for.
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

  std::int32_t layerMask = -1;  // that rays into the world may hit
  bool customScreenResolution = false;
  engine::Vector3 currentClickPosWorld;
};

}  // namespace Quennet::Input

using Quennet::Input::InputHandlerBase;
