// Defines what each event of the screens does in the game.

#include "engine/base/Random.hpp"
#include "engine/scene/OperationArgument.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/meta/progress/GadgetProgressModule.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/progress/RaceUnlocker.hpp"
#include "game/meta/progress/TutorialPlayerProgressModule.hpp"
#include "game/meta/screens/home/NavigationBar.hpp"
#include "game/meta/screens/home/Teacher.hpp"
#include "game/meta/screens/home/UiContent_TimedChest.hpp"
#include "game/meta/screens/race/UiCanvas_QuitRaceConfirmation.hpp"
#include "game/meta/tables/SkinsAsset.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/presentation/characters/AccessoriesAsset.hpp"
#include "game/runner/skills/PlayerSkills.hpp"
#include "game/services/ads/AdToWatch.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/ui/events/EventHandler.hpp"
#include "game/ui/menus/LanguageSelect.hpp"
#include "game/ui/menus/MainMenuCamera.hpp"
#include "game/ui/menus/MenuCharController.hpp"
#include "game/ui/menus/UiCanvas_ShortMessages.hpp"
#include "game/ui/race/UiCanvas_GamePlay.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/text/TextIds.hpp"
#include "game/ui/tutorials/UiCanvas_Guides.hpp"
#include "game/util/Tools.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "game/util/scene/SceneTools.hpp"
#include "game/util/text/StringExtensions.hpp"

#include <algorithm>
#include <limits>
#include <optional>

using Quennet::Input::ID;
using stringExtensions::ToStringQuoted;

