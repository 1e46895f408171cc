/*
 * Writes the data of one runner into the labels and images of a lobby cell. Each setter changes
 * one of them and depends on no other, so their order is free. The references are used without a
 * check, so all of them must be assigned first.
 */
#include "game/ui/cells/UiContent_MatchmakingCell.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/meta/tables/GadgetLevelUpCostConfigAsset.hpp"
#include "game/util/text/NumberText.hpp"

COMPONENT(UiContent_MatchmakingCell, engine::Behaviour);

void UiContent_MatchmakingCell::SetRunnerName(std::string_view name) { nameText->setText(name); }
void UiContent_MatchmakingCell::SetPower(std::int32_t power) { powerText->setText(NumberText::grouped(power)); }
void UiContent_MatchmakingCell::SetPotrait(const engine::Asset<engine::Sprite>& sprite) {
  potraitImage->setOverrideSprite(sprite);
}
void UiContent_MatchmakingCell::SetLevel(std::int32_t level) {
  // Only 0 empties the label; other values go through LevelFormat.
  gadget.level->setText(level == 0 ? "" : GadgetLevelUpCostConfig::LevelFormat(level));
}
void UiContent_MatchmakingCell::SetGadgetIcon(const engine::Asset<engine::Sprite>& sprite) {
  gadget.icon->setOverrideSprite(sprite);
}
void UiContent_MatchmakingCell::SetGadgetFrame(const engine::Asset<engine::Sprite>& sprite) {
  gadget.frame->setOverrideSprite(sprite);
}
