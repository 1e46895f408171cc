#pragma once

#include "engine/base/Enum.hpp"

// The movement during which a gadget works or charges.
ENUM(TriggerAction, std::int32_t, NONE, RUN, CLIMB, WALLRUN, CLIMB_WALLRUN)
