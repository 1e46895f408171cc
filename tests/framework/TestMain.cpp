/*
 * Registers TestMain with the engine as a component based on MainBase.
 */
#include "tests/framework/TestMain.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(TestMain, MainBase);
