/*
 * Works out how far the player has come on the victory road and draws it as a trophy count, a
 * league icon, a progress bar and a picture of the next reward. onStart feeds the result of
 * CurrentStanding straight into Show. CurrentStanding is static and stores nothing in the
 * component, so the figures can be had without a widget.
 */
#include "game/meta/screens/home/VictoryRoadSummary.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/Controls.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/rewards/PictureOfReward.hpp"
#include "game/meta/rewards/RewardGroupAsset.hpp"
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
  // The rows must ascend by unlock. A row without a reward group moves the upper bound, but
  // neither ends the search nor moves the lower bound. With 120 trophies and rewards at 50, 100
  // and 200, the range becomes 100 to 200.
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

  // In that example the bar stands at 20 / 100 = 0.2. Once a rewarded last row is reached both
  // bounds are equal, and the zero span gives a full bar instead of a division by zero.
  const auto span = static_cast<float>(standing.trophiesRangeMax - standing.trophiesRangeMin);
  trophiesBar->setValue(span == 0 ? 1 : static_cast<float>(standing.trophies - standing.trophiesRangeMin) / span);
  rewardIcon->setSprite(PictureOfReward(
      rewardGroupAsset->Get(standing.rewardID), *currencySpritesAsset, *gachaSpriteAsset, *gadgetSpritesAsset));
  rewardIcon->object().setActive(static_cast<bool>(rewardIcon->sprite()));
}
