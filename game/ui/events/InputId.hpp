#pragma once

#include "engine/base/Enum.hpp"

namespace Quennet::Input {

// clang-format off
// The events of controls. EventHandlerBase can have a handler for each number below LAST.
ENUM(ID, std::int32_t,
     None, Button_Menu, Button_StartGame, ButtonClose_UICanvas, Button_Pause, Button_Continue, Button_Settings,
     Button_QuitGame, Button_Debug, Button_WatchAd, Button_OpenUiCanvas_Home, Button_ShareImageNative,
     Button_FBShareImage, Button_FBInviteFriends, Button_ShareText, Button_FBFriendlist,
     Button_FBInvitableFriendList, Button_FBSharelink, Button_FBLogin, Button_FBLogout, UIText_Locked,
     UIText_Unlocked, Event_EndLevel, Button_ToggleMusic, Button_ToggleEffects, Button_ClosePanel,
     Button_BackToMenu, Event_OpenPanel, Event_ChangeCameraMore, Button_ContinueRun_AdButton,
     Button_ContinueRun_Close, Button_SelectMission, Button_MissionsMenu, Button_ChangeSelectedRace,
     Event_FixMissionAsset, Event_MissionCompletePanelClicked, Button_MissionPanelClose,
     Button_MissionCompleted, Button_RunClicked, Event_SkipBriefingAppear, Event_ChangeStampCardVisibility,
     Event_MainMenuCharacterClicked, Event_CharacterMenuSelectClicked, Button_UpgradePowerUp,
     Button_CloseApplication, Event_ClosePanel, Button_TryToDoRepairs, Button_Chests, Button_CloseJournal,
     Button_FreeChest, Button_BuyChest, Button_OpenNowChest, Button_UnlockCharacter_unused,
     Button_CloseCharacterUpgrade, Button_SelectCharacter_unused, Button_ChangeJournalPage,
     Button_ShowPauseMenu, Button_ContinueRun, Event_Mission_Collectable_Tutorial = 65,
     Event_Mission_Letter_Tutorial, Button_BuyResources = 68, Button_RateMeYes, Button_RateMeNo,
     Button_Popup_OK, Button_Joural_MissionClicked, Button_Journal_Show_MissionArea, Button_ClosePopupClicked,
     Button_RestartRunClicked, Button_RestartRunCloseClicked, Button_SiteUnlockInfo, Button_SelectAccessory,
     Button_OpenChestPanel, Event_ComicIntroPanelClicked, Button_ShowFreeMysteryChestPopup,
     Button_OpenFreeMysteryChest, Button_UnlockAccessory, Button_AccessoryUnlockInfo, Button_CancelDailyMission,
     Button_Unlock_Cape, Button_Journal_SelectMission, Event_Mission_StuntTutorial, Button_Menu_FreeRun,
     Button_Menu_Mission, Button_UpgradeStunt_unused, Button_CharacterUnlockInfo,
     Button_CharacterSelect_CloseButton_unused, Button_Character, Button_ChangeCharacter_unused,
     Button_ViewStunt_unused, Button_Panel_CloseButton_Clicked, Button_OpenRuntimeBonus_unused,
     Button_GetForOneRun_unused, Button_PopupWatchAd, Button_SpinWheelOfFortune, Button_DoubleCoinsWithAd,
     Button_DoubleEnergyWithAd, Button_Shop_FreeItemClicked = 105, Button_Back = 109, Button_ChangeLanguage,
     Button_Tos, Button_UserData, Button_AgeGate_Play, Button_AgeGate_Accept, Button_AgeGate_Deny,
     Button_SelectLanguage, Button_ToggleNotifications, Button_MenuOffer, Button_Offer_PrivacyPolicy = 120,
     Button_Offer_ToS, Button_GiveUp, Button_Menu_Multiplayer, Button_Restart_Multiplayer,
     Button_MenuTutorial_Clicked, Button_Multiply_MP_Coins, Button_Skip_MP_RewardsAnims,
     Button_Show_CharacterCustomizationGUI, Button_CharacterCustomizationSlotButton,
     Button_CloseCustomizationType, Button_ShowNicknameSelection, Button_ChangeNickname,
     Button_CharacterCustomizationChoiceButton, Button_CharacterCustomizationUnlockButton,
     Button_CharacterCustomizationNextSlotButton, Button_ErrorMsgButton_Clicked, Button_PowerUp_Use,
     Button_MultiplayerStartPrepared, Effect_FinisLine, Button_TimedChestClicked, Button_TimedChestNextItem,
     Button_TimedChestStart, NotInUse_144 = 144, Button_SelectGadget, Button_Show_GadgetPopup,
     Button_GadgetUpgrade, Button_GadgetRedirect, Button_SelectSkin, Button_GetSkin_Next, Button_GetChest_Next,
     Button_GetTheme_Next, Button_GetReward_Next, Button_GoToRace, Button_WatchAd_DoubleReward,
     Button_WatchAd_Qualify, Button_RaceFinished_EndRun, Button_RaceFinished_NextRound,
     Button_RaceFinished_QuitRun, Button_QuitRaceConfirmation, LAST)
// clang-format on

}  // namespace Quennet::Input
