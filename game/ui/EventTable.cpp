// What each event of the screens does in the game.

#include "engine/scene/OperationArgument.hpp"
#include "game/framework/Log.hpp"
#include "game/ui/EventHandler.hpp"
#include "game/ui/GUIPanels.hpp"

using Quennet::Input::ID;

namespace {

// --- events for the screen that the button stands on: nothing happens while it is not open

struct ScreenEvent {
  // Not unique: an event meant for two screens has one row for each of them.
  ID id;
  // Looked up anew at each event, so a row stays valid while its screen opens and closes.
  GUIPANEL screen;
  // Listed with OPERATION in the screen's .cpp. A text that it takes is the event's argument, a flag is set.
  std::string_view operation;
};

// clang-format off
constexpr ScreenEvent screenEvents[] = {
    {ID::Button_ContinueRun_AdButton,   GUIPANEL::UiCanvas_ContinueRun,             "SaveMeClicked"},
    {ID::Button_ContinueRun_Close,      GUIPANEL::UiCanvas_ContinueRun,             "CloseClicked"},
    {ID::Button_ContinueRun,            GUIPANEL::UiCanvas_ContinueRun,             "ContinueRunClicked"},
    {ID::Button_RunClicked,             GUIPANEL::UiCanvas_GameOver,                "RunClicked"},
    {ID::Button_RestartRunCloseClicked, GUIPANEL::UiCanvas_GameOver,                "CloseClicked"},
    {ID::Button_DoubleCoinsWithAd,      GUIPANEL::UiCanvas_GameOver,                "DoubleCoinsWithAd_Clicked"},
    {ID::Button_DoubleEnergyWithAd,     GUIPANEL::UiCanvas_GameOver,                "DoubleEnergyWithAd_Clicked"},
    {ID::Button_RateMeYes,              GUIPANEL::UiCanvas_RateMe,                  "RateMeYesClicked"},
    {ID::Button_RateMeNo,               GUIPANEL::UiCanvas_RateMe,                  "RateMeNoClicked"},
    {ID::Button_Popup_OK,               GUIPANEL::UiCanvas_Popup,                   "PopupOkClicked"},
    {ID::Button_ClosePopupClicked,      GUIPANEL::UiCanvas_Popup,                   "ClosePopupClicked"},
    {ID::Button_PopupWatchAd,           GUIPANEL::UiCanvas_Popup,                   "WatchAdClicked"},
    {ID::Button_Menu_FreeRun,           GUIPANEL::UiCanvas_Home,                    "ButtonStartFreeRunClicked"},
    {ID::Button_Menu_Mission,           GUIPANEL::UiCanvas_Home,                    "ButtonStartMissionClicked"},
    {ID::Button_MenuOffer,              GUIPANEL::UiCanvas_Home,                    "Button_Offer_Clicked"},
    {ID::Button_Shop_FreeItemClicked,   GUIPANEL::UiCanvas_Shop,                    "FreeItem_Clicked"},
    {ID::Button_ChangeLanguage,         GUIPANEL::UiCanvas_Settings,                "LanguageButtonClicked"},
    {ID::Button_Tos,                    GUIPANEL::UiCanvas_Settings,                "TosClicked"},
    {ID::Button_UserData,               GUIPANEL::UiCanvas_Settings,                "UserDataClicked"},
    {ID::Button_Offer_PrivacyPolicy,    GUIPANEL::UiCanvas_OfferView,               "PrivacyPolicyClicked"},
    {ID::Button_Offer_ToS,              GUIPANEL::UiCanvas_OfferView,               "TermsOfServiceClicked"},
    {ID::Button_Restart_Multiplayer,    GUIPANEL::UiCanvas_MultiplayerRewardScreen, "RunAgainClicked"},
    {ID::Button_MenuTutorial_Clicked,   GUIPANEL::UICanvas_MenuTutorial,            "TutorialClicked"},
    {ID::Button_GetSkin_Next,           GUIPANEL::UiCanvas_GetSkin,                 "NextItem"},
    {ID::Button_GetChest_Next,          GUIPANEL::UiCanvas_GetChest,                "Continue"},
    {ID::Button_GetTheme_Next,          GUIPANEL::UiCanvas_GetThemeKey,             "NextItem"},
    {ID::Button_RaceFinished_EndRun,    GUIPANEL::UiCanvas_RaceFinished,            "EndRun"},
    {ID::Button_RaceFinished_NextRound, GUIPANEL::UiCanvas_RaceFinished,            "NextRound"},
    {ID::Button_RaceFinished_QuitRun,   GUIPANEL::UiCanvas_QuitRaceConfirmation,    "QuitRun"},
    // The gadgets are shown on two screens; both follow.
    {ID::Button_SelectGadget,           GUIPANEL::UiCanvas_Gadgets,                 "ChangeItem"},
    {ID::Button_SelectGadget,           GUIPANEL::UiCanvas_GadgetSelect,            "ChangeItem"},
    {ID::Button_Show_GadgetPopup,       GUIPANEL::UiCanvas_Gadgets,                 "ShowPopUp"},
    {ID::Button_Show_GadgetPopup,       GUIPANEL::UiCanvas_GadgetSelect,            "ShowPopUp"},
    {ID::Button_GadgetUpgrade,          GUIPANEL::UiCanvas_Gadgets,                 "UpgradeGadget"},
    {ID::Button_GadgetUpgrade,          GUIPANEL::UiCanvas_GadgetSelect,            "UpgradeGadget"},
};
// clang-format on

// False when the screen is not open.
bool tell(GUIPANEL panel, std::string_view operation, const std::string& arg = {}, bool flag = true) {
  // No instance means that the screen is not open. The event is then dropped without a message,
  // which is the normal case for one of two rows that share an id.
  const auto screen = GUIPanels::instance->GetInstance(panel);
  if (!screen) return false;
  // The operation is found by its name at run time. A misspelt name in the table therefore passes
  // the compiler and shows only in the log, once the event arrives while its screen is open.
  if (const engine::Operation* const found = screen->classInfo().findOperation(operation)) {
    // The array has room for the largest number of parameters, whatever the operation found takes.
    // Only the first element is filled here, so an operation in the table can get one value from
    // the event at most.
    engine::OperationArgument arguments[engine::Operation::maxParameters];
    // Number and text are both filled, because the type of the operation's parameter is not looked
    // at here. With the default flag the number is 1, which an operation that takes a flag reads
    // as true.
    arguments[0].integer = flag;
    arguments[0].text = arg;
    found->call(*screen, arguments);
  } else {
    // Reached only with an open screen: either the name in the table is wrong or the screen does
    // not list the operation.
    Log::WriteError(engine::nameOf(panel) + " has no operation " + std::string(operation));
  }
  // Also true after the error above: the result tells whether the screen was open, not whether an
  // operation ran.
  return true;
}

// The one handler for all ids of the table, which is why it needs the id to find its rows. It
// passes on the text of the event but not the object that sent it.
void tellScreens(ID id, const std::string& arg, engine::Ref<engine::SceneObject>) {
  // The loop does not stop at the first match. For Button_SelectGadget it tries UiCanvas_Gadgets
  // and then UiCanvas_GadgetSelect, and each of them that is open gets "ChangeItem" with the same
  // text.
  for (const ScreenEvent& event : screenEvents)
    if (event.id == id) tell(event.screen, event.operation, arg);
}

}  // namespace

// Must run before SetHandlersBase, which logs an error for a place that is already filled and then
// overwrites it. Ids that the base class handles itself, ID::None and ID::Button_Back, therefore
// do not belong in the table.
void EventHandler::SetHandlers() {
  // An id with two rows is set twice to the same function, which changes nothing. The index is not
  // checked, so each id in the table must lie within `handlers`.
  for (const ScreenEvent& event : screenEvents) handlers[static_cast<std::size_t>(event.id)] = tellScreens;
}
