/*
 * Registers the settings component that the test game adds to its settings object.
 */
#include "tests/persistence/TestGame.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(TestSettings, SettingsBase);
