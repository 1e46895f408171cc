#pragma once

#include "engine/base/Enum.hpp"

namespace Quennet::Base {

// clang-format off
// The screens. The name of a screen is also that of its template.
ENUM(GUIPANEL, std::uint8_t,
     None, UiCanvas_Home, UiCanvas_GamePlay, UiCanvas_Settings, UiCanvas_GameOver, UiCanvas_Guides, NotInUse4,
     UiCanvas_ContinueRun, NotInUse9, UiCanvas_PauseMenu, UiCanvas_QuitMenu, NotInUse2, NotInUse5, NotInUse6,
     UiCanvas_Tutorial, UiCanvas_RateMe, UiCanvas_Popup, NotInUse16, NotInUse14, NotInUse7, NotInUse18, NotInUse15,
     NotInUs8, NotInUse17, NotInUse10, NotInUse11, NotInUse12, UiCanvas_Shop, UICanvas_SpecialOffer, NotInUse13,
     NotUsed, UiCanvas_OfferView, UiCanvas_MultiplayerRewardScreen, UiCanvas_MultiplayerLobby,
     UiCanvas_MultiplayerPodiumScreen, UICanvas_MenuTutorial, UiCanvas_GadgetNotEnough, UICanvas_Debug,
     UICanvas_TimedChestInfo, UICanvas_TimedChestGet, UICanvas_GachaSummary, UiCanvas_Gadgets = 42,
     UiCanvas_GadgetPopup, UiCanvas_GadgetUpgraded, UiCanvas_RaceResultScreen, UiCanvas_Skins, UiCanvas_GadgetSelect,
     UiCanvas_SkinObtainBy, UiCanvas_VictoryRoad, UiCanvas_Matchmaking, UiCanvas_GetSkin, UiCanvas_GetChest,
     UiCanvas_GetThemeKey, UiCanvas_Gacha, UiCanvas_RaceRewardScreen, UiCanvas_GetGadget, UiCanvas_GetCurrency,
     UiCanvas_GetStat, UiCanvas_TrainingBagNotReady, UiCanvas_PlayerNameSetter, UiCanvas_Events,
     UiCanvas_RaceFinished, UiCanvas_RaceNextScreen, UiCanvas_QuitRaceConfirmation, COUNT)
// clang-format on

}  // namespace Quennet::Base

using Quennet::Base::GUIPANEL;
