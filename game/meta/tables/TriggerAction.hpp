#pragma once

#include "engine/base/Enum.hpp"

// The movement that sets a gadget off, or charges it.
ENUM(TriggerAction, std::int32_t, NONE, RUN, CLIMB, WALLRUN, CLIMB_WALLRUN)
