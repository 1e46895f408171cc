#include "engine/base/Registration.hpp"
#include "tests/framework/TestMain.hpp"

COMPONENT(TestMain, MainBase);
