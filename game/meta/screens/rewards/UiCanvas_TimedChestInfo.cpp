/*
 * Previews the contents of the bag in one slot and starts its training on request. init fills the
 * panel from the arguments and keeps only the slot, which StartClicked uses later. Hiding the
 * resources in init is paired with showing them again in closing.
 */
#include "game/meta/screens/rewards/UiCanvas_TimedChestInfo.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/rewards/ChestPossibleItems.hpp"
#include "game/meta/tables/SpriteCatalogues.hpp"
#include "game/ui/cells/Tokens.hpp"
#include "game/ui/menus/UIController.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/text/TextIds.hpp"
#include "game/util/Tools.hpp"

using PlayerProgress::TimedChestValue;

COMPONENT(UiCanvas_TimedChestInfo, GUIPanel);
OPERATION(UiCanvas_TimedChestInfo, StartClicked);

void UiCanvas_TimedChestInfo::init(const PanelArgs& args, const LinkedLoads&) {
  SlotID = panelArg<std::int32_t>(args, 0);
  const auto rarity = panelArg<Rarity>(args, 1);
  const auto stat = panelArg<StatType>(args, 2);
  const auto items = panelArg<ChestPossibleItems>(args, 3);
  const MetaAsset& pictures = *PlayerProgressModule::instance()->metaAsset;

  const std::string statName = Loc::translated(engine::nameOf(stat));
  itemImage->setSprite(pictures.GetTimedChest(rarity, stat));
  itemName->setText(statName + " " + Loc::translated(TimedChestValue::TIMED_CHEST_DISPLAY));
  // The format receives the stat first and the rarity second.
  guarantedText->setText(Tools::StringFormat(
      Loc::getString(Loc::ID::txt_token_args), {statName, Loc::translated(engine::nameOf(rarity))}));
  guaranted->rarity->setSprite(pictures.GetToken(rarity));
  guaranted->statType->setSprite(pictures.GetStat(stat));
  coinText->setText("x" + std::to_string(items.coinMax));
  gemText->setText("x" + std::to_string(items.gemMax));

  // A bag without random stats has no bonus tokens, so their whole section is hidden.
  bonusBody->setActive(!items.randomStat.empty());
  std::int32_t bonusRarity = engine::toInt(Rarity::Common);
  for (const auto token : bonuses) {
    // The rarity goes up by one for each token: the first is Common, the next one rarity higher.
    // The list must therefore not hold more tokens than there are rarities.
    token->rarity->setSprite(pictures.GetToken(static_cast<Rarity>(bonusRarity++)));
    // The stat of a bonus token is random, so no stat picture is shown.
    token->statType->setEnabled(false);
    token->text->setText("x" + std::to_string(items.RandomDrawCount()));
  }
  UIController::instance->HideResources();
}

void UiCanvas_TimedChestInfo::closing() { UIController::instance->ShowResources(); }

void UiCanvas_TimedChestInfo::StartClicked() {
  PlayerProgressModule& progress = *PlayerProgressModule::instance();
  // The range of the slot is tested before the slot is used for a lookup, so -1 or MAX starts
  // nothing. The panel closes and home opens in either case.
  const TimedChestValue& bags = progress.timedChest->value;
  // Do not restart a bag that is already in training.
  if (SlotID >= 0 && SlotID < TimedChestValue::MAX && !bags.GetEmpty(SlotID) && !bags.GetIsStarted(SlotID))
    progress.StartTimeChest(SlotID);
  Close();
  GUIPanels::instance->ShowGUIPanel(GUIPANEL::UiCanvas_Home);
}
