#pragma once

#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/meta/tables/VictoryRoadTier.hpp"

#include <vector>

namespace engine {
class Image;
class Label;
class RectTransform;
class Sprite;
}  // namespace engine

// The background of one league on the victory road: its colour, its shield, and the gadgets that it unlocks.
class UiContent_VictoryRoadTierBackground : public engine::Behaviour {
public:
  void SetLeague(VictoryRoadTier league, const engine::Asset<engine::Sprite>& shield);
  void ShowUnlockedGagdets(bool show) { unlockedGadgetLabel->setActive(show); }
  // Makes all gadgets smaller if the row does not fit otherwise.
  void AddGadget(const engine::Asset<engine::Sprite>& gadgetIcon, const engine::Asset<engine::Sprite>& frame);

  FIELDS(gadgetGroup, unlockedGadgetLabel, icon, nameText, ground, colors, gadgetCellTemplate)

private:
  engine::Ref<engine::RectTransform> gadgetGroup;
  engine::Ref<engine::SceneObject> unlockedGadgetLabel;
  engine::Ref<engine::Image> icon;
  engine::Ref<engine::Label> nameText;
  engine::Ref<engine::Image> ground;
  std::vector<engine::Color> colors;  // colours of `ground`, by league
  engine::Ref<engine::SceneObject> gadgetCellTemplate;
};
