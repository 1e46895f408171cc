/*
 * Widgets and console commands lead to the same functions. init connects the widgets and opens the
 * console on this panel, which offers its functions through commands(). The tables from tunings()
 * and counts() tie each number field to the value or function behind it. Tuning values live in the
 * shared DebugAsset, and show() copies them into the widgets. For a race, OnLevelIndexChange sets
 * raceIndex and raceID together, and PlayOnSelectedLevel starts what they name.
 */
#include "engine/base/Registration.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Controls.hpp"
#include "game/devtools/debug/AbTestOverrider.hpp"
#include "game/devtools/debug/CommandConsoleWindow.hpp"
#include "game/devtools/preview/ModelPreviewSceneController.hpp"
#include "game/framework/config/DebugAsset.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/meta/progress/EventsGameModule.hpp"
#include "game/meta/progress/GadgetProgressModule.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/screens/home/NavigationBar.hpp"
#include "game/meta/tables/VictoryRoadAsset.hpp"
#include "game/services/ads/AdToWatch.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/ui/events/EventHandlerBase.hpp"
#include "game/ui/menus/UIController.hpp"
#include "game/ui/race/RaceIndexHelper.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/util/Tools.hpp"
#include "game/util/text/ValueText.hpp"

// The developers' screen: tuning, the player's possessions, a start of any race, the A/B-test group, and a console for
// the same things. The settings screen leads here if the feature switch `debug_window` is on.
class UiCanvas_Debug : public GUIPanel, public CommandTarget {
public:
  // The names of these enumerators are data: commands() passes them on as text, to be compared in
  // UnlockGadgets or added to a chest's id. Renaming one changes what the command does.
  ENUM_IN_CLASS(GadgetCode, std::uint8_t, LOCK_ALL, ALL_LV_MIN, ALL_LV_MAX)
  ENUM_IN_CLASS(BagRarity, std::uint8_t, COMMON, RARE, EPIC, LEGENDARY)

  void init(const PanelArgs&, const LinkedLoads&) override;
  void show() override;
  void closing() override;
  std::vector<Command> commands() override;

  // --- for the template's buttons
  void UnlockAllSkins();
  void UnlockGadgets(std::string code);
  void GiveChest(std::string chest);
  void TestAdvertisement() { Main::instance->WatchAd(AdPlacement::None, AdType::video, "", false); }
  void OpenModelPreview() { ModelPreviewSceneController::Open(); }

  // clang-format off
  FIELDS(maxStamineIF, startStamineIF, drainRateIF, boostMultiplierIF, comboDurationIF, likeCountIF, trophyCountField,
         goldCountField, ticketCountField, postRaceLikesField, altCalculationToggle, debugEnableToggle, AbTestDropdown,
         startLevelButton, levelIndex, console)
  // clang-format on

private:
  using Field = engine::Ref<engine::InputField>;
  // Ties a field to a member of DebugAsset. The member pointer names no particular asset;
  // debugValues() supplies it at each use.
  struct Tuning {
    Field field;
    float DebugAsset::*value;
  };
  // A whole number that a field and a console command set through the same function.
  struct Count {
    const char* command;
    Field field;
    // A plain function without a panel, so listeners and commands can simply copy the pointer.
    void (*set)(std::int32_t);
    bool warns;  // logs a text that is not a number
  };

  std::vector<Tuning> tunings() const;
  std::vector<Count> counts() const;
  void listenToFields();
  void offerAbTestGroups();
  void OnLevelIndexChange(std::optional<std::int32_t> number);
  bool PlayOnSelectedLevel();

  Field maxStamineIF, startStamineIF, drainRateIF, boostMultiplierIF, comboDurationIF;
  Field likeCountIF, trophyCountField, goldCountField, ticketCountField, postRaceLikesField;
  engine::Ref<engine::Toggle> altCalculationToggle, debugEnableToggle;
  engine::Ref<engine::Dropdown> AbTestDropdown;
  engine::Ref<engine::Button> startLevelButton;
  Field levelIndex;
  engine::Ref<CommandConsoleWindow> console;

  // The chosen race: its number on the victory road, and its id, which is empty if there is no such race.
  std::int32_t raceIndex = 0;
  std::string raceID;
};

COMPONENT(UiCanvas_Debug, GUIPanel);
OPERATION(UiCanvas_Debug, UnlockAllSkins);
OPERATION(UiCanvas_Debug, UnlockGadgets);
OPERATION(UiCanvas_Debug, GiveChest);
OPERATION(UiCanvas_Debug, TestAdvertisement);
OPERATION(UiCanvas_Debug, OpenModelPreview);

