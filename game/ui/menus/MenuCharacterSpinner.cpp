/*
 * Turns the horizontal part of a drag into a rotation of the character model on the menu stage.
 * The model is looked up on demand, and its rotation at that moment is kept as the pose to return
 * to. A new drag or release first stops a return that is still running, so that the two do not
 * write the rotation at the same time.
 */
#include "engine/base/Registration.hpp"
#include "engine/time/Routine.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/core/Log.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/ui/menus/MainMenuCamera.hpp"
#include "game/ui/menus/MenuCharController.hpp"
#include "game/ui/widgets/DraggableButton.hpp"

// Works together with a DraggableButton on the same object. Dragging turns the hero of the menu, who turns back when
// the button is released.
class MenuCharacterSpinner : public engine::Behaviour {
public:
  void Spin(engine::Vector2 drag);
  void Revert();

  void onStart() override;
  void onDestroy() override;

  FIELDS(spinRate, revertDur)

private:
  engine::Ref<engine::Transform> target();
  engine::Routine springBack();

  float spinRate = 1;      // degrees per pixel
  float revertDur = 0.4f;  // seconds

  engine::Ref<engine::Transform> _target;
  engine::Quaternion r0;  // rotation before the drag
  engine::RoutineHandle springing;
};

COMPONENT(MenuCharacterSpinner, engine::Behaviour);

void MenuCharacterSpinner::onStart() {
  const auto button = getComponent<DraggableButton>();
  if (!button) return Log::WriteWarning("null == B");
  button->OnDragged.listen(this, [this](engine::Vector2 drag) { Spin(drag); });
  button->OnDragEnded.listen(this, [this] { Revert(); });
}

void MenuCharacterSpinner::onDestroy() {
  if (_target) _target->setLocalRotation(r0);
}

// Tries again on each call until the camera, the stage and the model exist. r0 is read only
// together with a newly found model, so later drags do not replace the resting pose.
engine::Ref<engine::Transform> MenuCharacterSpinner::target() {
  if (_target || !MainMenuCamera::instance) return _target;
  if (const auto stage = MainMenuCamera::instance->MenuCharacterController; stage && stage->fidgetModel) {
    _target = &stage->fidgetModel->transform();
    r0 = _target->localRotation();
  }
  return _target;
}

void MenuCharacterSpinner::Spin(engine::Vector2 drag) {
  springing.kill();
  if (!target()) return Log::WriteWarning("null == target");
  // With a spinRate of 1, a drag of 30 pixels turns the model by 30 degrees about the y axis.
  _target->rotate({0, drag.x * spinRate, 0});
}

void MenuCharacterSpinner::Revert() {
  springing.kill();
  if (target()) springing = startRoutine(springBack());
}

engine::Routine MenuCharacterSpinner::springBack() {
  const engine::Quaternion from = _target->localRotation();
  for (float passed = 0; _target && passed < revertDur; passed += engine::Time::frameTime()) {
    _target->setLocalRotation(engine::lerp(from, r0, passed / revertDur));
    co_await engine::nextFrame;
  }
  // The loop ends before the fraction reaches 1, so the exact pose is set here. With a revertDur
  // of 0 this is the only step.
  if (_target) _target->setLocalRotation(r0);
}
