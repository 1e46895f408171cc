#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/ui/widgets/NullSafeHelper.hpp"

#include <string_view>

// The boost of a gadget for one stat, and what its next level adds.
class UiContent_BoostGroup : public engine::Behaviour {
public:
  engine::Ref<engine::Label> boost;
  engine::Ref<engine::Label> growth;
  FIELDS(boost, growth)

  void SetBoost(std::string_view text) { NullSafeHelper::NullSafeSetText(boost, text); }
  void SetGrowth(std::string_view text) { NullSafeHelper::NullSafeSetText(growth, text); }
  void SetVisible(bool visible) { object().setActive(visible); }
};

// The boost of a gadget for one stat, before and after an upgrade.
class UiContent_BoostUpgraded : public engine::Behaviour {
public:
  engine::Ref<engine::Label> statOldText;
  engine::Ref<engine::Label> statNewText;
  FIELDS(statOldText, statNewText)

  void SetOld(std::string_view text) { NullSafeHelper::NullSafeSetText(statOldText, text); }
  void SetNew(std::string_view text) { NullSafeHelper::NullSafeSetText(statNewText, text); }
  void SetActive(bool active) { object().setActive(active); }
};