namespace {

// Looks the asset up at each call, so ResLoad::instance must exist before any tuning widget is
// used or shown.
DebugAsset& debugValues() { return *ResLoad::instance->debugAsset; }

void CalculationChange(bool on) { debugValues().isAltCalculation = on; }
void DebugChange(bool on) { debugValues().isDebug = on; }

// Likes and trophies are saved only with the next change that the game makes.
void LikeCountChange(std::int32_t likes) {
  PlayerProgressModule::instance()->resources->value.Set("LIKE", likes);
  UIController::instance->UpdateLikesText();
}

void ChangeVictoryRoadPoints(std::int32_t trophies) {
  PlayerProgressModule::instance()->victoryRoadPlayerProgress->value.SetTrophies(trophies);
}

void ChangeGold(std::int32_t gold) {
  PlayerProgressModule::instance()->resources->value.Set("GOLD", gold);
  // Likes are kept in the same `resources`, so this also saves likes that were set before.
  PlayerProgressModule::instance()->resources->Save();
  UIController::instance->UpdateCoinsText();
}

void ChangeTicket(std::int32_t tickets) {
  EventsGameModule::Instance()->SetTickets(tickets);
  UIController::instance->UpdateTicketText();
}

// The next home screen counts them up, as after a race.
void SetRaceLikes(std::int32_t likes) {
  RaceModule::Instance()->likesCurrent = likes;
  RaceModule::Instance()->IsDebugLikesCurrent = true;
}

}  // namespace

// listenToFields and show both go through this table, so a new tuning field needs only one more
// row besides its declaration and its entry in FIELDS.
std::vector<UiCanvas_Debug::Tuning> UiCanvas_Debug::tunings() const {
  return {{maxStamineIF, &DebugAsset::maxStamina},
      {startStamineIF, &DebugAsset::startStamina},
      {drainRateIF, &DebugAsset::drainRate},
      {boostMultiplierIF, &DebugAsset::boostMultiplier},
      {comboDurationIF, &DebugAsset::comboDuration}};
}

// Each row gives its field a listener and the console a command: "Gold 500" calls ChangeGold(500),
// as does 500 typed in the field. `warns` matters only for the field, since the console reports
// bad arguments itself.
std::vector<UiCanvas_Debug::Count> UiCanvas_Debug::counts() const {
  return {{"Gold", goldCountField, ChangeGold, true},
      {"Likes", likeCountIF, LikeCountChange, false},
      {"RaceLikes", postRaceLikesField, SetRaceLikes, false},
      {"Tickets", ticketCountField, ChangeTicket, true},
      {"Trophies", trophyCountField, ChangeVictoryRoadPoints, true}};
}

void UiCanvas_Debug::init(const PanelArgs&, const LinkedLoads&) {
  listenToFields();
  altCalculationToggle->changed.listen(this, CalculationChange);
  debugEnableToggle->changed.listen(this, DebugChange);
  startLevelButton->clicked.listen(this, [this] { PlayOnSelectedLevel(); });
  // Brings the button in line with the empty choice, which counts as number 0, before anything is
  // typed.
  OnLevelIndexChange(std::nullopt);
  offerAbTestGroups();
  // This calls commands() at once, which reads the fields through counts(). Several commands keep
  // `this`, so they must not run after the panel is gone.
  console->OpenConsole(*this);
}

void UiCanvas_Debug::listenToFields() {
  // The listener copies the member pointer, because the table is a temporary that ends with the
  // loop.
  for (const Tuning& tuning : tunings())
    tuning.field->endEdit.listen(this, [value = tuning.value](std::string_view text) {
      // Other text leaves the value unchanged.
      if (const std::optional<float> number = Tools::parseFloat(text)) debugValues().*value = *number;
    });
  // Copies the whole row into the listener, for the same reason as above.
  for (const Count& count : counts())
    count.field->endEdit.listen(this, [count](std::string_view text) {
      if (const std::optional<std::int32_t> number = Tools::parseInt(text))
        count.set(*number);
      else if (count.warns)
        Log::WriteWarning("Invalid input for trophy count field");
    });
  // Listens to every change, not only to the end of the editing: the button must be enabled before the press on it,
  // which would end the editing.
  levelIndex->changed.listen(this, [this](std::string_view text) { OnLevelIndexChange(Tools::parseInt(text)); });
}

void UiCanvas_Debug::offerAbTestGroups() {
  std::vector<std::string> options;
  for (const auto& group : ResLoad::instance->GeneralConfigs->GetAbTestGroups()) options.push_back(group.groupName);
  // Taken before "Control" is added, so it is the index of that last option. With two groups the
  // options are 0, 1 and 2 for Control.
  const int control = static_cast<int>(options.size());
  options.push_back("Control");
  AbTestDropdown->setOptions(std::move(options));
  const int present = ResLoad::instance->AbTestGroupIndex;
  // A present index of -1 means no group and is shown as Control. The listener is added only
  // afterwards, so showing the present group stores no override.
  AbTestDropdown->setValueSilently(present == -1 ? control : present);
  AbTestDropdown->changed.listen(this, [](int index) {
    // Stores the index of the option as it is: with two groups, Control is stored as 2, which
    // differs from the -1 for no forced group. It is stored first because ApplyAbTests is not
    // given the index.
    AbTestOverrider::SetValue(index);
    ResLoad::instance->ApplyAbTests();
  });
}

