/*
 * Builds the cards, shows and equips gadgets, and buys upgrades. Rebuild creates a card for each
 * gadget that passes the league filter and then calls ChangeItem, through which every change of
 * the shown gadget runs. ChangeItem takes a fresh snapshot into `shown`; the highlight, the
 * details, the two dialogs and the purchase read that snapshot and not the saved progress, so it
 * must be renewed whenever the progress of the shown gadget changes. UpgradeGadget does so by
 * calling ChangeItem again after it has saved the new level and the lower gold.
 */
#include "game/meta/screens/gadgets/UiContent_GadgetCollection.hpp"

#include "engine/base/Registration.hpp"
#include "engine/time/Routine.hpp"
#include "engine/ui/Controls.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Layout.hpp"
#include "engine/ui/RectTransform.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/meta/progress/GadgetProgressModule.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/TutorialPlayerProgressModule.hpp"
#include "game/meta/screens/gadgets/UiCanvas_GadgetsUpgraded.hpp"
#include "game/meta/screens/gadgets/UiContent_GadgetCell.hpp"
#include "game/meta/screens/home/NavigationBar.hpp"
#include "game/meta/screens/home/Teacher.hpp"
#include "game/meta/tables/SpriteCatalogues.hpp"
#include "game/meta/tables/VictoryRoadAsset.hpp"
#include "game/opponents/race/RacesAsset.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/ui/cells/BoostRows.hpp"
#include "game/ui/menus/MainMenuCamera.hpp"
#include "game/ui/menus/MenuCharController.hpp"
#include "game/ui/menus/UIController.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/text/TextIds.hpp"
#include "game/util/Tools.hpp"
#include "game/util/scene/SceneTools.hpp"
#include "game/util/text/NumberText.hpp"
#include "game/util/text/ValueText.hpp"

#include <algorithm>

COMPONENT(UiContent_GadgetCollection, engine::Behaviour);

namespace {

bool canPayFor(const GadgetStanding& standing) {
  return PlayerProgressModule::instance()->resources->value.coins() >= standing.toLevel.goldToLevelUp;
}

// Moves a card in the layout only; `cards` keeps its order. Run over the cards A, B and C with A
// and C recommended, it gives C, A, B, because each recommended card goes in front of the one
// before. Locked cards keep their order at the end.
void RearrangeCard(UiContent_GadgetCell& card) {
  if (card.isRecommended)
    card.transform().setAsFirstSibling();
  else if (card.isLocked)
    card.transform().setAsLastSibling();
}

void showBoost(UiContent_BoostGroup& row, const GadgetStanding::Boost& boost, bool withGrowth) {
  row.SetVisible(boost.isGiven);
  row.SetBoost(toText(boost.now) + "%");
  row.SetGrowth(withGrowth ? "+" + toText(boost.growth) + "%" : "");
}

}  // namespace

// --- the cards

void UiContent_GadgetCollection::Rebuild(std::string_view raceID, bool onlyOwn, bool tierLimited) {
  Tools::DestroyChildren(&layout->transform());
  cards.clear();
  const GadgetProgressModule& gadgets = *GadgetProgressModule::instance();
  // Without a race id, an empty race stands in, so that no gadget is recommended.
  const RacesAsset::Race race = raceID.empty() ? RacesAsset::Race{} : ResLoad::instance->races->GetRace(raceID);
  const VictoryRoadTier league = PlayerProgressModule::instance()->GetCurrentVictoryRoadLeague();
  for (const GadgetConfigValue& gadget : gadgets.gadgetConfigAsset->values)
    if (!tierLimited || gadget.tierUnlock <= league)
      InstantiateCell(
          GadgetStanding::GetValues(gadget.iD), std::ranges::count(race.GadgetRecommendations(), gadget.iD) > 0);

  ChangeItem(gadgets.EquippedOrFirstOwn(), onlyOwn);
  for (const auto card : cards) RearrangeCard(*card);
}