namespace {

// --- events that call an operation of a screen; nothing happens if the screen is not open

struct ScreenEvent {
  // The same id may stand in more than one row. The handler set in SetHandlers goes through the
  // whole table, so each row with that id gets its call.
  ID id;
  GUIPANEL screen;
  // The screen's .cpp file must list it with OPERATION. It gets the argument of the event as text, and 1 as number or
  // flag.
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
    {ID::Button_TimedChestStart,        GUIPANEL::UICanvas_TimedChestInfo,          "StartClicked"},
    {ID::Button_GetSkin_Next,           GUIPANEL::UiCanvas_GetSkin,                 "NextItem"},
    {ID::Button_GetChest_Next,          GUIPANEL::UiCanvas_GetChest,                "Continue"},
    {ID::Button_GetTheme_Next,          GUIPANEL::UiCanvas_GetThemeKey,             "NextItem"},
    {ID::Button_RaceFinished_EndRun,    GUIPANEL::UiCanvas_RaceFinished,            "EndRun"},
    {ID::Button_RaceFinished_NextRound, GUIPANEL::UiCanvas_RaceFinished,            "NextRound"},
    // Two screens show gadgets. The event reaches each of them that is open.
    {ID::Button_SelectGadget,           GUIPANEL::UiCanvas_Gadgets,                 "ChangeItem"},
    {ID::Button_SelectGadget,           GUIPANEL::UiCanvas_GadgetSelect,            "ChangeItem"},
    {ID::Button_Show_GadgetPopup,       GUIPANEL::UiCanvas_Gadgets,                 "ShowPopUp"},
    {ID::Button_Show_GadgetPopup,       GUIPANEL::UiCanvas_GadgetSelect,            "ShowPopUp"},
    {ID::Button_GadgetUpgrade,          GUIPANEL::UiCanvas_Gadgets,                 "UpgradeGadget"},
    {ID::Button_GadgetUpgrade,          GUIPANEL::UiCanvas_GadgetSelect,            "UpgradeGadget"},
};
// clang-format on

// Calls an operation in the same way as a control does. `argument` is passed if the operation has a parameter.
void callOperation(engine::Object& target, std::string_view operation, const engine::OperationArgument& argument) {
  // The operation is looked up by its name while the game runs, so a misspelt name in a table
  // still compiles. It shows up as this error in the log when the event arrives.
  const engine::Operation* const found = target.classInfo().findOperation(operation);
  if (!found) {
    Log::WriteError(std::string(target.classInfo().name) + " has no operation " + std::string(operation));
    return;
  }
  // The call takes an array with room for the largest number of parameters. The first entry holds
  // `argument` and the others stay default values, so an operation that reads a second parameter
  // gets an empty one.
  engine::OperationArgument arguments[engine::Operation::maxParameters] = {argument};
  found->call(target, arguments);
}

// Returns false if the screen is not open.
bool tell(GUIPANEL panel, std::string_view operation, const engine::OperationArgument& argument = {}) {
  // The screen is fetched anew for each call, because it may have been opened or closed since the
  // last event.
  const auto screen = GUIPanels::instance->GetInstance(panel);
  if (screen) callOperation(*screen, operation, argument);
  // This reports whether the screen is there, not whether the operation worked. If the screen is
  // open but lacks the operation, the error is logged and the result is still true.
  return static_cast<bool>(screen);
}

// Fills both fields, so that one table can serve operations with a text, a number or a flag. The
// text is not converted: for the argument "3" the text is "3" and the number is 1.
engine::OperationArgument textAndFlag(const std::string& text) { return {.integer = 1, .text = text}; }

// --- events that call a function

struct Event {
  ID id;
  // A reference to the text of the caller, valid while the handler runs. A handler that starts
  // something that goes on later must copy the text.
  const std::string& arg;
  // May be null, for example when the event comes from `raise` and not from a control.
  engine::Ref<engine::SceneObject> sender;
};

// Runs the handler before it returns, without the wait until the end of the frame that events from
// controls have. The result is dropped, so the caller does not learn if `onlyAllowInputId` or a
// missing handler stopped the event.
void raise(ID id, const std::string& arg = {}) { EventHandler::instance->DefaultBehaviour(id, arg); }

// --- the way to a race

// A locked race has no Play button, but a second finger may still hold the button of the race selected before.
bool isLockedRaceSelected() { return !RaceUnlocker::IsUnlocked(RaceModule::Instance()->Race()); }

void goToRace(const Event&) {
  if (isLockedRaceSelected()) return;
  // With an equipped gadget the player goes to the gadget screen first; startRace later closes
  // that screen. At level 0 this step is left out and startRace runs at once, through its event.
  if (GadgetProgressModule::instance()->EquippedGadgetLevel() != 0)
    GUIPanels::instance->ShowGUIPanel(GUIPANEL::UiCanvas_GadgetSelect);
  else
    raise(ID::Button_Menu_Multiplayer);
}

// Completes and saves the lesson if it is active; otherwise nothing is written. The teacher is
// dismissed in both cases. Calling it twice does no harm, which matters because startRace can run
// again after a guide.
void endGadgetLesson() {
  TutorialPlayerProgressModule& lessons = *TutorialPlayerProgressModule::Instance();
  if (lessons.IsActive(TutorialType::PlayUpgradedGadget)) {
    lessons.SetState(TutorialType::PlayUpgradedGadget, TutorialState::Completed);
    lessons.Save();
  }
  Teacher::Dismiss();
}

// Returns false if the race has no guide that the player still has to see.
bool showGuide() {
  // A race whose `guideBefore` is not the name of a guide counts as one with GUIDE::None.
  const GUIDE guide = engine::parse<GUIDE>(RaceModule::Instance()->Race().guideBefore).value_or(GUIDE::None);
  const std::int32_t seen = DataHandler::instance->userData->getInt(IntValues::FarthestGuide_Seen);
  // Guides are compared by number, so they must be numbered in the order in which players meet
  // them. If the farthest guide seen is 3, guides 1 to 3 are skipped and guide 4 is shown. The
  // second condition stops a guide from opening while one is already set in GuideHolder.
  if (seen >= engine::toInt(guide) || GuideHolder::guide != GUIDE::None) return false;
  NavigationBar::SetVisible(false);
  // If the screen cannot be shown, the result is false and startRace goes on without the guide
  // instead of leaving the player in the menu.
  return static_cast<bool>(
      GUIPanels::instance->ShowGUIPanel(GUIPANEL::UiCanvas_Guides, UiCanvas_Guides::GetArgs(true, guide)));
}

// Starts the first round of a race, from any screen that offers it.
void startRace(const Event&) {
  // Checked here as well as in goToRace, because the event for this function can also come
  // straight from a control.
  if (isLockedRaceSelected()) return;
  RaceModule& race = *RaceModule::Instance();
  endGadgetLesson();
  race.Flush();
  // Set before the guide, so it stays true while a guide is on the screen. startGame clears it
  // once the run really starts.
  Main::instance->GameStarting = true;
  // With a guide the function ends here, before any attempt is counted. The race needs this event
  // once more to start, and UiCanvas_Guides is therefore among the screens closed below.
  if (showGuide()) return;

  GUIPanels& panels = *GUIPanels::instance;
  const auto isOpen = [&](GUIPANEL panel) { return panels.isPanelActive(panel); };
  // The order matters if more than one of these is open: the search stops at the first match and
  // closes that one alone. If none is open but some other screen is, the start is given up; with
  // no screen at all it goes on.
  constexpr GUIPANEL starts[] = {GUIPANEL::UiCanvas_Home,
      GUIPANEL::UiCanvas_GadgetSelect,
      GUIPANEL::UiCanvas_Guides,
      GUIPANEL::UiCanvas_RaceFinished};
  const auto* const start = std::ranges::find_if(starts, isOpen);
  if (start != std::end(starts))
    panels.CloseGUIPanel(*start);
  else if (panels.activePanelCount() > 0)
    return;

  // Counts the start of a whole race. The single rounds are counted in startGame, so this must not
  // move there. The save below covers both this count and the attempt.
  ++race.RaceRecordPlayerProgress->value.raceStartCount;
  race.AddRaceAttempt();
  race.RaceRecordPlayerProgress->Save();
  NavigationBar::SetVisible(false);
  // Set before the event is raised, because startGame calls RunStartClicked while `raise` is still
  // running.
  Analytics::Instance->gameStartedFrom = "main_menu";
  // The mode travels as the number of the PLAYMODE in text form, which startGame turns back into
  // the enum value.
  raise(ID::Button_StartGame, std::to_string(engine::toInt(PLAYMODE::multiplayer)));
}

// Starts a run of any kind. The argument of the event is the PLAYMODE.
void startGame(const Event& event) {
  // Without an active player object there is nothing to start a run with, so the event is ignored
  // without a message.
  if (!Gval::playerTransform || !Gval::playerTransform->object().activeInHierarchy()) return;
  Main& main = *Main::instance;
  // A run can start from the main menu alone. This also stops a second start event once the state
  // has changed.
  if (main.gameState() != GAMESTATE::MainMenu) {
    Log::WriteError("Bad GameState to enter level " + Tools::numberAndName(main.gameState()));
    return;
  }
  // A text that is not a number is logged, but does not stop the start: the run becomes a free
  // run, as it does for "0". Any other number is taken as the PLAYMODE with that value.
  const std::optional<std::int32_t> number = Tools::parseInt(event.arg);
  if (!number) Log::WriteError("int parse failed " + event.arg);
  const PLAYMODE mode = number.value_or(0) == 0 ? PLAYMODE::free_run : static_cast<PLAYMODE>(*number);

  // Ends the phase that startRace began. From here on the run itself is being prepared.
  main.GameStarting = false;
  main.StartingGameMode = GameMode::Default;
  RuntimeStatistics& run = *main.RuntimeStatisticsValues;
  // The mode must be stored before the level loads, since the loading call below is not given it.
  run.SetPlayMode(mode);
  run.ClearCurrentMultiplayerStatistics(true);
  // The camera of the menu may be gone, so its absence does not stop the run.
  if (MainMenuCamera::instance) MainMenuCamera::instance->ShowMenuCharacter(true, GAMESTATE::Game);

  PlayerProgress::RaceRecordsPlayerProgress& records = *RaceModule::Instance()->RaceRecordPlayerProgress;
  // Counts each run that got past the checks above, whatever its mode.
  ++records.value.roundStartCount;
  records.Save();
  // The run that starts now is not yet in the statistic, hence the + 1. With 4 runs counted so
  // far, 5 is reported.
  Analytics::Instance->SetTotalGamesPlayed(DataHandler::instance->userData->getStat(RUNTIMESTAT::CountRuns) + 1);
  Analytics::Instance->RunStartClicked(engine::nameOf(mode));

  // Blocks input until the level resets the delay.
  EventHandler::instance->inputPressDelay = std::numeric_limits<float>::infinity();
  // Reset before the routine below starts, so that no time of an earlier load remains in the
  // value.
  run.loadTimeSeconds = 0;
  main.startRoutine(EventHandler::LoadTimeTrackerRoutine());
  main.loadLevel();
}

// Handles three cases. If a run is ending and the pause menu is open, closing the pause menu is
// enough. In the main menu, the objects of the loading screen are removed. In every other case the
// menu is loaded, also in a run that is not ending.
void backToMenu(const Event& event) {
  const engine::Ref<LevelController> level = LevelController::instance;
  const GAMESTATE state = Main::instance->gameState();
  if (state == GAMESTATE::Game && level && level->RunEnding &&
      GUIPanels::instance->isPanelActive(GUIPANEL::UiCanvas_PauseMenu))
    GUIPanels::instance->CloseGUIPanel(GUIPANEL::UiCanvas_PauseMenu);
  else if (state == GAMESTATE::MainMenu)
    Main::instance->DestroyLoadingScreenObjects();
  else
    Main::instance->loadMenu(event.arg, GAMESTATE::MainMenu);
}

void pauseWith(GUIPANEL screen) {
  // Screens that are still loading count too, because the screen is opened asynchronously. A
  // second press in that time would otherwise request it again.
  if (GUIPanels::instance->isPanelActiveOrLoading(screen)) return;
  // The time stops before the screen is requested, so the run does not go on while the screen
  // loads.
  Main::SetTimescale(0, true);
  GUIPanels::instance->ShowGuiPanelAsync(screen);
}

void giveUp(const Event&) {
  // `tell` would do nothing without the pause menu, but the statistic would still grow. This check
  // keeps late events out of the count.
  if (!GUIPanels::instance->isPanelActive(GUIPANEL::UiCanvas_PauseMenu)) return;
  RuntimeStatisticsBase::Add(RUNTIMESTAT::GiveUps, 1);
  tell(GUIPANEL::UiCanvas_PauseMenu, "GiveUp_Clicked");
}

void restartRun(const Event& event) {
  // Keeps `gameStartedFrom` unchanged if the event arrives when the screen is not open. The value
  // is set before the screen is told, so it is in place if the run starts during that call.
  if (!GUIPanels::instance->isPanelActive(GUIPANEL::UiCanvas_GameOver)) return;
  Analytics::Instance->gameStartedFrom = "free_run";
  tell(GUIPANEL::UiCanvas_GameOver, "RestartRunClicked", textAndFlag(event.arg));
}

void startCountdown(const Event&) {
  if (!LevelController::instance) return;
  LevelController::instance->StartMultiplayer();
  // The screen may be missing; the countdown has been started by then and does not depend on it.
  // The button is switched off after the start so that it is not offered again.
  if (const auto display = GUIPanels::instance->GetInstance<UiCanvas_GamePlay>()) display->StartButtonSetEnabled(false);
}

void useBoost(const Event&) {
  const engine::Ref<LevelController> level = LevelController::instance;
  // The skills may be missing even if there is a level, so both are checked.
  if (level && level->playerSkills) level->playerSkills->RequestSkillUse(0, false);
}

void showFireworks(const Event&) {
  // The effect appears where the player is, not at the object that sent the event.
  if (const engine::Ref<LevelController> level = LevelController::instance)
    level->PlayEffect(ResLoad::EffectTemplates::Effect_Finishline_Fireworks, Gval::playerTransform->position());
}

// --- the menu

void openPanel(const Event& event) {
  // The argument names the screen. If it cannot be read, the log gets the event, the quoted text
  // and the path of the sender, which together lead to the button that was set up wrongly.
  const std::optional<GUIPANEL> screen = engine::parse<GUIPANEL>(event.arg);
  if (!screen) {
    Log::WriteError("Int parse failed " + engine::nameOf(event.id) + " " + ToStringQuoted(event.arg) + " instance " +
                    Tools::getFullPath(event.sender));
    return;
  }
  // Another press while the screen is loading would open it twice, and a prize would be given twice.
  if (GUIPanels::instance->ongoingPanelLoad == *screen && GUIPanels::instance->loadingPanelsCount() == 1) return;
  // The tab of the open screen would only fade it out and in again.
  const auto open = GUIPanels::instance->GetLatestPanel();
  // The press is dropped only if nothing is changing. While the screen is closing, the press opens
  // it again. While some screen is loading, the press also counts, since the open screen may soon
  // be covered.
  if (open && open->panelType == *screen && !open->isClosing() && !GUIPanels::instance->loadingPanelsCount()) return;
  // A reference, so the assignment below changes the value in Analytics. It fills in an origin
  // only where none is set: "free_run" from restartRun, for instance, is kept.
  std::string& from = Analytics::Instance->gameStartedFrom;
  if (from.empty()) from = "main_menu";
  GUIPanels::instance->ShowGuiPanelAsync(*screen);
}

void closePanel(const Event& event) {
  // Closes the screen directly. closeButton below instead calls `closeButton_Clicked` of the
  // screen, which lets the screen decide what its button does.
  if (const std::optional<GUIPANEL> screen = engine::parse<GUIPANEL>(event.arg))
    GUIPanels::instance->CloseGUIPanel(*screen);
  else
    Log::WriteError("Event_ClosePanel int parse failed " + ToStringQuoted(event.arg));
}

// For the close button of a screen. The argument of the event names the screen; otherwise it is the one with the
// button.
void closeButton(const Event& event) {
  // The table gives a plain number, not yet a valid screen, so the range is checked before the
  // cast. Valid numbers go from 1 to COUNT - 1. For "0", a number out of range or unreadable text,
  // the screen is looked for from the sender upwards.
  const std::optional<std::int64_t> number = engine::enumTable<GUIPANEL>().parse(event.arg);
  if (number && *number > 0 && *number < engine::toInt(GUIPANEL::COUNT)) {
    // If the number is valid but its screen is not open, nothing happens. The sender is not tried
    // in that case, as another screen could be closed by mistake.
    if (const auto screen = GUIPanels::instance->GetInstance(static_cast<GUIPANEL>(*number)))
      screen->closeButton_Clicked();
  } else if (!EventHandler::CallCloseButtonFromHierarchy(event.sender)) {
    // Reached when neither the argument nor the sender leads to a screen. The message tells the
    // two kinds of bad argument apart: "0" gives the number itself, "abc" gives the parse failure
    // with the quoted text.
    Log::WriteError("bad panel " +
                    (number ? std::to_string(*number) : "int parse failed " + ToStringQuoted(event.arg)) +
                    " Input.ID " + engine::nameOf(event.id) + " instance " + Tools::getFullPath(event.sender));
  }
}

void changeSelectedRace(const Event& event) {
  const std::optional<std::int32_t> step = Tools::parseInt(event.arg);
  if (!step) return;
  RaceModule& race = *RaceModule::Instance();
  // The argument is a step from the race selected now, not the index of a race.
  race.OffsetRaceIndex(*step);
  // The choice is saved even if the home screen is not open.
  race.RaceRecordPlayerProgress->Save();
  // The screen moves first and is then shown again with the new race. The true result of `tell`
  // means that the screen is open, so the next line can use it without a check.
  if (tell(GUIPANEL::UiCanvas_Home, "MoveIndex", {.integer = *step}))
    GUIPanels::instance->GetInstance(GUIPANEL::UiCanvas_Home)->show();
}

// The settings are not a tab, so the navigation bar is hidden.
void openSettings(const Event&) {
  // The bar is hidden only after the screen has opened. If opening fails, the player keeps the bar
  // and can still move through the menu.
  if (GUIPanels::instance->ShowGUIPanel(GUIPANEL::UiCanvas_Settings)) NavigationBar::SetVisible(false);
}

// Shared by the switches for music and effects. The switch for notifications does not use it and
// saves with the default options.
void saveSettings() { DataHandler::instance->savePlayerData({.disconnectNetwork = true}); }

void toggleMusic(const Event&) {
  DataHandler& data = *DataHandler::instance;
  // The new state comes from the stored one, not from the control. The screen then gets the value
  // read back from the data: if music was on, it is told 0. If the settings are closed, the change
  // is still saved.
  data.setMusicEnabled(!data.isMusicEnabled());
  tell(GUIPANEL::UiCanvas_Settings, "MusicToggled", {.integer = data.isMusicEnabled()});
  saveSettings();
}

void toggleEffects(const Event&) {
  DataHandler& data = *DataHandler::instance;
  data.setEffectSoundsEnabled(!data.isEffectSoundsEnabled());
  tell(GUIPANEL::UiCanvas_Settings, "EffectsToggled", {.integer = data.isEffectSoundsEnabled()});
  saveSettings();
}

void toggleNotifications(const Event&) {
  DataHandler& data = *DataHandler::instance;
  data.setNotificationsEnabled(!data.IsNotificationsEnabled());
  tell(GUIPANEL::UiCanvas_Settings, "NotificationToggled", {.integer = data.IsNotificationsEnabled()});
  data.savePlayerData();
}

void selectLanguage(const Event& event) {
  const auto popup = GUIPanels::instance->GetInstance(GUIPANEL::UiCanvas_Popup);
  // One popup screen serves many purposes, so it may be open without a language list. The event is
  // then ignored, as it is without a popup. The text of the event goes to the list unchanged.
  const auto list = popup ? popup->getComponentInChildren<LanguageSelect>() : nullptr;
  if (list) list->LanguageSelected(event.arg);
}

void showFreeChest(const Event&) {
  GUIPanels::instance->ShowGUIPopupAsync(PopupType::ChestTeaseInfo,
      Loc::getString(Loc::ID::txt_chest_tease),
      Loc::getString(Loc::ID::txt_chest_tease_dsc),
      "",
      {ResLoad::GetImageWithGlobalTypeAsync(GLOBALTYPE::Chest_Mystery)});
}

void showCape(const Event&) {
  // The price of the cape is a time: the seconds that must pass after the first launch. With a
  // price of 86400 and 80000 seconds passed, 6400 are left, or 1 hour, 46 minutes and 40 seconds.
  // At zero or below, the popup says unlocked.
  const std::int32_t secondsLeft = ResLoad::instance->accessoriesAsset->GetAccessoryUnlockPrice(AccessoryType::Cape) -
                                   DataHandler::instance->getSecondsSinceFirstLaunch();
  const std::string state = secondsLeft <= 0 ? Loc::getString(Loc::ID::txt_unlocked)
                                             : Loc::getString(Loc::ID::txt_cape_unlocks_in) +
                                                   Tools::ReturnTimeInHoursMinutesSecondsFormat(secondsLeft);
  GUIPanels::instance->ShowGUIPopupAsync(PopupType::GeneralUnlockInfo,
      Loc::getString(Loc::ID::txt_heroic_cape),
      state + "\n\n" + Loc::getString(Loc::ID::txt_cape_dsc),
      "",
      {ResLoad::GetImageAsync(ResLoad::Images::Challenge_Icon_Glide)});
}

void sayComingSoon(const Event&) { UiCanvas_ShortMessages::Show(Loc::getString(Loc::ID::txt_coming_soon)); }

void tapTrainingBag(const Event& event) {
  const std::optional<std::int32_t> slot = Tools::parseInt(event.arg);
  // Ignored if the argument is not a number or the chest content is not present.
  if (slot && UiContent_TimedChest::instance) UiContent_TimedChest::instance->InteractWithChest(*slot);
}

// Does not check whether the player owns the skin. The caller must do that, as selectSkin does.
void wearSkin(SkinID skin) {
  // Call this first, because the screen still needs to know which skin was worn before.
  tell(GUIPANEL::UiCanvas_Skins, "Select", {.integer = engine::toInt(skin)});
  PlayerProgress::SkinsPlayerProgress& skins = *PlayerProgressModule::instance()->skinsProgress;
  skins.value.equipped = skin;
  // The alert is removed together with the change, so that one save covers both. The button is
  // refreshed afterwards and so finds the new state.
  skins.value.KillAlert(skin);
  skins.Save();
  ToSkinButton::Refresh();

  DataHandler& data = *DataHandler::instance;
  // A skin selects a character only if a character has exactly the same name. For other skins the
  // selected character stays as it was, and the player object below is built again with that one.
  if (const auto character = engine::parse<Character>(engine::nameOf(skin))) data.setSelectedCharacter(*character);
  LevelController::InstantiatePlayer(data.SelectedCharacter(), AccessoryType::COUNT, true, CharacterType::Player);
  // Comes after the skin and the character are stored, so the characters in the menu are reset
  // with the new choice. Without a menu camera or its controller this step is left out.
  if (const auto menu = MainMenuCamera::instance; menu && menu->MenuCharacterController)
    menu->MenuCharacterController->ResetCharacters(false);

  // Picks one of the equip sounds by number, so the clips from 01 to 05 must follow each other
  // without gaps in the enum. The + 1 lets the last one be picked too, for a range that leaves out
  // its upper end.
  const int sound = engine::Random::range(int{engine::toInt(AudioEffectClips::SFX_Mb_Equip_Skin_01)},
      engine::toInt(AudioEffectClips::SFX_Mb_Equip_Skin_05) + 1);
  AudioSystem::instance->playEffectClip(static_cast<AudioEffectClips>(sound), false);
}

// Puts on the skin if the player owns it, otherwise tells how to get it.
void selectSkin(const Event& event) {
  // Unreadable text becomes -1 and so fails the same range check as a wrong number. The check must
  // come before the cast, because the lookups below expect a real skin.
  const std::int32_t number = Tools::parseInt(event.arg).value_or(-1);
  if (number < 0 || number >= engine::toInt(SkinID::COUNT)) return;
  const auto skin = static_cast<SkinID>(number);
  const PlayerProgressModule& progress = *PlayerProgressModule::instance();
  // A level above 0 means that the player owns the skin.
  if (progress.skinsProgress->value.Get(skin).level > 0) return wearSkin(skin);

  const SkinStyle style = progress.skinsAsset->GetSkinStyleBySkinID(skin);
  // A skin with no way to obtain it has nothing to explain, so no screen opens.
  if (style.obtainBy == ObtainBy::NONE) return;
  // The screen receives these values as a list without names, so their order has to match the
  // order in which it reads them.
  GUIPanels::instance->ShowGuiPanelAsync(GUIPANEL::UiCanvas_SkinObtainBy,
      {style.display, style.sprite, style.obtainBy, progress.skinsAsset->GetObtainInfo(style.obtainBy).detail});
}

void nextReward(const Event&) {
  // Stops at the first open screen, so one press moves a single reward on even if two of these
  // screens are open. Rows in `screenEvents` would reach both, which is why this event has its own
  // function.
  for (const GUIPANEL screen :
      {GUIPANEL::UiCanvas_GetGadget, GUIPANEL::UiCanvas_GetCurrency, GUIPANEL::UiCanvas_GetStat})
    if (tell(screen, "NextItem")) return;
}

// These two events have no effect any more. Their handlers only report buttons with wrong arguments.
void checkMenuCharacter(const Event& event) {
  // One comma at most is accepted: "a,b" passes, "a,b,c" is reported.
  if (std::ranges::count(event.arg, ',') > 1) Log::WriteError("Invalid arguments " + ToStringQuoted(event.arg));
}

void checkCustomizationChoice(const Event& event) {
  // Without a comma, `find` returns a huge number; `min` turns it into the length of the text. The
  // same limit below keeps `substr` from throwing. "3,7" gives the parts "3" and "7", "1,2,9"
  // gives "1" and "2", and "5" gives "5" and an empty part, which is reported.
  const std::size_t comma = std::min(event.arg.find(','), event.arg.size());
  const std::string_view second = std::string_view(event.arg).substr(std::min(comma + 1, event.arg.size()));
  for (const std::string_view part : {std::string_view(event.arg).substr(0, comma), second.substr(0, second.find(','))})
    if (!Tools::parseInt(part)) Log::WriteError("int.TryParse failed");
}

// --- the screen for age and consent

void tellAgeGate(std::string_view operation) {
  // This screen is held by Main and not by GUIPanels, so `tell` cannot reach it. If it does not
  // exist, the event has no effect.
  if (engine::Object* const gate = Main::instance->ageGate.untyped()) callOperation(*gate, operation, {});
}

void watchAd(AdPlacement placement) { MainBase::instance->WatchAd(placement, AdType::video, "", false); }

// --- the table

struct GameEvent {
  ID id;
  // A plain function pointer, so the lambdas in the table must not capture anything. It returns
  // nothing: an event from this table counts as run even if its function decided to do nothing.
  void (*handler)(const Event& event);
};

// clang-format off
constexpr GameEvent gameEvents[] = {
    {ID::Button_GoToRace,                   goToRace},
    {ID::Button_Menu_Multiplayer,           startRace},
    {ID::Button_StartGame,                  startGame},
    {ID::Button_Menu,                       backToMenu},
    {ID::Button_BackToMenu,                 [](const Event&) { Main::instance->loadMenu("", GAMESTATE::MainMenu); }},
    {ID::Button_ShowPauseMenu,              [](const Event&) { pauseWith(GUIPANEL::UiCanvas_PauseMenu); }},
    {ID::Button_QuitRaceConfirmation,       [](const Event&) { pauseWith(GUIPANEL::UiCanvas_QuitRaceConfirmation); }},
    {ID::Button_GiveUp,                     giveUp},
    {ID::Button_RestartRunClicked,          restartRun},
    {ID::Button_RaceFinished_QuitRun,       [](const Event&) { UiCanvas_QuitRaceConfirmation::QuitRun(); }},
    {ID::Button_MultiplayerStartPrepared,   startCountdown},
    {ID::Button_PowerUp_Use,                useBoost},
    {ID::Effect_FinisLine,                  showFireworks},

    {ID::Event_OpenPanel,                   openPanel},
    {ID::Event_ClosePanel,                  closePanel},
    {ID::Button_ClosePanel,                 [](const Event& event) { EventHandler::Button_ClosePanel(event.sender); }},
    {ID::Button_Panel_CloseButton_Clicked,  closeButton},
    {ID::Button_ChangeSelectedRace,         changeSelectedRace},
    {ID::Button_ShowFreeMysteryChestPopup,  showFreeChest},
    {ID::Button_Unlock_Cape,                showCape},
    {ID::Button_TimedChestClicked,          tapTrainingBag},
    {ID::Button_SelectSkin,                 selectSkin},
    {ID::Button_GadgetRedirect,             sayComingSoon},
    {ID::Button_GetReward_Next,             nextReward},
    {ID::Event_MainMenuCharacterClicked,    checkMenuCharacter},
    {ID::Button_CharacterCustomizationChoiceButton, checkCustomizationChoice},

    {ID::Button_Settings,                   openSettings},
    {ID::Button_ToggleMusic,                toggleMusic},
    {ID::Button_ToggleEffects,              toggleEffects},
    {ID::Button_ToggleNotifications,        toggleNotifications},
    {ID::Button_SelectLanguage,             selectLanguage},

    {ID::Button_AgeGate_Play,               [](const Event&) { tellAgeGate("PlayClicked"); }},
    {ID::Button_AgeGate_Accept,             [](const Event&) { tellAgeGate("AcceptClicked"); }},
    {ID::Button_AgeGate_Deny,               [](const Event&) { tellAgeGate("DenyClicked"); }},

    {ID::Button_WatchAd_DoubleReward,       [](const Event&) { watchAd(AdPlacement::doubleReward); }},
    {ID::Button_WatchAd_Qualify,            [](const Event&) { watchAd(AdPlacement::qualify); }},
    {ID::Button_CloseApplication,           [](const Event&) { MainBase::quit(); }},
    {ID::Button_ErrorMsgButton_Clicked,     [](const Event&) { MainBase::instance->ErrorMessageButtonClicked(); }},
};
// clang-format on

// Buttons may send these events, but they have no effect.
constexpr ID withoutEffect[] = {
    // Events of former menus.
    ID::Event_FixMissionAsset,
    ID::Event_MissionCompletePanelClicked,
    ID::Button_MissionPanelClose,
    ID::Button_MissionCompleted,
    ID::Event_SkipBriefingAppear,
    ID::Event_ChangeStampCardVisibility,
    ID::Button_TryToDoRepairs,
    ID::Button_Chests,
    ID::Button_CloseJournal,
    ID::Button_FreeChest,
    ID::Button_BuyChest,
    ID::Button_OpenNowChest,
    ID::Button_ChangeJournalPage,
    ID::Event_Mission_Collectable_Tutorial,
    ID::Event_Mission_Letter_Tutorial,
    ID::Button_BuyResources,
    ID::Button_Joural_MissionClicked,
    ID::Event_ComicIntroPanelClicked,
    ID::Button_CancelDailyMission,
    ID::Event_Mission_StuntTutorial,
    ID::Button_SpinWheelOfFortune,
    ID::Button_Multiply_MP_Coins,
    ID::Button_Skip_MP_RewardsAnims,
    ID::Button_Show_CharacterCustomizationGUI,
    ID::Button_CharacterCustomizationSlotButton,
    ID::Button_CloseCustomizationType,
    ID::Button_ShowNicknameSelection,
    ID::Button_ChangeNickname,
    ID::Button_CharacterCustomizationUnlockButton,
    ID::Button_CharacterCustomizationNextSlotButton,
};

}  // namespace

