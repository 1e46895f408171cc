/*
 * Takes the touches and the mouse wheel from the engine once per frame and leads each touch
 * through press, movement and release. Each step first offers the touch to the screen elements,
 * then to the handler stored in the touch, and last to InputActions, after a ray into the world
 * where that is wanted. Clicks that the program makes itself use the same machinery. The counter
 * inputUsedForFrame locks out new presses, and onLateFrame counts it down once loading is over.
 * Each step ends by storing position and time, since the next one measures movement against them.
 */
#include "game/framework/input/InputHandlerBase.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/physics/Physics.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Screen.hpp"
#include "engine/ui/Touches.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/framework/input/InputActions.hpp"
#include "game/framework/input/InputHandler.hpp"
#include "game/ui/events/InputListener.hpp"
#include "game/ui/screens/GUIPanelsBase.hpp"

#include <limits>

using engine::TouchPhase;
using engine::Vector2;
using engine::Vector3;

namespace Quennet::Input {

COMPONENT(InputHandlerBase, engine::Behaviour);
COMPONENT(InputHandler, InputHandlerBase);

namespace {

constexpr float nan = std::numeric_limits<float>::quiet_NaN();
// A NaN compares unequal even to itself, so this has to be found with isnan, not by comparison.
constexpr Vector3 V3nan{nan, nan, nan};  // stands for "no position in the world"

engine::Ref<engine::SceneObject> objectOf(const engine::Ref<engine::Transform>& transform) {
  return transform ? &transform->object() : nullptr;
}

void rememberEvent(TouchInfo& touch) {
  touch.lastPos = touch.currentPos;
  touch.lastWorldPos = touch.currentWorldPos;
  touch.timeLast = touch.timeCurrent;
}

}  // namespace

void InputHandlerBase::onStart() {
  constexpr float centimetersPerInch = 2.54f;
  constexpr float fewestDots = 10;  // a smaller value means that the density is unknown
  readScreenSize();
  const float dots = engine::Screen::dotsPerInch() / centimetersPerInch;
  // 254 dots per inch give 100 per centimetre. If the density is unknown, the field keeps the
  // value it had.
  if (dots > fewestDots) ScreenDotsPerCentimeter = dots;
}

// --- the fingers

void InputHandlerBase::onFrame() {
  if (!customScreenResolution) readScreenSize();
  // The engine reports no finger at all, so touches that are still in the list have missed their
  // end.
  if (engine::touches().empty()) releaseLostTouches();
  for (const engine::TouchEvent& touch : engine::touches())
    HandleTouch(touch.phase, touch.position, touch.finger, GetTime());
  checkMouseWheel();
}

void InputHandlerBase::checkMouseWheel() const {
  const auto& [notches, position] = engine::mouseWheel();
  const engine::Rect screen(0, 0, static_cast<float>(screenWidth), static_cast<float>(screenHeight));
  if (notches == 0 || !screen.contains(position) || inputPositionInsideDebugWindow(position)) return;
  if (!MainBase::ActiveCamera) return Log::WriteError("Main.ActiveCamera null");
  InputActions::instance->handleMouseScroll(-notches);
}

void InputHandlerBase::releaseLostTouches() {
  dragList.numTouches = 0;
  for (TouchInfo& touch : dragList.dragList) {
    if (!touch.isUsed()) continue;
    touch.CallClickHandlerOverrideDelegate(TouchPhase::Ended);
    touch.Reset();
  }
}

void InputHandlerBase::HandleTouch(TouchPhase phase, Vector2 position, std::int32_t fingerId, double time) {
  if (phase == TouchPhase::Began) {
    // The later events of a refused finger find no touch with its id and are dropped as well, so
    // the lock swallows the whole press. Touches that began before the lock go on.
    if (inputUsedForFrame > 0) return;
    TouchInfo* const touch = dragList.SetNewTouch({}, fingerId, position, V3nan, time);
    if (!touch) return;
    touch->SetFlag(TouchInfo::Flag_HandledThisFrame);
    touch->currentPhase = phase;
    HandleBegan(*touch);
    return;
  }
  TouchInfo* const touch = dragList.FindWithId(fingerId);
  if (!touch) return;
  touch->SetFlag(TouchInfo::Flag_HandledThisFrame);
  touch->currentPhase = phase;
  touch->currentPos = position;
  touch->timeCurrent = time;
  if (phase == TouchPhase::Ended || phase == TouchPhase::Canceled) {
    HandleRelease(*touch);
    dragList.RemoveTouch(fingerId);
  } else {
    // The position decides: a reported movement that ends where the last event was counts as
    // stationary.
    touch->currentPhase = position == touch->lastPos ? TouchPhase::Stationary : phase;
    HandleMoved(*touch);
  }
}

void InputHandlerBase::HandleBegan(TouchInfo& touch) {
  const bool overElement = CheckForGraphicsClick(touch);
  touch.SetFlag(TouchInfo::Flag_PressingGraphicsComponentBegan, overElement);
  if (overElement) touch.CallClickHandlerOverrideDelegate(touch.currentPhase);
  // An element may let the touch through although it is pressed. Null is then passed as the
  // target, so that targetBegan keeps the element and is not overwritten by the ray.
  if (!overElement || CheckInputFlag(objectOf(touch.targetBegan), InputFlags::AllowClickThroughGraphics))
    handOn(touch, overElement ? nullptr : &touch.targetBegan);
  rememberEvent(touch);
}

void InputHandlerBase::HandleMoved(TouchInfo& touch) {
  const bool overElement = CheckForGraphicsClick(touch);
  // A press that began on an element keeps its handler informed even after the finger has slid
  // off.
  if (overElement || touch.CheckFlag(TouchInfo::Flag_PressingGraphicsComponentBegan))
    touch.CallClickHandlerOverrideDelegate(touch.currentPhase);
  if (!overElement || CheckInputFlag(objectOf(touch.targetBegan), InputFlags::InputMovedAlwaysRaycasts))
    handOn(touch, overElement ? nullptr : &touch.targetMoved);
  rememberEvent(touch);
}

void InputHandlerBase::HandleRelease(TouchInfo& touch) {
  const bool overElement = CheckForGraphicsClick(touch);
  touch.SetFlag(TouchInfo::Flag_PressingGraphicsComponentEnd, overElement);
  if (!overElement) touch.targetEnded = fireRay(touch);
  touch.currentWorldPos = currentClickPosWorld;
  if (overElement) touch.CallClickHandlerOverrideDelegate(touch.currentPhase);
  // Ended is passed for a cancelled touch too, while currentPhase keeps the difference for those
  // that need it.
  if ((!overElement || CheckInputFlag(objectOf(touch.targetBegan), InputFlags::InputEndedIsCalledAlways)) &&
      !touch.CallClickHandlerOverrideDelegate(TouchPhase::Ended))
    InputActions::instance->HandleTouch(touch);
  touch.clickHandlerDel = nullptr;
  rememberEvent(touch);
}

// A stored handler takes the place of InputActions and also saves the ray, so `target` is written
// only without one.
void InputHandlerBase::handOn(TouchInfo& touch, engine::Ref<engine::Transform>* target) {
  if (touch.CallClickHandlerOverrideDelegate(touch.currentPhase)) return;
  if (target) *target = fireRay(touch);
  InputActions::instance->HandleTouch(touch);
}

// Reaches only the touches that are already down; a later press is handled as usual.
void InputHandlerBase::IgnoreAllCurrentTouches() {
  for (TouchInfo& touch : dragList.dragList)
    if (touch.isUsed()) touch.clickHandlerDel = ignoreTouch;
}

void InputHandlerBase::clearGesture() {
  for (TouchInfo& touch : instance->dragList.dragList) touch.ClearFlag(TouchInfo::Flag_UsedOnGesture);
}

double InputHandlerBase::GetTime() { return engine::Time::unscaledTime(); }

// Runs a press, a release and a ray once without a finger. fireRayImpl is called directly because
// fireRay casts only where InputActions asks for it. While new presses are locked out, the first
// two calls do nothing.
void InputHandlerBase::Warmup() {
  HandleTouch(TouchPhase::Began, {}, ObjectDragList::fingerIdMouse, 0);
  HandleTouch(TouchPhase::Ended, {}, ObjectDragList::fingerIdMouse, 0);
  fireRayImpl({});
}

// --- the world

engine::Ref<engine::Transform> InputHandlerBase::fireRay(TouchInfo& touch) {
  if (!InputActions::instance->DoPhysicsRaycastsForInput(touch)) {
    // Clears the position of an earlier ray, which HandleRelease would otherwise copy into this
    // touch.
    currentClickPosWorld = V3nan;
    return {};
  }
  const engine::Ref<engine::Transform> target = fireRayImpl(touch.currentPos);
  touch.currentWorldPos = currentClickPosWorld;
  return target;
}

engine::Ref<engine::Transform> InputHandlerBase::fireRayImpl(Vector2 position) {
  constexpr float rayDist = 1000;
  if (!MainBase::ActiveCamera) return {};
  const engine::Ray ray = MainBase::ActiveCamera->screenPointToRay(position);
  const engine::RayHit hit = engine::Physics::rayCast(ray.origin, ray.direction, rayDist, layerMask);
  currentClickPosWorld = hit ? hit.point : V3nan;
  return hit ? &hit.collider->transform() : nullptr;
}

// --- the input lock

void InputHandlerBase::onLateFrame() {
  if (inputUsedForFrame <= 0) return;
  const GUIPanelsBase* const screens = GUIPanelsBase::_instance.get();
  const MainBase& main = *MainBase::instance;
  if (screens &&
      (screens->loadingPanelsCount() != 0 || main.menuIsLoading || main.gameState() == GAMESTATE::LoadingScreen)) {
    inputUsedForFrameStuck += MainBase::unscaledDeltaTimeMillis;
    reportStuckLock();
  } else {
    // A lock of 2 takes two late frames to run out, and frames spent loading do not count.
    --inputUsedForFrame;
    inputUsedForFrameStuck = 0;
  }
  // An error message lifts the lock at once, even while loading, so that it can be pressed.
  if (main.errorMessageActive) inputUsedForFrame = inputUsedForFrameStuck = 0;
}

void InputHandlerBase::reportStuckLock() {
  constexpr std::int32_t longestLoad = 5'000;
  constexpr std::int32_t pauseBetweenReports = 600'000;
  if (inputUsedForFrameStuck < longestLoad) return;
  // The negative start delays the next report: the first comes after 5,000 ms of waiting, the next
  // one 605,000 ms later.
  inputUsedForFrameStuck = -pauseBetweenReports;
  const GUIPanelsBase& screens = *GUIPanelsBase::_instance;
  Log::WriteError("inputUsedForFrame stuck. loadingPanelsCount " + std::to_string(screens.loadingPanelsCount()) + " " +
                  screens.ActivePanelsDebug() + " menuIsLoading " +
                  (MainBase::instance->menuIsLoading ? "True" : "False") + " gameState " +
                  engine::nameOf(MainBase::instance->gameState()));
}

// --- the screen

void InputHandlerBase::readScreenSize() {
  screenWidth = screenWidthFull = engine::Screen::width();
  screenHeight = screenHeightFull = engine::Screen::height();
}

void InputHandlerBase::SetScreenResolution(std::int32_t width, std::int32_t height) {
  // Stops onFrame from reading the size again, which keeps screenWidthFull and screenHeightFull at
  // their values from before the change.
  customScreenResolution = true;
  engine::Screen::setResolution(width, height, true);
  screenWidth = width;
  screenHeight = height;
  ++inputUsedForFrame;
  screenWidthMultiplier = static_cast<float>(width) / static_cast<float>(screenWidthFull);
  screenHeightMultiplier = static_cast<float>(height) / static_cast<float>(screenHeightFull);
}

Vector2 InputHandlerBase::getCanvasPosition(Vector2 screenPosition) const {
  const auto fromMiddle = [](float position, std::int32_t size) {
    // On a width of 1000, a position of 750 gives 0.25, and one of 1200 is held at 0.5.
    return engine::clamp(position / static_cast<float>(size) - 0.5f, -0.5f, 0.5f);
  };
  return {fromMiddle(screenPosition.x, screenWidth), fromMiddle(screenPosition.y, screenHeight)};
}

Vector2 InputHandlerBase::PixelsToCentimeters(Vector2 pixels) const {
  // The multipliers undo a changed resolution first: at a multiplier of 0.5 and 100 dots per
  // centimetre, 50 pixels become 100 dots, thus 1 cm.
  return Vector2(pixels.x / screenWidthMultiplier, pixels.y / screenHeightMultiplier) / ScreenDotsPerCentimeter;
}

// --- clicks that no finger makes

TouchInfo* InputHandlerBase::newClick(Vector2 position) {
  TouchInfo* const touch = dragList.SetNewTouch({}, ObjectDragList::fingerIdMouse, position, {}, GetTime());
  if (touch)
    touch->currentPhase = TouchPhase::Began;
  else
    Log::WriteError("No room for touch");
  return touch;
}

TouchInfo* InputHandlerBase::TryClickScreenPosition(Vector2 position) {
  TouchInfo* const touch = newClick(position);
  if (!touch) return nullptr;
  // HandleBegan is called directly, so the click goes through even while inputUsedForFrame refuses
  // new presses.
  HandleBegan(*touch);
  touch->currentPhase = TouchPhase::Ended;
  HandleRelease(*touch);
  // The touch stays in the list for the caller to read; releaseLostTouches frees it in a frame
  // without fingers.
  ++inputUsedForFrame;
  return touch;
}

InputHandlerBase::ClickResult InputHandlerBase::TryClickInputListener(
    Vector2 position, ID id, std::string_view argument) {
  TouchInfo* const touch = newClick(position);
  if (!touch) return ClickResult::NoFreeSlot;
  // clickListener returns early in several cases; the touch is removed here for all of them.
  const ClickResult result = clickListener(*touch, id, argument);
  dragList.RemoveTouch(ObjectDragList::fingerIdMouse);
  ++inputUsedForFrame;
  return result;
}

InputHandlerBase::ClickResult InputHandlerBase::clickListener(TouchInfo& touch, ID id, std::string_view argument) {
  const auto listenerOf = [](const engine::Ref<engine::Transform>& target) {
    return target ? target->getComponent<InputListener>() : engine::Ref<InputListener>();
  };
  // Uses only the screen part of the input, so this function passes the click neither to a stored
  // handler nor to InputActions.
  if (!CheckForGraphicsClick(touch)) return ClickResult::NothingPressed;
  if (!touch.targetBegan) return ClickResult::NotTaken;
  const engine::Ref<InputListener> listener = listenerOf(touch.targetBegan);
  // Compared before the release, so a listener with another id or argument does not get the click.
  if (!listener || listener->arg2 != id || listener->arg1 != argument) return ClickResult::OtherListener;

  touch.currentPhase = TouchPhase::Ended;
  if (!CheckForGraphicsClick(touch)) return ClickResult::NothingReleased;
  if (touch.targetEnded != touch.targetBegan) return ClickResult::OtherObjectReleased;
  if (listenerOf(touch.targetEnded) != listener) return ClickResult::OtherListenerReleased;
  return ClickResult::Clicked;
}

}  // namespace Quennet::Input