void UiContent_GadgetCollection::InstantiateCell(const GadgetStanding& standing, bool isRecommended) {
  UiContent_GadgetCell& card = *cards.emplace_back(
      engine::instantiate(cellTemplate, &layout->transform())->getComponent<UiContent_GadgetCell>());
  card.gadgetId = standing.gadget.iD;
  card.object().setName(card.gadgetId);
  card.inputListener->SetArg1(card.gadgetId);
  card.icon->setSprite(spritesAsset->Get(card.gadgetId).sprite);
  card.frame->setSprite(frameSpriteAsset->Get(standing.gadget.rarity).sprite);
  card.HideHighlight();
  card.canLevel->setEnabled(standing.CanLevelUp());
  card.SetLevel(standing.progress.level);
  // A gadget that is not owned never counts as recommended, so its card goes to the end as a
  // locked one.
  card.SetIsRecommended(isRecommended && standing.IsOwned());
  card.SetAlert(standing.progress.isNew);
}

engine::Ref<UiContent_GadgetCell> UiContent_GadgetCollection::cardOf(std::string_view gadgetId) const {
  const auto found = std::ranges::find_if(cards, [&](const auto& card) { return card->gadgetId == gadgetId; });
  return found == cards.end() ? nullptr : *found;
}

engine::Ref<engine::RectTransform> UiContent_GadgetCollection::GetCellRectTransform(std::string_view gadgetId) const {
  const auto card = cardOf(gadgetId);
  return card ? card->getComponent<engine::RectTransform>() : nullptr;
}

// --- choosing a gadget

void UiContent_GadgetCollection::ChangeItem(std::string gadgetId, bool isEquipping) {
  GadgetProgressModule& gadgets = *GadgetProgressModule::instance();
  if (!gadgetId.empty()) {
    gadgets.SetIsNew(gadgetId, false);
    gadgets.Save();
  } else if (!gadgets.gadgetConfigAsset->values.empty()) {
    gadgetId = gadgets.gadgetConfigAsset->values.front().iD;
  }
  // Leaves the shown gadget, the equipped one and the highlight as they are when a locked card is
  // tapped on a screen that equips.
  if (isEquipping && !gadgets.gadgetProgressions->value.GetIsOwn(gadgetId)) return;

  // Comes first because SelectOwn, SelectCard and FillDetail all read it.
  shown = GadgetStanding::GetValues(gadgetId);
  if (isEquipping) SelectOwn();
  SelectCard();
  FillDetail();
  ToGadgetButton::Refresh();
  OnChangeItem.send(spritesAsset->Get(gadgetId).sprite);
}

void UiContent_GadgetCollection::SelectOwn() {
  GadgetProgressModule::instance()->SetEquipped(shown.gadget.iD);
  GadgetProgressModule::instance()->Save();
  const SkinID skin = PlayerProgressModule::instance()->skinsProgress->value.equipped;
  // Skins and characters are matched by the names of their enum values; if no character has the
  // skin's name, the selected one stays. This comes before DressHero, which reads the selected
  // character.
  if (const auto character = engine::parse<Character>(engine::nameOf(skin)))
    DataHandler::instance->setSelectedCharacter(*character);
  DressHero(shown.gadget.iD);
}

void UiContent_GadgetCollection::DressHero(std::string_view gadgetId) {
  const Character character = DataHandler::instance->SelectedCharacter();
  LevelController::InstantiatePlayer(character,
      AccessoryType::COUNT,
      /*isSelected=*/true,
      CharacterType::Player,
      /*clearPreviousAtlases=*/false,
      /*asyncMeshCombine=*/false,
      -1,
      -1,
      gadgetId);
  if (const auto menu = MainMenuCamera::instance; menu && menu->MenuCharacterController)
    menu->MenuCharacterController->ResetCharacters(false);
}

