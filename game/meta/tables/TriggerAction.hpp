#pragma once

#include "engine/base/Enum.hpp"

// The movement that triggers or charges a gadget.
ENUM(TriggerAction, std::int32_t, NONE, RUN, CLIMB, WALLRUN, CLIMB_WALLRUN)
