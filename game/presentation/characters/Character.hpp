#pragma once

#include "engine/base/Enum.hpp"

namespace Enums {

// clang-format off
// Characters and skins. The names are part of file paths, and the numbers are stored. Catalogues begin with Mabbet,
// because None has no entry.
ENUM(Character, std::uint8_t,
     None, Mabbet, Tessaline, RoboKid_unused, TechnoKid_unused, SpaceCowGirl, SwordKid, Mabbet_Cape,
     Mabbet_GasMask, Mabbet_Sunglasses, Mabbet_LightHelmet, Mabbet_Crown, Lick_unused, Boo_unused,
     Mabbet_Classic, Mabbet_Aeon_Visor, Mabbet_Crawler, Mabbet_Ndroid, Mabbet_BrinmoOfSteel, Mabbet_Fire,
     Mabbet_Earth, Mabbet_Ice, Mabbet_Wind, Mabbet_X, CustomBrinmo, Mabbet_Common1_Cat, Mabbet_Common2_Bug,
     Mabbet_Common3_Demon, Mabbet_Common4_Pink, Mabbet_Common5_Dark, Mabbet_Common6_Cowboy, Mabbet_Common7_Flea,
     Mabbet_Common8_Punk, Mabbet_Common9_Alien, Mabbet_Common10_Hair, Mabbet_Rare1_Super, Mabbet_Rare2_Nature,
     Mabbet_Rare3_Beast, Mabbet_Rare4_Fire, Mabbet_Rare5_Ice, Mabbet_Epic1_Shark, Mabbet_Epic2_Magic,
     Mabbet_Epic3_Ultra, Mabbet_Epic4_Sombrero, Mabbet_Colour01_, Mabbet_Colour02_, Mabbet_Colour03_,
     Mabbet_Colour04_, Mabbet_Colour05_, Mabbet_Colour06_, Mabbet_Colour07_, Mabbet_Colour08_, Mabbet_Colour09_,
     Mabbet_Colour10_, COUNT)

ENUM(AccessoryType, std::uint8_t,
     None, Cape, Light_Helmet, Sunglasses, Gas_Mask, Crown, Aeon_Visor, Fire_Brinmo, Earth_Brinmo, Ice_Brinmo,
     Wind_Brinmo, Mab_Bet_X, COUNT)

// Animation clips. Their lengths determine how long the states of the runner last.
ENUM(AnimationClipType, std::int32_t,
     None, Run_Loop, Jump_Phase_1, Jump_Phase_2, Jump_Phase_3, Hi_Jump_Phase_1, Hi_Jump_Phase_2, Hi_Jump_Phase_3,
     Change_Lane_L, Change_Lane_R, Change_Lane_Air_L, Change_Lane_Air_R, Side_Collision_L, Side_Collision_R,
     Death_Phase_1_Spin, Death_Phase_2_Stun_Loop, Death_Phase_3_B_To_Game, Death_Phase_3_End, Slide, Hit,
     MM_Idle_Loop, MM_Fidget, MM_Move_To_Position, MM_Prepare_Loop, Quick_Land, Quick_Roll,
     SHL_Part_1_Phase_1_Into_Cannon, SHL_Part_1_Phase_2_In_the_Cannon, SHL_Part_2_Phase_1_Fly_to_Camera,
     SHL_Part_2_Phase_2_Drop_to_World_Pivot, SHL_Part_2_Phase_3_Fly_Loop, SHL_Part_2_Phase_3_Lane_Change_L,
     SHL_Part_2_Phase_3_Lane_Change_R, SHL_Part_3_Phase_1_Landing, SHL_Part_3_Phase_2_Landing, Wall_Run_L,
     Wall_Run_R, Comp_Mission_General_Phase_1, Comp_Mission_General_Phase_2_Dance_Loop,
     Comp_Mission_Item_Phase_1, Comp_Mission_Item_Phase_2_Loop, Comp_Mission_Item_Phase_2_Drink_Loop,
     Comp_Mission_Idea_Phase_1, Comp_Mission_Idea_Phase_2_Loop, Mission_1_Phase_1, Mission_1_Phase_2_Hang_Loop,
     Mission_1_Phase_3_Fall, Vehicle_Scooter_Drive, Vehicle_Scooter_Kick, Vehicle_Scooter_Jump_Phase_1,
     Vehicle_Scooter_Jump_Phase_2, Vehicle_Scooter_Jump_Phase_3, Vehicle_Scooter_Turn_L, Vehicle_Scooter_Turn_R,
     Yrrels_Wall_Climb_Collide, Yrrels_Wall_Climb_end, Yrrels_Wall_Climb_Lane_Change_L,
     Yrrels_Wall_Climb_Lane_Change_R, Yrrels_Wall_Climb_Enter_Left, Yrrels_Wall_Climb_Enter_Right,
     Yrrels_Lift_Phase_3_Bounce, Yrrels_Stumble, COUNT)
// clang-format on

// Bits, which can be combined.
ENUM(AccessoryAppearanceFlags,
    std::uint8_t,
    None,
    HideAntenna = 2,
    HideHeadAccessory = 4,
    RemoveEyelids = 8,
    RemoveEyes = 16,
    FreezeEyelidMotion = 32)
ENUM(AccessoryMechanicFlags, std::int32_t, None, Glide = 2, Placeholder = 4)

ENUM(VehicleType, std::uint8_t, None, Scooter, COUNT)

ENUM(CharacterType, std::uint8_t, None, Player, Bot, Ghost)

}  // namespace Enums

using Enums::AccessoryAppearanceFlags;
using Enums::AccessoryMechanicFlags;
using Enums::AccessoryType;
using Enums::AnimationClipType;
using Enums::Character;
using Enums::CharacterType;
using Enums::VehicleType;
