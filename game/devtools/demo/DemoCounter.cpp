/*
 * Raises the count with each click before showing it, so the first click reads "Pressed 1x".
 */
#include "game/devtools/demo/DemoCounter.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(DemoCounter, engine::Behaviour);

void DemoCounter::onPointerClick(engine::PointerEvent&) { label->setText("Pressed " + std::to_string(++count) + "x"); }
