#include "game/runner/movement/MovementController.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Registration.hpp"

COMPONENT(MovementController, MovingObject);

void MovementController::Init(float) { MyAnimator = GetAnimator(); }
