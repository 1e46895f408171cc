#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"
#include "engine/ui/Signal.hpp"
#include "game/meta/screens/gadgets/GadgetStanding.hpp"

#include <string>
#include <vector>

class FrameSpriteAsset;
class GadgetSpritesAsset;
class UiContent_BoostGroup;
class UiContent_GadgetCell;
namespace engine {
class GridLayout;
class Label;
class RectTransform;
class ScrollView;
class Slider;
class Sprite;
}  // namespace engine

// A card for every gadget, the details of the gadget that is shown, and its upgrade. Two screens contain it: the
// gadgets tab, and the choice before a race.
class UiContent_GadgetCollection : public engine::Behaviour {
public:
  // Sent with the picture of each gadget that is shown.
  engine::Signal<const engine::Asset<engine::Sprite>&> OnChangeItem;

  // Builds the cards and shows the equipped gadget. The player's gadgets that the race recommends come first, locked
  // ones last. `onlyOwn` equips the gadget, too. `tierLimited` leaves out the gadgets of leagues above the player's.
  void Rebuild(std::string_view raceID, bool onlyOwn, bool tierLimited);
  // Shows a gadget, and equips it if `isEquipping` is set. A gadget that is not owned can only be shown. An empty id
  // stands for the first gadget in the table.
  void ChangeItem(std::string gadgetId, bool isEquipping);
  // Asks whether to upgrade the shown gadget, or tells the player that the gold does not suffice.
  void ShowPopUp();
  // Raises the shown gadget by one level, if shards and gold suffice.
  void UpgradeGadget();

  // Scrolls to the gadget's card, three frames later.
  void SnapToGadget(std::string gadgetId, bool isHorizontal, float xPad);
  void DisableScrolling();
  // Returns null if the gadget has no card.
  engine::Ref<engine::RectTransform> GetCellRectTransform(std::string_view gadgetId) const;
  engine::Ref<engine::RectTransform> Viewport() const { return viewport; }
  engine::Ref<engine::RectTransform> UpgradeButton() const { return upgradeButton; }

  // Creates the menu's hero again, as the selected character with this gadget. An empty id means no gadget.
  static void DressHero(std::string_view gadgetId);

  // clang-format off
  FIELDS(spritesAsset, frameSpriteAsset, itemName, itemLevelTypeRarity, itemDetail, itemDuration,
      cooldownChargeTimeHeader, cooldownChargeTimeText, itemExp, itemUpgradeCost, viewport, layout, scrollRect, run,
      climb, wallRun, cellTemplate, itemProgressBar, upgradeButton, greyUpgradeButton, greyUpgradeText,
      isCanLevelUp)
  // clang-format on

private:
  void InstantiateCell(const GadgetStanding& standing, bool isRecommended);
  engine::Ref<UiContent_GadgetCell> cardOf(std::string_view gadgetId) const;
  void SelectOwn();
  void SelectCard();
  void FillDetail();
  void fillShards();
  void fillTimes();
  engine::Routine snap(std::string gadgetId, bool isHorizontal, float xPad);

  engine::Asset<GadgetSpritesAsset> spritesAsset;
  engine::Asset<FrameSpriteAsset> frameSpriteAsset;
  engine::Ref<engine::Label> itemName, itemLevelTypeRarity, itemDetail, itemDuration, cooldownChargeTimeHeader,
      cooldownChargeTimeText, itemExp, itemUpgradeCost, greyUpgradeText;
  engine::Ref<engine::RectTransform> viewport;
  engine::Ref<engine::GridLayout> layout;  // contains the cards
  engine::Ref<engine::ScrollView> scrollRect;
  engine::Ref<UiContent_BoostGroup> run, climb, wallRun;
  engine::Ref<engine::SceneObject> cellTemplate;
  engine::Ref<engine::Slider> itemProgressBar;
  engine::Ref<engine::RectTransform> upgradeButton;
  engine::Ref<engine::SceneObject> greyUpgradeButton, isCanLevelUp;

  GadgetStanding shown;
  std::vector<engine::Ref<UiContent_GadgetCell>> cards;  // in the order of the table
  engine::Ref<UiContent_GadgetCell> selectedCard;
};
