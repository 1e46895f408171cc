#pragma once

#include "engine/base/Enum.hpp"

// All sounds of the game; a value's name is the name of its file.
namespace Quennet::Base {

// clang-format off
// Audio/Music/
ENUM(BackgroundMusic, std::int32_t,
     None, In_Game_Theme_1, Menu, Win_Loop, In_Game_Theme_Mexico, In_Game_Theme_Paris, In_Game_Theme_China)

// Audio/EffectLooping/
ENUM(AudioEffectLoopingClips, std::int32_t,
     None, SFX_Ambient_Wind, SFX_Wheel_Spin, SFX_Stunt_Jump_Jet, SFX_Countdown, SFX_Roto_Loop, SFX_Wallrun,
     SFX_Climb, SFX_Zipline, SFX_Run, SFX_TurboLoop, SFX_Gadget_Rollerskate, SFX_Gadget_Plunger,
     SFX_Gadget_Rozadevshoe, SFX_Gadget_Skateboard, SFX_Gadget_Ninjaglove, SFX_Gadget_Ninjashoe,
     SFX_Gadget_Electricshoe, SFX_Gadget_Handdrill, SFX_Gadget_Magnetshoe, SFX_Gadget_Speedpotion,
     SFX_Gadget_Gravitypotion, SFX_Gadget_Flightpotion, SFX_Gadget_Scooter, SFX_Gadget_Droneglider,
     SFX_Gadget_Rocketshoe, SFX_Gadget_Spellbook, SFX_Gadget_Hoverboard, SFX_Gadget_Jetpack, SFX_Gadget_Jetwing,
     SFX_Gadget_Angelwing, SFX_Counter_Loop)

// Audio/Effect/
ENUM(AudioEffectClips, std::int32_t,
     None, SFX_Like_Received, SFX_Low_Energy_Warning, SFX_Collect_Bottle, SFX_PowerUp_On, SFX_Collision_Major,
     SFX_PowerUp_Off, Character_Hit, Character_Jump, Character_Lane_Change, SFX_Collision_Minor,
     SFX_Mb_Boost_Activated_01, SFX_Mb_Boost_Activated_02, SFX_Mb_Boost_Activated_03, SFX_Mb_Collision_01,
     SFX_Mb_Collision_02, SFX_Site_Unlocked, Character_Tessa_Line_Collide, Special_Jump_Tessaline,
     SFX_Mb_Collision_03, SFX_Mb_DJump_And_Trampoline_01, SFX_Mb_DJump_And_Trampoline_02, Click,
     SFX_Mb_DJump_And_Trampoline_03, SFX_Mb_Fall_Mist, SFX_Popup_Open, SFX_Reward_Shown, SFX_Reward_Collected,
     SFX_Character_Teleport_In, SFX_Character_Teleport_Out, Character_Collect_General,
     Character_Fast_Landing_And_Slide, SFX_Mb_Goal_01, SFX_Mb_Goal_02, SFX_Mb_Roto_Lift_Reaction,
     SFX_Out_Of_Energy, SFX_PowerUp_DoubleCoin, SFX_Roto_Loop, SFX_Unlocked, SFX_Window_01, SFX_Window_02,
     SFX_Window_03, SFX_Window_04, SFX_Window_05, SFX_Base_Doors_Open, SFX_Token_Collected,
     SFX_Special_Jump_Robokid, SFX_Special_Jump_Swordkid, SFX_Special_Jump_TechKid, SFX_Stunt_Jump_Launch,
     SFX_Stunt_Jump_Land, SFX_Stunt_Air, SFX_Mission_Completed, SFX_Tongue_Raspberry, SFX_Site_Drain_Cage,
     SFX_Site_Factory_Press, SFX_Site_Forest_Mushroom, SFX_Super_Trampoline, SFX_Multiplayer_Fail,
     SFX_Fall_Splash, SFX_Speed_Up, SFX_PickUp_Candy01, SFX_PickUp_Candy02, SFX_PickUp_Candy03,
     SFX_PickUp_Candy04, SFX_PickUp_Candy05, SFX_Energy_Popout, SFX_Energy_Collect, SFX_ComboCount,
     SFX_ComboScore, SFX_TurboStart, SFX_TurboEnd, SFX_Run, SFX_Slide, SFX_Wallrun, SFX_Climb, SFX_Jumppad,
     SFX_Zipline, SFX_TurboLoop, SFX_SpeedPadUp, SFX_SpeedPadDown, VO_PolicePig_GetHit1, VO_PolicePig_GetHit2,
     VO_PolicePig_GetHit3, VO_PolicePig_Angry1, VO_PolicePig_Angry2, VO_PolicePig_Surprise, SFX_Rank_Up,
     SFX_Gadget_Rollerskate, SFX_Gadget_Skateboard, SFX_Victoryroad_Progress, SFX_Victoryroad_Cheer, SFX_Pop_01,
     SFX_Gadget_Upgrade, SFX_Mb_Boost_Activated_04, SFX_Mb_Boost_Activated_05, SFX_Mb_Collision_04,
     SFX_Mb_Collision_05, SFX_Mb_Collision_06, SFX_Mb_Collision_07, SFX_Mb_Collision_08, SFX_Mb_Collision_09,
     SFX_Mb_Collision_10, SFX_Mb_DJump_And_Trampoline_04, SFX_Mb_DJump_And_Trampoline_05,
     SFX_Mb_DJump_And_Trampoline_06, SFX_Mb_DJump_And_Trampoline_07, SFX_Mb_DJump_And_Trampoline_08,
     SFX_Mb_DJump_And_Trampoline_09, SFX_Mb_DJump_And_Trampoline_10, SFX_Mb_Fall_Mist_02, SFX_Mb_Fall_Mist_03,
     SFX_Mb_Fall_Mist_04, SFX_Mb_Fall_Mist_05, SFX_Mb_Fall_Mist_06, SFX_Mb_Fall_Mist_07, SFX_Mb_Goal_03,
     SFX_Mb_Goal_04, SFX_Mb_Goal_05, SFX_Mb_Roto_Lift_Reaction_02, SFX_Mb_Roto_Lift_Reaction_03,
     SFX_Mb_Roto_Lift_Reaction_04, SFX_Mb_Roto_Lift_Reaction_05, SFX_Mb_Zipline_Activated_01,
     SFX_Mb_Zipline_Activated_02, SFX_Mb_Zipline_Activated_03, SFX_Mb_Zipline_Activated_04,
     SFX_Mb_Zipline_Activated_05, SFX_Mb_Collision_Big_01, SFX_Mb_Collision_Big_02, SFX_Mb_Collision_Big_03,
     SFX_Mb_Collision_Big_04, SFX_Mb_Collision_Big_05, SFX_Mb_Roto_Release_01, SFX_Mb_Roto_Release_02,
     SFX_Mb_Roto_Release_03, SFX_Mb_Roto_Release_04, SFX_Mb_Roto_Release_05, SFX_Mb_Fidget_01, SFX_Mb_Fidget_02,
     SFX_Mb_Fidget_03, SFX_Mb_Equip_Shoe_01, SFX_Mb_Equip_Shoe_02, SFX_Mb_Equip_Shoe_03, SFX_Mb_Equip_Glove_01,
     SFX_Mb_Equip_Glove_02, SFX_Mb_Equip_Glove_03, SFX_Mb_Equip_Back_01, SFX_Mb_Equip_Back_02,
     SFX_Mb_Equip_Back_03, SFX_Mb_Equip_Skin_01, SFX_Mb_Equip_Skin_02, SFX_Mb_Equip_Skin_03,
     SFX_Mb_Equip_Skin_04, SFX_Mb_Equip_Skin_05, SFX_Result_Qualify, SFX_Result_Fail, SFX_Result_Win)
// clang-format on

}  // namespace Quennet::Base

using Quennet::Base::AudioEffectClips;
using Quennet::Base::AudioEffectLoopingClips;
using Quennet::Base::BackgroundMusic;
