#include "tests/persistence/TestGame.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(TestMain, MainBase);
COMPONENT(TestSettings, SettingsBase);
