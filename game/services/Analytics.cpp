/*
 * Registers `Analytics` as a component that scene objects can carry.
 */
#include "game/services/Analytics.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(Analytics, engine::Behaviour);
