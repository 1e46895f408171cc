#pragma once

#include "engine/base/Enum.hpp"

// The themed areas of the level.
// clang-format off
ENUM(Site, std::uint8_t,
     None, Brinmoville_Streets, Brinmoville_Rooftops, Brinmoville_StormDrain, Brinmoville_Fruitmarket,
     Brinmoville_SpiderLair, Highway_RobotFactory, Highway_MagicForest, Highway_SpaceStation, Highway_Airport,
     Highway_Airplane, Downtown_Greybox, Mexico_Greybox, Paris_Greybox, China_Greybox, Candy_Greybox, COUNT)

// Bit n stands for the site with value n. Later sites have a bit, but no name here.
ENUM(SiteFlags, std::int32_t,
     None, Brinmoville_Streets = 2, Brinmoville_Rooftops = 4, Brinmoville_StormDrain = 8, Brinmoville_Fruitmarket = 16,
     Brinmoville_SpiderLair = 32, Highway_RobotFactory = 64, Highway_MagicForest = 128, Highway_SpaceStation = 256,
     Highway_Airport = 512, Highway_Airplane = 1024, Downtown_Greybox = 2048, Mexico_Greybox = 4096, Any = -1)
// clang-format on

ENUM(SiteGameModeFlags, std::int32_t, None, BasicRun = 2, WallRun = 4, Multiplayer = 8, Any = -1)

// A look that several sites share. The name is also the name of a template folder.
ENUM(Theme, std::uint8_t, None, Brinmoville, Highway, Downtown, Mexico, Paris, China, Candy)