void UiContent_GadgetCollection::SelectCard() {
  // Comes before the new search, while `selectedCard` still refers to the old card.
  if (selectedCard) selectedCard->HideHighlight();
  selectedCard = cardOf(shown.gadget.iD);
  if (!selectedCard) return;
  selectedCard->ShowHighlight();
  selectedCard->SetAlert(false);
}

// --- the details of the shown gadget

void UiContent_GadgetCollection::FillDetail() {
  const GadgetConfigValue& gadget = shown.gadget;
  itemName->setText(Loc::translated(gadget.itemName));
  itemLevelTypeRarity->setText(Tools::StringFormat("Lv{0}, {1}, <color={2}>{3}</color>",
      {std::to_string(shown.ShownLevel()),
          Loc::translated(gadget.type),
          Tools::ReturnColorHexValue(frameSpriteAsset->Get(gadget.rarity).color),
          Loc::translated(engine::nameOf(gadget.rarity))}));
  itemDetail->setText(Loc::translated(gadget.itemDescription));
  showBoost(*run, shown.RunBoost(), shown.CanLevelUp());
  showBoost(*climb, shown.ClimbBoost(), shown.CanLevelUp());
  showBoost(*wallRun, shown.WallRunBoost(), shown.CanLevelUp());
  fillTimes();
  fillShards();
}

void UiContent_GadgetCollection::fillTimes() {
  const GadgetConfigValue& gadget = shown.gadget;
  // A number of 0 is replaced by a text, so a duration of 0 is shown as infinite.
  const auto numberOr = [](std::int32_t number, Loc::ID none) {
    return number != 0 ? std::to_string(number) : Loc::getString(none);
  };
  // A charge time takes the place of the cooldown: charge time 5 and cooldown 8 give 5 under the
  // header for charging, while charge time 0 and cooldown 8 give 8 under the header for the
  // cooldown.
  const bool charges = gadget.chargeTime > 0;
  itemDuration->setText(numberOr(gadget.duration, Loc::ID::txt_infinite));
  cooldownChargeTimeHeader->setText(Loc::getString(charges ? Loc::ID::txt_charge_up : Loc::ID::txt_cooldown));
  cooldownChargeTimeText->setText(numberOr(charges ? gadget.chargeTime : gadget.cooldown, Loc::ID::txt_not_applicable));
}

void UiContent_GadgetCollection::fillShards() {
  itemExp->setText(!shown.IsOwned()  ? "-"
                   : shown.IsMaxed() ? NumberText::grouped(shown.expLeft)
                                     : GadgetLevelUpCostConfig::ExpFormat(shown.expLeft, shown.expNext()));
  itemProgressBar->setMax(static_cast<float>(shown.expNext()));
  itemProgressBar->setValue(static_cast<float>(shown.expLeft));
  itemUpgradeCost->setText(NumberText::grouped(shown.toLevel.goldToLevelUp));
  // Exactly one of the two buttons is active; the grey one also serves gadgets that are not owned.
  // Gold is not checked here, so the active button can lead to the dialog about missing gold.
  upgradeButton->object().setActive(shown.CanLevelUp());
  greyUpgradeButton->setActive(!shown.CanLevelUp());
  greyUpgradeText->setText(Loc::getString(shown.IsMaxed() ? Loc::ID::txt_maxed : Loc::ID::txt_upgrade));
  isCanLevelUp->setActive(shown.CanLevelUp());
}

// --- upgrading the shown gadget

void UiContent_GadgetCollection::ShowPopUp() {
  const auto picture = spritesAsset->Get(shown.gadget.iD).sprite;
  const auto frame = frameSpriteAsset->Get(shown.gadget.rarity).sprite;
  if (canPayFor(shown))
    GUIPanels::instance->ShowGUIPanel(GUIPANEL::UiCanvas_GadgetPopup,
        {picture, frame, shown.gadget.itemName, shown.progress.level, shown.toLevel.goldToLevelUp});
  else
    GUIPanels::instance->ShowGUIPanel(GUIPANEL::UiCanvas_GadgetNotEnough, {picture, frame});
}

