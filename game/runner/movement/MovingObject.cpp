#include "game/runner/movement/MovingObject.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(MovingObject, engine::Behaviour);

void MovingObject::onCreate() { MyTransform = transform(); }
