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

// A card for every gadget, the details of the one that is shown, and its upgrade. Two screens hold it: the gadgets'
// tab, and the choice before a race.
class UiContent_GadgetCollection : public engine::Behaviour {
public:
  // With the picture of the gadget that is shown now.
  engine::Signal<const engine::Asset<engine::Sprite>&> OnChangeItem;

  // Builds the cards and shows the equipped gadget. What the race recommends comes first, what is locked last.
  // `onlyOwn`: it is equipped, too. `tierLimited`: no cards for the leagues above the player's.
  void Rebuild(std::string_view raceID, bool onlyOwn, bool tierLimited);
  // One that is not owned can be shown, but not equipped. An empty id is the first of the table.
  void ChangeItem(std::string gadgetId, bool isEquipping);
  // Asks whether to upgrade the one that is shown, or tells that the gold is short.
  void ShowPopUp();
  // Buys one level, if shards and gold suffice.
  void UpgradeGadget();

  // Scrolls to its card, three frames later.
  void SnapToGadget(std::string gadgetId, bool isHorizontal, float xPad);
  void DisableScrolling();
  // None for a gadget without a card.
  engine::Ref<engine::RectTransform> GetCellRectTransform(std::string_view gadgetId) const;
  engine::Ref<engine::RectTransform> Viewport() const { return viewport; }
  engine::Ref<engine::RectTransform> UpgradeButton() const { return upgradeButton; }

  // Makes the hero of the menu anew, as the selected character; with no gadget for an empty id.
  static void DressHero(std::string_view gadgetId);

  // clang-format off
  FIELDS(spritesAsset, frameSpriteAsset, itemName, itemLevelTypeRarity, itemDetail, itemDuration,
      cooldownChargeTimeHeader, cooldownChargeTimeText, itemExp, itemUpgradeCost, viewport, layout, scrollRect, run,
      climb, wallRun, cellTemplate, itemProgressBar, upgradeButton, greyUpgradeButton, isCanLevelUp)
  // clang-format on

private:
  void InstantiateCell(const GadgetStanding& standing, bool isRecommended);
  engine::Ref<UiContent_GadgetCell> cardOf(std::string_view gadgetId) const;
  void SelectOwn();
  void SelectCard(bool isEquipping);
  void FillDetail();
  void fillShards();
  void fillTimes();
  engine::Routine snap(std::string gadgetId, bool isHorizontal, float xPad);

  engine::Asset<GadgetSpritesAsset> spritesAsset;
  engine::Asset<FrameSpriteAsset> frameSpriteAsset;
  engine::Ref<engine::Label> itemName, itemLevelTypeRarity, itemDetail, itemDuration, cooldownChargeTimeHeader,
      cooldownChargeTimeText, itemExp, itemUpgradeCost;
  engine::Ref<engine::RectTransform> viewport;
  engine::Ref<engine::GridLayout> layout;  // of the cards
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
