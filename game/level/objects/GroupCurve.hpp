#pragma once

#include "engine/base/Enum.hpp"

// Group: a parent without a template; GroupWithParent: one with a template. The children stand behind it.
ENUM(LaneObjectGroupType, std::uint8_t, SingleObject, Group, GroupWithParent)

// The line along which the children of a group stand.
// clang-format off
ENUM(GroupCurve, std::uint8_t,
     None, LeftOneLane, LeftTwoLanes, RightOneLane, RightTwoLanes, FullJump, JumpFirstHalf, JumpLastHalf,
     JumpDownFromH2)
// clang-format on
