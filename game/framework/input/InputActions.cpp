/*
 * Decides what a touch does when the screens leave it to the game. HandleTouch splits by game
 * state: in a race, DetermineInGameAction turns movement and time into taps, swipes and holds of
 * the runner; elsewhere a handler for the state pairs fingers, zooms, turns a sphere or shifts the
 * camera. The press stores its handler in clickHandlerDel, through which the later phases of the
 * touch arrive, so they depend on the press having come first. Pairs are marked by a flag on the
 * touches themselves, and swipes build up in AccumulatedMovement between events.
 */
#include "game/framework/input/InputActions.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/physics/Layers.hpp"
#include "engine/time/Time.hpp"
#include "game/devtools/preview/ModelPreviewSceneController.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/framework/input/InputHandler.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/level/LevelController.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/util/gameplay/Gval.hpp"

#include <algorithm>
#include <cmath>
#include <optional>

using engine::TouchPhase;
using engine::Vector2;
using engine::Vector3;

namespace Quennet::Input {

COMPONENT(InputActionsBase, engine::Behaviour);
COMPONENT(InputActions, InputActionsBase);

namespace {

const GeneralConfigsAsset::SwipeSettings& swipeSettings() {
  return ResLoadBase::_instance->GeneralConfigs->swipeSettings;
}
GAMESTATE gameState() { return MainBase::instance->gameState(); }

bool isOver(TouchPhase phase) { return phase == TouchPhase::Ended || phase == TouchPhase::Canceled; }

// --- two fingers

template <class Condition> TouchInfo* findOther(const TouchInfo& touch, Condition condition) {
  for (TouchInfo& other : InputHandler::instance->dragList.dragList)
    if (&other != &touch && other.isUsed() && condition(other)) return &other;
  return nullptr;
}

// Combines two fingers to a pair when the second one touches the screen.
void pairFingers(TouchInfo& touch) {
  if (touch.CheckFlag(TouchInfo::Flag_UsedOnGesture)) return;
  TouchInfo* const other = findOther(touch, [](const TouchInfo& candidate) { return !isOver(candidate.currentPhase); });
  if (!other) return;
  // Without targetBegan, a finger of the pair cannot turn the sphere after the other one has been
  // lifted and clearGesture has ended the pair.
  for (TouchInfo* const finger : {&touch, other}) {
    finger->SetFlag(TouchInfo::Flag_UsedOnGesture);
    finger->targetBegan = nullptr;
  }
}

// The other finger's lastPos already equals its currentPos, because each event ends by storing it.
// So an event adds only the movement of its own finger, and nothing counts twice.
void zoomWithPair(const TouchInfo& touch) {
  const TouchInfo* const other =
      findOther(touch, [](const TouchInfo& candidate) { return candidate.CheckFlag(TouchInfo::Flag_UsedOnGesture); });
  if (other) InputActions::instance->doPinchZoom(touch, *other);
}

// --- turning and shifting what is shown

// Rotates the sphere with the finger on its surface. Returns false if the finger is not on a sphere.
bool turnSphere(TouchInfo& touch, const engine::Ray& ray, const engine::Ray& lastRay) {
  constexpr float distance = 1000;
  constexpr float shortest = 1e-15f;
  // The press must have begun on the sphere; a finger that slides onto it later does not turn it.
  if (!touch.targetBegan || touch.targetBegan->name() != "RotationSphere") return false;
  const std::int32_t layer = engine::Layers::mask(touch.targetBegan->object().layer());
  const engine::RayHit hit = engine::Physics::rayCast(ray.origin, ray.direction, distance, layer);
  const engine::RayHit lastHit = engine::Physics::rayCast(lastRay.origin, lastRay.direction, distance, layer);
  // If the finger was beside the sphere in either event, there is no angle to turn by, and in the
  // model preview the camera shifts instead.
  if (!hit || !lastHit) return false;

  touch.currentWorldPos = hit.point;
  engine::Transform& sphere = *touch.targetBegan;
  const Vector3 inward = sphere.position() - hit.point;
  const Vector3 lastInward = sphere.position() - lastHit.point;
  const float lengths = inward.length() * lastInward.length();
  // Rounding can push the quotient just past 1, where acos gives NaN, hence the clamp. A vanishing
  // length counts as no turn, which avoids a division by zero.
  const float cosine = lengths < shortest ? 1 : engine::clamp(inward.dot(lastInward) / lengths, -1, 1);
  // The axis is perpendicular to the path of the finger and to the radius, so the touched point
  // follows the finger. Two hits a quarter turn apart have a cosine of 0 and turn the sphere by 90
  // degrees.
  const Vector3 axis = (hit.point - lastHit.point).normalized().cross(inward.normalized());
  const float degrees = std::acos(cosine) * engine::radiansToDegrees;
  sphere.setRotation(engine::Quaternion::aroundAxis(axis, degrees) * sphere.rotation());
  return true;
}

std::optional<Vector3> groundPoint(const engine::Ray& ray) {
  const std::optional<float> distance =
      engine::Physics::rayPlane(ray.origin, ray.direction, Vector3::zero, Vector3::up);
  return distance ? std::optional(ray.origin + ray.direction * *distance) : std::nullopt;
}

// Measures the movement on the ground instead of in pixels. Both rays must reach the ground;
// otherwise the camera stays where it is.
void shiftCamera(const engine::Ray& ray, const engine::Ray& lastRay) {
  const std::optional<Vector3> point = groundPoint(ray);
  const std::optional<Vector3> lastPoint = groundPoint(lastRay);
  if (point && lastPoint && ModelPreviewSceneController::Instance)
    ModelPreviewSceneController::Instance->MoveCamera(*point - *lastPoint);
}

void turnOrShift(TouchInfo& touch, bool shifts) {
  if (!MainBase::ActiveCamera) return;
  const engine::Ray ray = MainBase::ActiveCamera->screenPointToRay(touch.currentPos);
  // Both rays use the present camera, so only the movement of the finger counts, not that of the
  // camera.
  const engine::Ray lastRay = MainBase::ActiveCamera->screenPointToRay(touch.lastPos);
  if (!turnSphere(touch, ray, lastRay) && shifts) shiftCamera(ray, lastRay);
}

// --- touches outside a race

void handleClick_MainMenu(TouchInfo& touch, TouchPhase phase) {
  if (phase == TouchPhase::Began) pairFingers(touch);
  if (isOver(phase)) return InputHandler::clearGesture();
  if (touch.CheckFlag(TouchInfo::Flag_UsedOnGesture)) zoomWithPair(touch);
}

void handleClick_ModelPreview(TouchInfo& touch, TouchPhase phase) {
  if (phase == TouchPhase::Began) return pairFingers(touch);
  // One lifted finger ends the pair for all touches; the one that stays then shifts the camera by
  // itself.
  if (isOver(phase)) return InputHandler::clearGesture();
  if (touch.CheckFlag(TouchInfo::Flag_UsedOnGesture)) return zoomWithPair(touch);
  if (phase == TouchPhase::Moved) turnOrShift(touch, true);
}

void handleClick_MissionArea(TouchInfo& touch, TouchPhase phase) {
  if (phase == TouchPhase::Began) return pairFingers(touch);
  if (isOver(phase)) return InputHandler::clearGesture();
  if (phase == TouchPhase::Moved && !touch.CheckFlag(TouchInfo::Flag_UsedOnGesture)) turnOrShift(touch, false);
}

DClickHandler menuHandler() {
  switch (gameState()) {
    case GAMESTATE::MainMenu: return handleClick_MainMenu;
    case GAMESTATE::ModelPreview: return handleClick_ModelPreview;
    case GAMESTATE::MissionArea: return handleClick_MissionArea;
    default: return nullptr;
  }
}

void handleClick_InGame(TouchInfo& touch, TouchPhase phase) {
  InputActions::instance->DetermineInGameAction(touch, phase);
}

SWIPETYPE swipe(const TouchInfo& touch, MainCharacterController& runner) {
  return runner.HandleSwipeInput(touch.AccumulatedMovement.x, touch.AccumulatedMovement.y);
}

}  // namespace

bool InputActionsBase::DoPhysicsRaycastsForInput(const TouchInfo&) const {
  return gameState() == GAMESTATE::ModelPreview;
}

void InputActionsBase::doPinchZoom(const TouchInfo& a, const TouchInfo& b) {
  const InputHandlerBase& handler = *InputHandler::instance;
  // This is the change of the distance between the fingers: 400 pixels before and 500 now give
  // 100. On a screen of 1600 by 1200 the diagonal is 2000, so the zoom is 0.05 times the
  // sensitivity.
  const float change = (b.currentPos - a.currentPos).length() - (b.lastPos - a.lastPos).length();
  const float diagonal = std::hypot(static_cast<float>(handler.screenWidth), static_cast<float>(handler.screenHeight));
  zoomCamera(handler.mousePinchSensitivity * change / diagonal);
}

void InputActionsBase::handleMouseScroll(float delta) {
  constexpr float shareOfAPinch = 0.025f;
  // One notch zooms as much as a pinch that changes the finger distance by 2.5 percent of the
  // screen diagonal.
  zoomCamera(delta * shareOfAPinch * InputHandler::instance->mousePinchSensitivity);
}

void InputActions::zoomCamera(float zoom) {
  if (gameState() == GAMESTATE::ModelPreview && ModelPreviewSceneController::Instance)
    ModelPreviewSceneController::Instance->Zoom(zoom);
}

void InputActions::HandleTouch(TouchInfo& touch) {
  if (gameState() == GAMESTATE::Game)
    DetermineInGameAction(touch, touch.currentPhase);
  else
    DetermineInMenuAction(touch, touch.currentPhase);
}

void InputActions::DetermineInMenuAction(TouchInfo& touch, TouchPhase phase) {
  const DClickHandler handler = menuHandler();
  if (!handler) return;
  // Only the press chooses the handler. If the game state changes while the finger is down, the
  // touch keeps the handler it began with.
  if (phase == TouchPhase::Began) touch.clickHandlerDel = handler;
  touch.CallClickHandlerOverrideDelegate(phase);
}

// --- in a race

void InputActions::DetermineInGameAction(TouchInfo& touch, TouchPhase phase) {
  if (phase == TouchPhase::Began) touch.clickHandlerDel = handleClick_InGame;
  // If the race ends or a menu starts to load while the finger is down, the rest of this touch is
  // ignored, so it does not go on to act in the menu.
  if (gameState() != GAMESTATE::Game || MainBase::instance->menuIsLoading) {
    touch.clickHandlerDel = ignoreTouch;
    return;
  }
  const LevelController* const level = LevelController::instance.get();
  if (!level || !level->MainCharacterController_) return reportMissingRunner(phase);
  if (!level->InitializeDone()) return;

  MainCharacterController& runner = *level->MainCharacterController_;
  const bool canSwipe = touch.TimeCooldown <= touch.timeCurrent;
  if (!canSwipe && !ProcessHoldAfterSwipe) return;
  switch (phase) {
    case TouchPhase::Began: return runner.HandleTapStart();
    case TouchPhase::Moved:
    case TouchPhase::Stationary: return swipeOrHold(touch, runner, canSwipe);
    case TouchPhase::Canceled: return;
    case TouchPhase::Ended:
      // HandleRelease passes Ended for a cancelled touch too, so currentPhase is asked as well: a
      // cancelled touch does not swipe, but it can still end a hold.
      if (canSwipe && touch.currentPhase != TouchPhase::Canceled && IsSwipe(touch)) {
        swipe(touch, runner);
      } else if (ProcessHolds && touch.CheckFlag(TouchInfo::Flag_InputHolding)) {
        touch.ClearFlag(TouchInfo::Flag_InputHolding);
        runner.HandleTapEnd();
      }
  }
}

void InputActions::reportMissingRunner(TouchPhase phase) {
  constexpr double pauseBetweenReports = 10;
  if (engine::Time::now() - timePrintError <= pauseBetweenReports) return;
  timePrintError = engine::Time::now();
  Log::WriteError("Main character null. Cannot handle touch " + engine::nameOf(phase));
}

void InputActions::swipeOrHold(TouchInfo& touch, MainCharacterController& runner, bool canSwipe) {
  bool mayHold = ProcessHolds && HoldConfirmDelayPassed(touch);
  if (ProcessHolds && !ProcessHoldAfterSwipe) {
    // First wait until it is clear whether this is a hold. Afterwards only a swipe may interrupt the hold.
    if (!mayHold) return;
    const bool decided = touch.CheckFlag(TouchInfo::Flag_FirstSwipeCheckDone);
    if (decided && !swipeSettings().SwipeCanInterruptHold) return;
    touch.SetFlag(TouchInfo::Flag_FirstSwipeCheckDone);
    // The first check after the delay may become a hold; later ones may only swipe. In this mode
    // HandleHold is thus called at most once per touch.
    mayHold = !decided;
  }
  // The cooldown is asked first because IsSwipe changes the sum of the movement; during the
  // cooldown nothing is added.
  if (canSwipe && IsSwipe(touch)) {
    SetCooldown(touch, swipe(touch, runner));
    // The wait for a hold starts again at the swipe: with a delay of 0.2, a swipe at 3.0 allows a
    // hold from 3.2 on.
    if (ProcessHoldAfterSwipe) touch.timeBegan = touch.timeCurrent;
  } else if (mayHold && runner.HandleHold()) {
    touch.SetFlag(TouchInfo::Flag_InputHolding);
  }
}

bool InputActions::IsSwipe(TouchInfo& touch) const {
  constexpr float turnBackSpeed = 120;  // centimetres per second
  const GeneralConfigsAsset::SwipeSettings& settings = swipeSettings();
  const InputHandlerBase& handler = *InputHandler::instance;
  if (handler.ScreenDotsPerCentimeter < 10) return touch.MovedPixelsTotal() > settings.SwipeThreshold;

  const auto seconds = static_cast<float>(touch.timeCurrent - touch.timeLast);
  const Vector2 moved = handler.PixelsToCentimeters(touch.MovedPixelsLast());
  const auto add = [&](float& sum, float movement) {
    // A fast movement against the sum starts it anew. For 0.02 seconds the limit is 2.4 cm: a sum
    // of 0.5 and a movement of -3 give -3, while a movement of -1 gives -0.5.
    const bool turnsBack =
        (sum > 0 && movement < -turnBackSpeed * seconds) || (sum < 0 && movement > turnBackSpeed * seconds);
    // With an interval near zero the limit is near zero too, and the smallest jitter would count
    // as turning back.
    if (turnsBack && seconds > 0.001f) sum = 0;
    sum += movement;
  };
  Vector2& sum = touch.AccumulatedMovement;
  add(sum.x, moved.x);
  add(sum.y, moved.y);
  // Each axis is tested by itself: a diagonal movement of 0.7 on both axes does not reach a
  // threshold of 0.8.
  if (std::max(std::abs(sum.x), std::abs(sum.y)) >= settings.SwipeThresholdCentimeter) return true;

  // Slower movements never add up to a swipe.
  const float upDownSpeed = sum.y > 0 ? settings.SwipeUpCmPerSecondThreshold : settings.SwipeDownCmPerSecondThreshold;
  // At a threshold of 5 cm per second, 0.02 seconds take 0.1 cm off the sum, so a finger at 4 cm
  // per second, which adds 0.08, always falls back to zero.
  sum.x = engine::moveTowards(sum.x, 0, seconds * settings.SwipeLeftRightCmPerSecondThreshold);
  sum.y = engine::moveTowards(sum.y, 0, seconds * upDownSpeed);
  return false;
}

void InputActions::SetCooldown(TouchInfo& touch, SWIPETYPE type) const {
  const GeneralConfigsAsset::SwipeSettings& settings = swipeSettings();
  const auto cooldown = [&]() -> float {
    switch (type) {
      case SWIPETYPE::Left:
      case SWIPETYPE::Right: return settings.CooldownAfterSwipeLeftRight;
      case SWIPETYPE::Up: return settings.CooldownAfterSwipeUp;
      case SWIPETYPE::Down: return settings.CooldownAfterSwipeDown;
      default: return 0;
    }
  };
  // The movement that made the swipe is used up; the next swipe has to build its own from zero.
  touch.AccumulatedMovement = {};
  touch.TimeCooldown = touch.timeCurrent + static_cast<double>(cooldown());
}

bool InputActions::HoldConfirmDelayPassed(const TouchInfo& touch) const {
  return touch.TimeSinceBegan() >= static_cast<double>(swipeSettings().HoldConfirmDelay);
}

// --- positions in the world

Vector3 InputActions::getInputWorldPosition_perspective(const TouchInfo& touch) {
  constexpr float distance = 150;
  const engine::Ray ray = MainBase::ActiveCamera->screenPointToRay(touch.currentPos);
  const std::int32_t layer = engine::Layers::mask(Gval::layer_InputLayer);
  const engine::RayHit hit = engine::Physics::rayCast(ray.origin, ray.direction, distance, layer);
  if (hit) return {hit.point.x, 0, hit.point.z};
  Log::WriteError("raycast failed. Returning bogus position");
  return {};
}

std::vector<engine::RayHit> InputActions::SortObjectsByDistance(
    const engine::SceneObject& center, std::span<const engine::RayHit> hits) {
  std::vector<engine::RayHit> others;
  std::copy_if(hits.begin(), hits.end(), std::back_inserter(others), [&](const engine::RayHit& hit) {
    return &hit.collider->object() != &center;
  });
  const Vector3 middle = center.transform().position();
  // The distance is that of the hit point, not of the object's middle, and squares give the same
  // order without a root. Hits at equal distance come in no fixed order, and an object that was
  // hit twice is listed twice.
  std::sort(others.begin(), others.end(), [&](const engine::RayHit& a, const engine::RayHit& b) {
    return (a.point - middle).lengthSquared() < (b.point - middle).lengthSquared();
  });
  return others;
}

}  // namespace Quennet::Input