void UiContent_GadgetCollection::UpgradeGadget() {
  // ShowPopUp checks only the gold, so the shards are checked here, and the gold once more before
  // it is spent.
  if (!shown.CanLevelUp() || !canPayFor(shown)) return;
  const std::string gadgetId = shown.gadget.iD;
  GadgetProgressModule::instance()->AddLevel(gadgetId, 1);
  GadgetProgressModule::instance()->Save();
  PlayerProgress::ResourcesPlayerProgress& resources = *PlayerProgressModule::instance()->resources;
  // `shown` still holds the price of the level just bought; ChangeItem below replaces it with the
  // next price.
  resources.value.Modify("GOLD", -shown.toLevel.goldToLevelUp);
  resources.Save();
  UIController::instance->UpdateCoinsText();

  GUIPanels::instance->CloseGUIPanel(GUIPANEL::UiCanvas_GadgetPopup);
  GUIPanels::instance->ShowGUIPanel(GUIPANEL::UiCanvas_GadgetUpgraded, UiCanvas_GadgetsUpgraded::GetArgs(gadgetId));
  ChangeItem(gadgetId, false);
  // ChangeItem renews the highlight and the details, but not the card's level or its `canLevel`
  // image.
  if (selectedCard) {
    selectedCard->canLevel->setEnabled(shown.CanLevelUp());
    selectedCard->SetLevel(shown.progress.level);
  }

  if (!Teacher::IsUpgradeGadgetTutorialActive()) return;
  // Moves on to the lesson that the choice before a race looks for first in its show method.
  TutorialPlayerProgressModule::Instance()->Advance(TutorialType::UpgradeGadget, TutorialType::PlayUpgradedGadget);
  Teacher::Dismiss();
}

// --- scrolling

void UiContent_GadgetCollection::DisableScrolling() { scrollRect->setHorizontal(false); }

void UiContent_GadgetCollection::SnapToGadget(std::string gadgetId, bool isHorizontal, float xPad) {
  startRoutine(snap(std::move(gadgetId), isHorizontal, xPad));
}

// The id is taken by value, because the routine outlives the call that starts it and uses the id
// three frames later.
engine::Routine UiContent_GadgetCollection::snap(std::string gadgetId, bool isHorizontal, float xPad) {
  for (int frame = 0; frame < 3; ++frame) co_await engine::nextFrame;
  // Searched only after the wait, so that a card built in the meantime is found.
  const auto card = cardOf(gadgetId);
  if (!card) co_return;
  // This is the place in the layout, not in `cards`, because RearrangeCard moves the cards about.
  const int place = card->transform().siblingIndex();
  // Place 7 with a count of 3 is row 2; the lower limit of 1 avoids a division by zero.
  const int row = place / std::max(1, layout->constraintCount());
  const engine::Vector2 step = layout->cellSize() + layout->spacing();
  const engine::Vector2 room = layout->preferredSize() - viewport->size();
  // Applies the upper limit first and 0 last, so content smaller than the viewport, with negative
  // room, stays at 0. std::clamp would not do, since its upper bound must not lie below the lower
  // one.
  const auto within = [](float wanted, float most) { return std::max(0.0f, std::min(wanted, most)); };

  engine::RectTransform& grid = *layout->getComponent<engine::RectTransform>();
  engine::Vector2 position = grid.anchoredPosition();
  // Horizontally each card counts as a column, so `place` is used and not `row`. With a step of
  // 220, place 4, padding 20 and room 600, 860 is wanted and x becomes -600.
  if (isHorizontal)
    position.x = -within(step.x * static_cast<float>(place) - xPad, room.x);
  else
    position.y = within(step.y * static_cast<float>(row), room.y);
  grid.setAnchoredPosition(position);
}
