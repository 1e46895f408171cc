#pragma once

#include "engine/physics/Physics.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/framework/input/SwipeType.hpp"
#include "game/framework/input/TouchInfo.hpp"

#include <span>
#include <vector>

class MainCharacterController;

namespace Quennet::Input {

// What the fingers mean that press no element of a screen.
class InputActionsBase : public engine::Behaviour {
public:
  // Whether the world is asked what lies under the finger; only where models are looked at.
  virtual bool DoPhysicsRaycastsForInput(const TouchInfo& touch) const;
  // Whether the screens are asked …
  virtual bool DoGraphicsRaycastsForInput(const TouchInfo&) const { return true; }
  // … and whether the element that was found is told.
  virtual bool DoGraphicsRaycastsCheckBeforeInputPhaseCheck(const TouchInfo&, engine::Ref<engine::SceneObject>) const {
    return true;
  }

  virtual void HandleTouch(TouchInfo& touch) = 0;
  virtual void DetermineInMenuAction(TouchInfo& touch, engine::TouchPhase phase) = 0;
  virtual void DetermineInGameAction(TouchInfo& touch, engine::TouchPhase phase) = 0;
  virtual void doPinchZoom(const TouchInfo& a, const TouchInfo& b);
  // In notches of the wheel, away from the user.
  virtual void handleMouseScroll(float delta);
  virtual void zoomCamera(float /*zoom*/) {}
};

// In a race taps, swipes and holds steer the runner; elsewhere two fingers zoom, and one turns or shifts what is shown.
class InputActions : public InputActionsBase {
public:
  static inline engine::Ref<InputActions> instance;

  bool ProcessHolds = false;
  // A finger may hold after it has swiped.
  bool ProcessHoldAfterSwipe = false;

  bool IsSwipe(TouchInfo& touch) const;  // adds the movement of this event: ask once for each
  void SetCooldown(TouchInfo& touch, SWIPETYPE type) const;
  bool HoldConfirmDelayPassed(const TouchInfo& touch) const;

  // On the ground, by what the layer for it shows under the finger; zero when there is nothing.
  static engine::Vector3 getInputWorldPosition_perspective(const TouchInfo& touch);
  // Nearest to the object first, without the object itself.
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
