/*
 * Keeps the player's gadget levels and shards in one module that lives across scenes, and answers
 * whether the gadget in use can be upgraded or is a good choice for the current race. The first
 * call of `instance` creates the component, whose `onCreate` loads the tables and the saved
 * progress that the other functions rely on. The developer functions rewrite that progress and
 * save it, while the helper class only reads it.
 */
#include "game/meta/progress/GadgetProgressModule.hpp"

#include "engine/base/Registration.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/meta/progress/MetaContent.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/opponents/race/RacesAsset.hpp"

#include <algorithm>

COMPONENT(GadgetProgressModule, engine::Behaviour);

namespace {

engine::Ref<GadgetProgressModule> theGadgetProgress;

// Gives the gadget at `level`, with the shards that it takes to get there from its starting level.
void giveAtLevel(GadgetProgressModule& module, const GadgetConfigValue& gadget, std::int32_t level) {
  const GadgetLevelUpCostConfigAsset& costs = *module.gadgetLevelUpCostConfigAsset;
  std::int32_t shards = 0;
  // Each row holds the cost of leaving its level, so `level` itself is not counted: from starting
  // level 3 to level 5, the rows of 3 and 4 are added. At the starting level the sum is 0.
  for (std::int32_t step = costs.GetStartingLevel(gadget.rarity); step < level; ++step)
    shards += costs.Get(gadget.rarity, step).shardsToLevelUp;
  module.gadgetProgressions->value.SetLevel(gadget.iD, level);
  module.gadgetProgressions->value.SetPoints(gadget.iD, shards);
  module.SetIsNew(gadget.iD, true);
}

}  // namespace

engine::Ref<GadgetProgressModule> GadgetProgressModule::instance() {
  if (!theGadgetProgress) engine::SceneObject::create("GadgetProgressModule")->addComponent<GadgetProgressModule>();
  return theGadgetProgress;
}

void GadgetProgressModule::onCreate() {
  theGadgetProgress = this;
  engine::keepAcrossScenes(&object());
  MetaContent::load(gadgetConfigAsset, "Meta/GadgetConfigAsset");
  MetaContent::load(gadgetLevelUpCostConfigAsset, "Meta/GadgetLevelUpCostConfigAsset");
  MetaContent::loadSaved(gadgetProgressions, "Meta/GadgetPlayerProgression");
}

void GadgetProgressModule::GadgetAllLvMax() {
  // Goes through the table and not the player's list, so gadgets that were not owned before are
  // given, too.
  for (const GadgetConfigValue& gadget : gadgetConfigAsset->values)
    giveAtLevel(*this, gadget, GadgetLevelUpCostConfig::MAX_LEVEL);
  Save();
}

void GadgetProgressModule::GadgetAllLvMin() {
  for (const GadgetConfigValue& gadget : gadgetConfigAsset->values)
    giveAtLevel(*this, gadget, gadgetLevelUpCostConfigAsset->GetStartingLevel(gadget.rarity));
  Save();
}

void GadgetProgressModule::GadgetLockAll() {
  gadgetProgressions->value.Reset();
  Save();
}

bool PlayerGadgetHelper::IsCanUpgradeEquipped() {
  const GadgetProgressModule& module = *GadgetProgressModule::instance();
  const GadgetProgress gadget = module.gadgetProgressions->value.Get(module.EquippedOrFirstOwn());
  // Level 0 means that the player has no gadget, and the last level has no next one. Both must
  // leave here, before the cost is looked up by id and level.
  if (gadget.level == 0 || gadget.level == GadgetLevelUpCostConfig::MAX_LEVEL) return false;
  const GadgetLevelUpCostConfig cost =
      module.gadgetLevelUpCostConfigAsset->Get(module.gadgetConfigAsset->Get(gadget.gadgetId).rarity, gadget.level);
  // The shards are compared with a cumulative cost, which is why `giveAtLevel` adds up the steps
  // already taken.
  return gadget.points >= cost.cumulativeShards &&
         PlayerProgressModule::instance()->resources->value.coins() >= cost.goldToLevelUp;
}

bool PlayerGadgetHelper::IsUsingOptimal() {
  const auto recommended =
      ResLoad::instance->races->GetRace(PlayerProgressModule::instance()->GetCurrentRaceID()).GadgetRecommendations();
  return std::ranges::count(recommended, GadgetProgressModule::instance()->EquippedOrFirstOwn()) > 0 &&
         !IsCanUpgradeEquipped();
}
