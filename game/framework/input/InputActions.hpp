#pragma once

#include "engine/physics/Physics.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/framework/input/SwipeType.hpp"
#include "game/framework/input/TouchInfo.hpp"

#include <span>
#include <vector>

class MainCharacterController;

namespace Quennet::Input {

// Handles the touches that no element of a screen takes.
class InputActionsBase : public engine::Behaviour {
public:
  // Whether to search the world for an object under the finger. True only in the model preview.
  virtual bool DoPhysicsRaycastsForInput(const TouchInfo& touch) const;
  // Whether to search the screens for an element under the finger.
  virtual bool DoGraphicsRaycastsForInput(const TouchInfo&) const { return true; }
  // Whether to send the touch to the element that was found.
  virtual bool DoGraphicsRaycastsCheckBeforeInputPhaseCheck(const TouchInfo&, engine::Ref<engine::SceneObject>) const {
    return true;
  }

  virtual void HandleTouch(TouchInfo& touch) = 0;
  virtual void DetermineInMenuAction(TouchInfo& touch, engine::TouchPhase phase) = 0;
  virtual void DetermineInGameAction(TouchInfo& touch, engine::TouchPhase phase) = 0;
  virtual void doPinchZoom(const TouchInfo& a, const TouchInfo& b);
  // `delta` is in notches of the mouse wheel, positive away from the user.
  virtual void handleMouseScroll(float delta);
  virtual void zoomCamera(float /*zoom*/) {}
};

// During a race, taps, swipes and holds control the runner. Elsewhere two fingers zoom, and one finger turns or moves
// what is shown.
class InputActions : public InputActionsBase {
public:
  static inline engine::Ref<InputActions> instance;

  bool ProcessHolds = false;
  // If set, a finger that has swiped may still start a hold.
  bool ProcessHoldAfterSwipe = false;

  bool IsSwipe(TouchInfo& touch) const;  // adds the movement of the present event, so call it once per event
  void SetCooldown(TouchInfo& touch, SWIPETYPE type) const;
  bool HoldConfirmDelayPassed(const TouchInfo& touch) const;

  // Returns the position on the ground where the ray through the finger hits the input layer; zero if it hits nothing.
  static engine::Vector3 getInputWorldPosition_perspective(const TouchInfo& touch);
  // Returns the hits in the order of their distance from `center`, without `center` itself.
  static std::vector<engine::RayHit> SortObjectsByDistance(
      const engine::SceneObject& center, std::span<const engine::RayHit> hits);

  void HandleTouch(TouchInfo& touch) override;
  void DetermineInMenuAction(TouchInfo& touch, engine::TouchPhase phase) override;
  void DetermineInGameAction(TouchInfo& touch, engine::TouchPhase phase) override;
  void zoomCamera(float zoom) override;
  void onCreate() override { instance = this; }

  FIELDS(ProcessHolds, ProcessHoldAfterSwipe)

private:
  void reportMissingRunner(engine::TouchPhase phase);
  void swipeOrHold(TouchInfo& touch, MainCharacterController& runner, bool canSwipe);

  double timePrintError = 0;  // when a missing character was last reported
};

}  // namespace Quennet::Input

using Quennet::Input::InputActions;
