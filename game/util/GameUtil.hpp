#pragma once

#include "engine/time/RoutineHandle.hpp"

// Small helpers of the race. Main thread.
namespace GameUtil {

// Runs while slow motion has the time scale to itself.
inline engine::RoutineHandle SlowMotionHandle;

}  // namespace GameUtil