// Fills the slots in three passes, one for each table. A later pass replaces an earlier one, so an
// id belongs in one table only. Events found in no table are not touched here.
void EventHandler::SetHandlers() {
  // The array has LAST entries and the access is not checked, so an id in the tables must be lower
  // than LAST.
  const auto place = [this](ID id) -> DBehaviour& { return handlers[static_cast<std::size_t>(id)]; };
  // One function serves all rows of `screenEvents`: it captures nothing and finds its rows by the
  // id it is called with. Setting it twice for an id with two rows therefore changes nothing.
  const auto tellScreens = [](ID id, const std::string& arg, engine::Ref<engine::SceneObject>) {
    // `|=` calls `tell` for every matching row, where `||` could stop at the first open screen.
    // For Button_SelectGadget with only UiCanvas_GadgetSelect open, the first row gives false, the
    // second true, and the result is true.
    bool isHeard = false;
    for (const ScreenEvent& event : screenEvents)
      if (event.id == id) isHeard |= tell(event.screen, event.operation, textAndFlag(arg));
    return isHeard;
  };
  for (const ScreenEvent& event : screenEvents) place(event.id) = tellScreens;
  for (const GameEvent& event : gameEvents)
    place(event.id) = [handler = event.handler](
                          ID id, const std::string& arg, engine::Ref<engine::SceneObject> sender) {
      // The Event is built for this call alone and refers to `arg`, so it must not outlive the
      // call.
      handler({id, arg, sender});
      // True even if the function returned early, for example for a locked race, so the event
      // still counts as run.
      return true;
    };
  // These events need a real handler that returns true. With an empty slot they would count as
  // events without a handler.
  for (const ID id : withoutEffect)
    place(id) = [](ID, const std::string&, engine::Ref<engine::SceneObject>) { return true; };
}
