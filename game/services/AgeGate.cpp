/*
 * Registers `AgeGate` as a component that scene objects can carry.
 */
#include "game/services/AgeGate.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(AgeGate, engine::Behaviour);

void AgeGate::Show(ViewType) {}
