/*
 * Counts the unlocked races by comparing the player's likes with the requirements in list order.
 */
#include "game/meta/progress/RaceUnlocker.hpp"

#include "game/framework/resources/ResLoad.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"

#include <algorithm>

std::int32_t RaceUnlocker::Likes() { return PlayerProgressModule::instance()->resources->value.Likes(); }

std::int32_t RaceUnlocker::GetUnlockedRaceCount(std::int32_t offset) {
  const std::vector<RacesAsset::Race>& races = ResLoad::instance->races->playedRaces();
  // In 64 bits the sum cannot overflow.
  const std::int64_t likes = std::int64_t{Likes()} + offset;
  const auto locked =
      std::ranges::find_if(races, [likes](const RacesAsset::Race& race) { return race.likesRequirement > likes; });
  // With requirements of 0, 50 and 200, 60 likes give 2; if no race is locked, this is the whole
  // list.
  return static_cast<std::int32_t>(locked - races.begin());
}
