#include "game/meta/screens/home/VictoryRoadSummary.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/Controls.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/rewards/RewardGroupAsset.hpp"
#include "game/meta/tables/SkinsAsset.hpp"
#include "game/meta/tables/SpriteCatalogues.hpp"
#include "game/meta/tables/VictoryRoadAsset.hpp"
#include "game/util/collections/ListExtensions.hpp"
#include "game/util/text/NumberText.hpp"

#include <algorithm>

COMPONENT(VictoryRoadSummary, engine::Behaviour);

VictoryRoadSummary::Standing VictoryRoadSummary::CurrentStanding() {
  const PlayerProgressModule& progress = *PlayerProgressModule::instance();
  Standing standing{.trophies = progress.victoryRoadPlayerProgress->value.trophies,
      .racesUnlocked = progress.GetRaceIndexInVictoryRoad(false) + 1};
  for (const VictoryRoadReward& row : progress.VictoryRoadAsset()->rewards) {
    standing.trophiesRangeMax = row.unlock;
    if (row.rewardGroup.empty()) continue;
    if (row.unlock > standing.trophies) {
      standing.rewardID = row.rewardGroup;
      break;
    }
    standing.trophiesRangeMin = row.unlock;
  }

  const std::string raceID = progress.GetCurrentRaceID();
  standing.raceIndex = ResLoad::instance->races->GetRaceIndex(raceID);
  if (standing.raceIndex < 0) {
    Log::WriteWarning("interated to the end, cannot find with race ID:" + raceID);
    standing.raceIndex = RaceModule::Instance()->RacesCount() - 1;
  }
  return standing;
}

void VictoryRoadSummary::Show(const Standing& standing) {
  trophiesText->setText(NumberText::grouped(standing.trophies));
  const std::int32_t tier = PlayerProgressModule::instance()->VictoryRoadTierAsset()->GetTierIndex(standing.trophies);
  rankIcon->setSprite(IndexSafeHelper::NullAndIndexSafeGet(victoryRoadTierSpritesAsset->tiers, tier));

  const auto span = static_cast<float>(standing.trophiesRangeMax - standing.trophiesRangeMin);
  trophiesBar->setValue(span == 0 ? 1 : static_cast<float>(standing.trophies - standing.trophiesRangeMin) / span);
  rewardIcon->setSprite(pictureOf(standing.rewardID));
  rewardIcon->object().setActive(static_cast<bool>(rewardIcon->sprite()));
}

engine::Asset<engine::Sprite> VictoryRoadSummary::pictureOf(const std::string& rewardID) const {
  const RewardGroup reward = rewardGroupAsset->Get(rewardID);
  if (reward.IsSkin())
    return PlayerProgressModule::instance()->skinsAsset->GetSkinStyleSkinReward(reward.itemID).sprite;
  if (reward.IsRandomSkin()) return gachaSpriteAsset->Get(reward.rewardType).sprite;
  if (reward.IsGachaChest()) return gachaSpriteAsset->Get(reward.itemID).sprite;
  if (reward.IsCurrency()) return currencySpritesAsset->Get("Gold").sprite;
  if (reward.IsGadget()) return gadgetSpritesAsset->Get(reward.itemID).sprite;
  return {};
}
