/*
 * Dresses one league's stretch of the road and fills its gadget row one card at a time, rescaling
 * the whole row after each addition.
 */
#include "game/meta/screens/road/UiContent_VictoryRoadTierBackground.hpp"

#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Layout.hpp"
#include "game/meta/screens/gadgets/UiContent_GadgetCell.hpp"
#include "game/ui/text/Loc.hpp"

#include <algorithm>

COMPONENT(UiContent_VictoryRoadTierBackground, engine::Behaviour);

// Meant for one call per object, since each call appends another suffix to the object's name.
void UiContent_VictoryRoadTierBackground::SetLeague(
    VictoryRoadTier league, const engine::Asset<engine::Sprite>& shield) {
  object().setName(object().name() + "_" + engine::nameOf(league));
  icon->setSprite(shield);
  nameText->setText(Loc::translated(engine::nameOf(league)));
  // `at` throws when `colors` has no entry for this league.
  ground->setColor(colors.at(static_cast<std::size_t>(league)));
}

void UiContent_VictoryRoadTierBackground::AddGadget(
    const engine::Asset<engine::Sprite>& gadgetIcon, const engine::Asset<engine::Sprite>& frame) {
  const auto cell = engine::instantiate(gadgetCellTemplate, gadgetGroup);
  cell->getComponent<UiContent_GadgetCellSummary>()->Show(gadgetIcon, frame);
  // Measured after the new cell has joined the group, so it counts too: a width of 600 with 800
  // needed gives a scale of 0.75, while 400 needed stays at 1.
  const float needed = gadgetGroup->getComponent<engine::LayoutGroup>()->preferredSize().x;
  gadgetGroup->setLocalScale(engine::Vector3::one * std::min(1.0f, gadgetGroup->width() / needed));
}
