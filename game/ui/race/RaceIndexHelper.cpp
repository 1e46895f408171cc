/*
 * Gives the race number as a value and as localized text.
 */
#include "game/ui/race/RaceIndexHelper.hpp"

#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/text/TextIds.hpp"
#include "game/util/Tools.hpp"

std::int32_t RaceIndexHelper::RaceIndex() {
  // The progress counts from 0, so 2 becomes race 3. The debug number is used as it is, without
  // the 1.
  return debugIndex != -1 ? debugIndex : PlayerProgressModule::instance()->GetRaceIndexInVictoryRoad(false) + 1;
}

std::string RaceIndexHelper::RaceString() {
  return Tools::StringFormat(Loc::getString(Loc::ID::txt_race_number_caps), {std::to_string(RaceIndex())});
}
