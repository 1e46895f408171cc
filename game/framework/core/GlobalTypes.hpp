#pragma once

#include "engine/base/Enum.hpp"

// All kinds of objects to which configuration, rewards, triggers, templates and attachment points refer.
namespace Quennet::Base {

// clang-format off
// The numbers are stored, so they must never change. COUNT is the size of tables that are indexed by the value.
ENUM(GLOBALTYPE, std::int16_t,
     None, MainCharacter, Junction_Right, Junction_Left, Lane_Down, Lane_Up, Hole, Lane_Right, Lane_Left,
     GameModeChanger, GameModeLoader, GameModeEnd, StartingBlockTrigger, CameraLookUpTrigger, CameraReturnTrigger,
     WaitForSwipeUpTrigger, WaitForSwipeDownTrigger, WaitForSwipeLeftTrigger, WaitForSwipeRightTrigger, EndTrigger,
     TutorialDoneTriggerStage0, TutorialStartTriggerStage0, GloveTutorialTrigger, CollectableTutorialTrigger,
     AI_Jump_Trigger, AI_Slide_Trigger, AI_Left_Trigger, AI_Right_Trigger, WaitForHoldTrigger, StuntTrigger,
     StuntEndTrigger, CameraDownTrigger, Trigger_SiteChangeTeleport, SpeedUpTrigger, SlowDownTrigger, JumpTrigger,
     Lane_Up_Junction_R, Lane_Up_Junction_L, Junction_R_Lane_Down, Junction_L_Lane_Down, RunLayerChanger, JumpTrigger2,
     LanePartMimic, Multiplayer_FinishLine, Skill_SuperPowers = 99, Skill_DoubleCoins, Skill_Magnet, Skill_FirstPerson,
     Skill_SuperHero, Skill_Pogostick, Automation_EnterFreeRunAndGiveUp, Water_Empty, Water_Straight,
     Water_InnerCorner, Water_OuterCorner, SpawningAreaMassStraight, SpawningAreaMassInnerCorner,
     SpawningAreaMassOuterCorner, SpawningAreaMassEmpty, Currency_Customize = 130, Chest_Good, Chest_Better,
     Chest_Best, Chest_Mystery, Reserved_Chest_2, Reserved_Chest_3, Reserved_Chest_4, Reward_DailyCoins, Reward_NoAds,
     Resource_Wood, Resource_Wire, Resource_Bricks, Resource_Metal, Resource_Electronics, Reward_IncreaseMaxEnergy,
     Reward_UnlockCharacter, Reward_UnlockAccessory, Reward_FreeRevive, Reward_UnlockAllCharacters, Currency_Likes,
     Currency_Crystal, Currency_Energy, Currency_CharacterToken, Currency_PowerUpToken, Currency_EventToken,
     Currency_TokenDoubleCoins, Currency_TokenMagnet, Currency_TokenFirstPerson, Currency_TokenPogoStick,
     Reward_MissionBox, Reward_UnlockSite, Reward_UnlockPowerUp, CharacterObject_Antenna,
     CharacterObject_ItemHighJumpLeft, CharacterObject_HeadAccessory, CharacterObject_BackpackBone,
     CharacterObject_RightHand, CharacterObject_ItemHighJumpRight, CharacterObject_LeftHand,
     CharacterObject_GasMaskParent, CharacterObject_CapeParent, CharacterObject_VehicleParent,
     CharacterObject_SwordParent, CharacterObject_GunParent, ZiplineTrigger, CharacterObject_ZiplineHanger, COUNT)

// The name of a group is also the name of a folder with configuration assets, and of one with templates.
ENUM(GlobalTypeGroup, std::uint8_t,
     None, Characters, General, Levels, Menu, Objects, Ragdolls, Tools, Gadgets, LevelLayout, COUNT)

ENUM(GLOBALTYPE_FLAG, std::uint32_t,
     Nothing, Skill = 2, Water = 4, Enemy = 8, Object = 16, Boss = 32, Obstacle = 64, Editing = 128,
     IgnoreSliceBuilder = 256)
// clang-format on

}  // namespace Quennet::Base

using Quennet::Base::GLOBALTYPE;
using Quennet::Base::GLOBALTYPE_FLAG;
using Quennet::Base::GlobalTypeGroup;
