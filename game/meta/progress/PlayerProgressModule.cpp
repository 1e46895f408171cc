/*
 * Loads the tables and saved records of the player's progress, gives out rewards and works out how
 * far the player has come on the victory road. The first call of `instance` runs `onCreate`, which
 * fills every asset that the other functions use without a check. Rewards pass from the chest draw
 * through `grant` into the stats, the resources or the gadget module, and are saved together at
 * the end. The victory road functions store nothing: they derive their answers from the trophies
 * each time.
 */
#include "game/meta/progress/PlayerProgressModule.hpp"

#include "engine/base/Registration.hpp"
#include "game/framework/core/Log.hpp"
#include "game/meta/progress/EventsGameModule.hpp"
#include "game/meta/progress/GadgetProgressModule.hpp"
#include "game/meta/progress/MetaContent.hpp"
#include "game/meta/progress/VictoryRoadTransactor.hpp"
#include "game/meta/rewards/ChestRewardsGetter.hpp"
#include "game/meta/rewards/GachaTableConfigAsset.hpp"
#include "game/meta/rewards/LootTableGroupAsset.hpp"
#include "game/meta/rewards/StatsTokenConfigAsset.hpp"
#include "game/meta/tables/SkinsAsset.hpp"
#include "game/meta/tables/SpriteCatalogues.hpp"
#include "game/meta/tables/StatToSpeedConfigAsset.hpp"
#include "game/meta/tables/VictoryRoadAsset.hpp"
#include "game/util/Tools.hpp"

#include <algorithm>

COMPONENT(PlayerProgressModule, engine::Behaviour);

static engine::Ref<PlayerProgressModule> thePlayerProgress;

engine::Ref<PlayerProgressModule> PlayerProgressModule::instance() {
  if (!thePlayerProgress) engine::SceneObject::create("PlayerProgressModule")->addComponent<PlayerProgressModule>();
  return thePlayerProgress;
}

void PlayerProgressModule::onCreate() {
  using MetaContent::load, MetaContent::loadSaved;
  // Comes before the loading, so that a call of `instance` from there finds this module and does
  // not create a second one.
  thePlayerProgress = this;
  load(metaAsset, "MetaAsset");
  load(statsTokenConfigAsset, "Meta/StatsTokenConfigAsset");
  load(gachaTableConfigAsset, "Meta/GachaTableConfigAsset");
  load(lootTableGroupAsset, "Meta/LootTableGroupAsset");
  load(skinsAsset, "Meta/SkinsAsset");
  load(statToSpeedConfigAsset, "Meta/StatToSpeedConfigAsset");
  load(victoryRoadAsset, "Meta/victoryRoadAsset");
  load(victoryRoadTierAsset, "Meta/victoryRoadTierAsset");

  loadSaved(stats, "Meta/StatsPlayerProgress");
  loadSaved(timedChest, "Meta/TimedChestPlayerProgress");
  loadSaved(resources, "Meta/ResourcesPlayerProgress");
  loadSaved(skinsProgress, "Meta/SkinsPlayerProgress");
  loadSaved(customization, "Meta/PlayerCustomization");
  loadSaved(victoryRoadPlayerProgress, "Meta/VictoryRoadPlayerProgress");
  loadSaved(rotoTutorialProgress, "Meta/RotoTutorialProgress");
  engine::keepAcrossScenes(&object());
}

void PlayerProgressModule::AddStat(StatType type, std::int32_t points) {
  switch (type) {
    case StatType::run: stats->value.run += points; break;
    case StatType::climb: stats->value.climb += points; break;
    case StatType::wallrun: stats->value.wallRun += points; break;
    // Any other type leaves the stats as they are.
    default: Log::WriteWarning("Invalid type: " + engine::nameOf(type));
  }
}

// --- training bags and chests

void PlayerProgressModule::StartTimeChest(std::int32_t slot) {
  timedChest->value.StartTimeChest(slot, Tools::getDateTime().text());
  timedChest->Save();
}

