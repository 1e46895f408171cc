#pragma once

#include "engine/base/Enum.hpp"

// clang-format off
ENUM(BlockType, std::uint8_t,
     Default, Junction_Right, Junction_Left, LowLaneEntrance, HighLaneEntrance, Junction_LeftAndRight, StartingBlock,
     EndingBlock, SiteEntrance, FreeRunCheckpoint, Stunt, Corridor, Plug, TeleportTransition, HighLane_Junction_Right,
     HighLane_Junction_Left, Junction_LowLane_Right, Junction_LowLane_Left)

ENUM(BlockDifficulty, std::uint8_t, None, VeryEasy, Easy, Normal, Hard, VeryHard, COUNT)

ENUM(BlockFlags, std::int32_t,
     None, ContainsMoving = 2, ContainsSidewaysMoving = 4, DisableMirroring = 8, StuntLanesOnly = 16,
     AllowLongTransitionBlock = 32, EndOfRoad = 64, COUNT)
// clang-format on

// The number of an authored block. The content gives each block a number and a name (`BlockTemplate::IdentifierName`);
// only these three numbers are fixed.
enum class BlockIdentifier : std::int32_t { None = 0, Unused = 55, Under_Construction = 84 };
