/*
 * Fills a screen with the league, the race number, the player's power and the gadgets up to the
 * present league, and hands choices and upgrades to the gadget collection. Opening it already
 * equips a gadget that the player owns and dresses the menu's hero with it, through Rebuild. The
 * show method picks the tutorial step that fits the saved state, and it runs again after a choice,
 * so that progress made in the collection moves the pointer on. Closing takes the gadget off the
 * hero again, unless a game is starting.
 */
#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/RectTransform.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/meta/progress/GadgetProgressModule.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/TutorialPlayerProgressModule.hpp"
#include "game/meta/screens/gadgets/UiContent_GadgetCollection.hpp"
#include "game/meta/screens/home/NavigationBar.hpp"
#include "game/meta/screens/home/Teacher.hpp"
#include "game/meta/tables/SpriteCatalogues.hpp"
#include "game/presentation/cameras/CameraController.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/text/TextIds.hpp"
#include "game/ui/tutorials/InvertMasker.hpp"
#include "game/util/Tools.hpp"
#include "game/util/text/NumberText.hpp"

using Quennet::Input::ID;

// The choice of a gadget before a race: tapping a card equips its gadget. The tutorials about gadgets take place here.
class UiCanvas_GadgetSelect : public GUIPanel {
public:
  void init(const PanelArgs&, const LinkedLoads&) override {
    const PlayerProgressModule& progress = *PlayerProgressModule::instance();
    const auto league = static_cast<std::size_t>(progress.GetCurrentVictoryRoadLeague());
    // Turns an index into the number on the label: index 4 is shown as 5.
    const std::int32_t racesUnlocked = progress.GetRaceIndexInVictoryRoad(false) + 1;
    // The league's enum value is the index here, so the table needs its pictures in the order of
    // the enum.
    leagueIcon->setOverrideSprite(victoryRoadTierSpritesAsset->tiers.at(league));
    raceIndexText->setText(
        Tools::StringFormat(Loc::getString(Loc::ID::txt_race_number_caps), {std::to_string(racesUnlocked)}));
    power->setText(NumberText::grouped(progress.stats->value.Power()));
    uiContent_GadgetCollection->Rebuild(progress.GetCurrentRaceID(), true, true);
    CameraController::instance->ActivateMenuSkinCamera();
    NavigationBar::SetVisible(false);
  }

  // Also called after every choice and upgrade, so that a tutorial can go on.
  void show() override {
    // The order matters: the race button is lit for an upgraded gadget before the other lessons
    // are looked at, and the skateboard's card only while another gadget is equipped.
    if (TutorialPlayerProgressModule::Instance()->IsActive(TutorialType::PlayUpgradedGadget))
      focusRaceButton(TutorialType::PlayUpgradedGadget, 0);
    else if (Teacher::IsUpgradeGadgetTutorial())
      focusUpgradeButton();
    else if (Teacher::IsPlaySkateBoardTutorial() && hasSkateboardEquipped())
      focusRaceButton(TutorialType::SelectSkateboard, 2);
    else if (Teacher::IsPlaySkateBoardTutorial())
      focusSkateboard();
  }

  void closing() override {
    if (!Main::instance->GameStarting) UiContent_GadgetCollection::DressHero("");
    // The lesson counts as done only when the player leaves with the skateboard equipped;
    // otherwise its state is left as it is.
    if (!Teacher::IsPlaySkateBoardTutorial() || !hasSkateboardEquipped()) return;
    TutorialPlayerProgressModule::Instance()->SetState(TutorialType::SelectSkateboard, TutorialState::Completed);
    TutorialPlayerProgressModule::Instance()->Save();
  }

  void ChangeItem(std::string gadgetId) {
    uiContent_GadgetCollection->ChangeItem(std::move(gadgetId), true);
    show();
  }
  void ShowPopUp() { uiContent_GadgetCollection->ShowPopUp(); }
  // Leaves out show(): the panel with the result calls it when it closes, so the tutorial goes on
  // only then.
  void UpgradeGadget() { uiContent_GadgetCollection->UpgradeGadget(); }

  // clang-format off
  FIELDS(xPadding, victoryRoadTierSpritesAsset, raceIndexText, power, leagueIcon, raceButton, tutorialUpgradeMask,
      uiContent_GadgetCollection)
  // clang-format on

private:
  static bool hasSkateboardEquipped() {
    return GadgetProgressModule::instance()->EquippedOrFirstOwn() == GadgetConfigValue::SKATEBOARD_ID;
  }

  void focus(engine::Ref<engine::RectTransform> control,
      engine::Ref<engine::RectTransform> lit,
      ID event,
      TutorialType lesson,
      std::int32_t step) {
    // Keeps the player from scrolling the control away; SnapToGadget still works, because it moves
    // the grid itself.
    uiContent_GadgetCollection->DisableScrolling();
    Teacher::PointAt(control, event, lesson, step);
    if (InvertMasker::Instance) InvertMasker::Instance->SetTarget(lit);
  }

  void focusRaceButton(TutorialType lesson, std::int32_t step) {
    focus(raceButton, raceButton, ID::Button_Menu_Multiplayer, lesson, step);
    if (Teacher::Instance) Teacher::Instance->HideText();
  }

  void focusUpgradeButton() {
    const auto button = uiContent_GadgetCollection->UpgradeButton();
    focus(button, tutorialUpgradeMask, ID::Button_Show_GadgetPopup, TutorialType::UpgradeGadget, 1);
  }

  void focusSkateboard() {
    UiContent_GadgetCollection& view = *uiContent_GadgetCollection;
    const auto card = view.GetCellRectTransform(GadgetConfigValue::SKATEBOARD_ID);
    view.SnapToGadget(std::string(GadgetConfigValue::SKATEBOARD_ID), true, xPadding);
    // The viewport is lit instead of the card, because the card moves when the scrolling takes
    // effect three frames later.
    focus(card, view.Viewport(), ID::Button_SelectGadget, TutorialType::SelectSkateboard, 1);
  }

  float xPadding = 20;
  engine::Asset<VictoryRoadTierSpritesAsset> victoryRoadTierSpritesAsset;
  engine::Ref<engine::Label> raceIndexText, power;
  engine::Ref<engine::Image> leagueIcon;
  engine::Ref<engine::RectTransform> raceButton, tutorialUpgradeMask;
  engine::Ref<UiContent_GadgetCollection> uiContent_GadgetCollection;
};

COMPONENT(UiCanvas_GadgetSelect, GUIPanel);
OPERATION(UiCanvas_GadgetSelect, ChangeItem);
OPERATION(UiCanvas_GadgetSelect, ShowPopUp);
OPERATION(UiCanvas_GadgetSelect, UpgradeGadget);