std::vector<Reward> PlayerProgressModule::GetChestRewards(std::string_view groupID) {
  std::vector<Reward> rewards = ChestRewardsGetter::GetChestRewards(groupID);
  for (const Reward& reward : rewards) grant(reward);
  // Saved once after the loop, not for each reward. These are the three records that `grant` can
  // change, so a new kind of reward there may need its own `Save` here.
  resources->Save();
  GadgetProgressModule::instance()->Save();
  stats->Save();
  return rewards;
}

void PlayerProgressModule::grant(const Reward& reward) {
  // A reward counts as one kind only, tested in this order: stat, currency, gadget. For a stat the
  // points come from the table by rarity, and `reward.amount` is not used. A reward of no kind
  // changes nothing.
  if (reward.stat != StatType::NONE) {
    AddStat(reward.stat, statsTokenConfigAsset->Get(reward.rarity).amount);
  } else if (!reward.currency.empty()) {
    resources->value.Modify(reward.currency, reward.amount);
  } else if (reward.gadget) {
    GadgetProgressModule& gadgets = *GadgetProgressModule::instance();
    // A new gadget first gets the starting level of its rarity; one already owned only gains
    // shards.
    if (reward.isNewGadget) {
      gadgets.AddLevel(*reward.gadget, gadgets.gadgetLevelUpCostConfigAsset->GetStartingLevel(reward.rarity));
      gadgets.SetIsNew(*reward.gadget, true);
    }
    gadgets.AddPoints(*reward.gadget, reward.amount);
  }
}

// --- the victory road

std::int32_t PlayerProgressModule::GetRaceIndexInVictoryRoad(bool isIncludeRunTime) const {
  const std::int32_t trophies = isIncludeRunTime ? VictoryRoadTransactor::Instance()->TrophiesAfterRun()
                                                 : victoryRoadPlayerProgress->value.trophies;
  const auto namesRace = [](const VictoryRoadReward& reward) { return !reward.raceUnlocked.empty(); };
  // Rows that unlock no race are left out of the count. With five rows reached, three of which
  // name a race, the result is 3 - 1 = 2; with none it is -1.
  return static_cast<std::int32_t>(std::ranges::count_if(victoryRoadAsset->GetReached(trophies), namesRace)) - 1;
}

std::string PlayerProgressModule::GetCurrentRaceID() const {
  // Adding 1 turns the index back into the number of races reached: index 2 becomes 3, and -1
  // becomes 0.
  return victoryRoadAsset->GetRaceUnlocked(GetRaceIndexInVictoryRoad(false) + 1);
}

std::int32_t PlayerProgressModule::GetCurrentVictoryRoadRewardId() const {
  const std::size_t reached = victoryRoadAsset->GetReached(victoryRoadPlayerProgress->value.trophies).size();
  // With 4 rows reached the result is 3. With none reached on a road of 10 rows it is 10, one past
  // the last valid index, so compare it with the number of rows before using it as an index.
  return static_cast<std::int32_t>(reached > 0 ? reached - 1 : victoryRoadAsset->rewards.size());
}

VictoryRoadTier PlayerProgressModule::GetCurrentVictoryRoadLeague() const {
  VictoryRoadTier league = VictoryRoadTier::Newbie;
  // The tiers must be sorted by `required`, ascending, because the search stops at the first one
  // out of reach. With limits of 0, 100 and 300, 150 trophies give the second tier; exactly 300
  // give the third. Below the first limit the league stays Newbie.
  for (const VictoryRoadTierValue& tier : victoryRoadTierAsset->tiers) {
    if (tier.required > victoryRoadPlayerProgress->value.trophies) break;
    league = tier.name;
  }
  return league;
}

std::string PlayerProgressModule::GetEquippedSkinString() const {
  return skinsAsset->GetSkinStyleBySkinID(skinsProgress->value.equipped).display;
}

// --- for developers

void PlayerProgressModule::UnlockAllSkins() {
  // `COUNT` is the end mark of the enum and not a skin, so the loop stops before it.
  for (std::int32_t skin = 0; skin < engine::toInt(SkinID::COUNT); ++skin)
    skinsProgress->value.Give(static_cast<SkinID>(skin));
}

void PlayerProgressModule::PrintTickets() const {
  Log::WriteDebug(std::to_string(EventsGameModule::Instance()->Tickets()));
}
