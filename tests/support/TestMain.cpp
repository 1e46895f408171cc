/*
 * Registers `TestMain` as a component with the base `MainBase`.
 */
#include "tests/support/TestMain.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(TestMain, MainBase);
