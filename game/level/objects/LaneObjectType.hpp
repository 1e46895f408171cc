#pragma once

#include "engine/base/Enum.hpp"

// The types of objects on a lane. The blocks of the level store the numbers; the name is part of a template's path.
// clang-format off
ENUM(LaneObjectType, std::int16_t,
     None, Collectable_Coin, Collectable_PowerUp, Collectable_DoubleCoins, Collectable_Magnet,
     Collectable_Pogostick, Collectable_FirstPerson, Collectable_SuperHero, Collectable_Coin10x,
     Collectable_Reserved_2, Collectable_PowerIcon, Collectable_MissionTargetSpecific, Obstacle_H1, Obstacle_H1g,
     Obstacle_H1W2, Obstacle_H1W2g, Obstacle_H1W3, Obstacle_H1W3g, Obstacle_RAH3, Obstacle_H2, Obstacle_H2W2,
     Obstacle_H2g, Obstacle_H2W3, Obstacle_H2W2g, Obstacle_H2W3g, Obstacle_H3, Obstacle_H3g, Obstacle_H3W2,
     Obstacle_H3W2g, Obstacle_LH1, Obstacle_LH2, Obstacle_H3W3, Obstacle_RA, Obstacle_Invisible, Obstacle_Trigger,
     Obstacle_Wallrun, Obstacle_LH1W5, Obstacle_LH2W5, Obstacle_LH3W5, Obstacle_F, Obstacle_LH3, Obstacle_SM,
     Obstacle_RM, Obstacle_Wall_Straight, Obstacle_Wall_Corner, Obstacle_Wall_Side, Obstacle_Wall_End,
     Obstacle_Floor, Obstacle_Wall, Obstacle_Opening, Collectable_Any, Collectable_SpeedBoost,
     Collectable_GadgetBoost, Collectable_Placeholder2, Collectable_Placeholder3, Collectable_Placeholder4,
     Collectable_Placeholder5, Collectable_Placeholder6, Collectable_Placeholder7, Collectable_Placeholder8,
     Collectable_Placeholder9, Obstacle_H9, Obstacle_Zipline_Start, Obstacle_Zipline_End, Obstacle_RAW2,
     Obstacle_RAH3W2, Obstacle_RAW3, Obstacle_RAH3W3, Obstacle_T = 338, Obstacle_Stopper, COUNT)
// clang-format on

// The kind of a type. `LaneObjectInfoAsset` gives the kind; do not derive it from the type's name.
ENUM(LaneObjectAssetType, std::uint8_t, None, Collectable, Obstacle, Prop)
