#pragma once

#include "engine/base/Enum.hpp"

// `Group`: a parent without a template; `GroupWithParent`: a parent with a template. The children stand behind the
// parent.
ENUM(LaneObjectGroupType, std::uint8_t, SingleObject, Group, GroupWithParent)

// The curve along which the children of a group are placed.
// clang-format off
ENUM(GroupCurve, std::uint8_t,
     None, LeftOneLane, LeftTwoLanes, RightOneLane, RightTwoLanes, FullJump, JumpFirstHalf, JumpLastHalf,
     JumpDownFromH2)
// clang-format on