void UiCanvas_Debug::show() {
  // Set silently, as an event would only write back the value just read. The fields from counts()
  // are not refilled and keep their text.
  for (const Tuning& tuning : tunings()) tuning.field->setTextSilently(toText(debugValues().*tuning.value));
  altCalculationToggle->setOnSilently(debugValues().isAltCalculation);
  debugEnableToggle->setOnSilently(debugValues().isDebug);
}

void UiCanvas_Debug::closing() {
  if (Main::instance->waitingAgeGate) Main::instance->CloseConsentScreen();
}

std::vector<Command> UiCanvas_Debug::commands() {
  std::vector<Command> all;
  // The type of `set` makes the one parameter an int, so the console lists, for example, "Gold <n
  // : int>".
  for (const Count& count : counts()) all.push_back({count.command, {"n"}, count.set});
  all.push_back({"Skins", {}, [this] { UnlockAllSkins(); }});
  // With an enumeration as parameter, the console accepts its names in upper or lower case and
  // lists them after a wrong one. nameOf restores the exact spelling that UnlockGadgets compares
  // with.
  all.push_back({"Gadgets", {"code"}, [this](GadgetCode code) { UnlockGadgets(engine::nameOf(code)); }});
  // "Bag epic" gives the chest RUN_TRAINING_BAG_EPIC.
  all.push_back({"Bag", {"rarity"}, [this](BagRarity bag) { GiveChest("RUN_TRAINING_BAG_" + engine::nameOf(bag)); }});
  // The return type must be written out, since the lambda returns both nullopt and a text.
  all.push_back({"Race", {"n"}, [this](std::int32_t number) -> Command::Refusal {
                   // The same step as typing in the field, so it also updates the start button,
                   // although the field keeps its text.
                   OnLevelIndexChange(number);
                   // An empty id is refused before the search. The second test covers an id from
                   // the victory road that the RaceModule does not have.
                   if (!raceID.empty() && PlayOnSelectedLevel()) return std::nullopt;
                   return "There is no race " + std::to_string(number);
                 }});
  all.push_back({"Preview", {}, [this] { OpenModelPreview(); }});
  return all;
}

// --- gifts

void UiCanvas_Debug::UnlockAllSkins() {
  PlayerProgressModule::instance()->UnlockAllSkins();
  PlayerProgressModule::instance()->skinsProgress->Save();
}

// The comparison is exact, and an unknown code does nothing.
void UiCanvas_Debug::UnlockGadgets(std::string code) {
  GadgetProgressModule& gadgets = *GadgetProgressModule::instance();
  if (code == "LOCK_ALL") gadgets.GadgetLockAll();
  if (code == "ALL_LV_MIN") gadgets.GadgetAllLvMin();
  if (code == "ALL_LV_MAX") gadgets.GadgetAllLvMax();
}

void UiCanvas_Debug::GiveChest(std::string chest) {
  // The rewards are fetched here and handed to the panel together with the chest's name.
  const std::vector<Reward> rewards = PlayerProgressModule::instance()->GetChestRewards(chest);
  GUIPanels::instance->ShowGuiPanelAsync(GUIPANEL::UiCanvas_GetChest, {chest, rewards});
}

// --- any race

void UiCanvas_Debug::OnLevelIndexChange(std::optional<std::int32_t> number) {
  // Text that is not a number arrives as nullopt and counts as 0.
  raceIndex = number.value_or(0);
  // An empty id means that there is no such race. The button and the "Race" command both depend on
  // it.
  raceID = PlayerProgressModule::instance()->VictoryRoadAsset()->GetRaceUnlocked(raceIndex);
  startLevelButton->setEnabled(!raceID.empty());
  startLevelButton->getComponent<engine::CanvasGroup>()->setAlpha(raceID.empty() ? 0.3f : 1);
}

// Unlike the button of the home screen, this shows no guide and does not count the start.
bool UiCanvas_Debug::PlayOnSelectedLevel() {
  RaceModule& race = *RaceModule::Instance();
  // The number on the victory road is not the index in the RaceModule, so the race is searched by
  // its id. If the id is at index 2, the loop stops there; if it is nowhere, `index` ends at
  // RacesCount().
  std::int32_t index = 0;
  while (index < race.RacesCount() && race.GetRace(index).raceID != raceID) ++index;
  if (index == race.RacesCount()) {
    Log::WriteWarning("Race asset has data for raceID: " + raceID);
    // Nothing has been changed yet, so the current race stays as it was. The "Race" command turns
    // this into its refusal; the button ignores it.
    return false;
  }
  race.Flush();  // otherwise the last race would continue, with its round and its likes
  race.SetRaceIndex(index);
  // This takes the number on the victory road, not the `index` found above.
  RaceIndexHelper::debugIndex = raceIndex;
  Analytics::Instance->gameStartedFrom = "main_menu";
  Main::instance->RuntimeStatisticsValues->ClearCurrentMultiplayerStatistics(true);
  // Raises the event of the game's start button, with the play mode as a number in text form. All
  // the race's data must be set before this.
  EventHandlerBase::_instance->DefaultBehaviour(
      Quennet::Input::ID::Button_StartGame, std::to_string(engine::toInt(PLAYMODE::multiplayer)));
  NavigationBar::SetVisible(false);
  return true;
}
