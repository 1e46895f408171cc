#pragma once

#include "game/ui/screens/GUIPanelBase.hpp"

#include <vector>

class UiContent_StatToken;
namespace engine {
class Image;
class Label;
}  // namespace engine

// Shows what a training bag may contain, and a button that starts the training. Its arguments are the slot, its Rarity,
// its StatType and its ChestPossibleItems.
class UiCanvas_TimedChestInfo : public GUIPanel {
public:
  // Returns arguments in which only the slot is set.
  static PanelArgs GetArgs(std::int32_t slotID) { return {slotID, {}, {}, {}, {}, {}}; }

  std::int32_t SlotID = 0;

  void init(const PanelArgs& args, const LinkedLoads&) override;
  void closing() override;
  void StartClicked();

  FIELDS(itemImage, itemName, bonusBody, gemText, coinText, guarantedText, guaranted, bonuses)

private:
  engine::Ref<engine::Image> itemImage;
  engine::Ref<engine::Label> itemName, gemText, coinText, guarantedText;
  engine::Ref<engine::SceneObject> bonusBody;
  engine::Ref<UiContent_StatToken> guaranted;
  std::vector<engine::Ref<UiContent_StatToken>> bonuses;  // from Common upward
};
