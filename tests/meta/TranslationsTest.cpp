// Names and descriptions stand in the game's tables in English, and their translation is found by that text.

#include "engine/content/Archive.hpp"
#include "engine/content/TextAsset.hpp"
#include "game/meta/progress/EventsGameModule.hpp"
#include "game/meta/progress/GadgetProgressModule.hpp"
#include "game/meta/progress/MetaContent.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/rewards/RewardGroupAsset.hpp"
#include "game/meta/saves/TimedChestPlayerProgress.hpp"
#include "game/meta/tables/SkinsAsset.hpp"
#include "game/meta/tables/SpriteCatalogues.hpp"
#include "game/runner/skills/LikesAsset.hpp"
#include "game/ui/race/PlaceSuffix.hpp"
#include "tests/support/MenuWorld.hpp"

#include <set>

// Collects the English texts that the game's tables and enums can show and looks each of them up
// in the translations table. Texts from enums, races, skins, gadgets, events, rewards, league keys
// and likes go into one set, so a text used in several places is checked once. The errors of the
// world are compared with an empty list before the lookup, so that a table that failed to load is
// not taken for one without names. Changing an English text in a table without changing its
// translation line makes this test fail.
TEST(Translations, EveryShownNameOfTheTablesHasALine) {
  MenuWorld world;
  engine::Asset<RewardGroupAsset> rewards;
  engine::Asset<GiveThemeAsset> leagueKeys;
  engine::Asset<LikesAsset> likes;
  MetaContent::load(rewards, "Meta/RewardGroupAsset");
  MetaContent::load(leagueKeys, "Meta/GiveThemeAsset");
  MetaContent::load(likes, "Likes");

  std::set<std::string> shown{std::string(PlayerProgress::TimedChestValue::TIMED_CHEST_DISPLAY)};
  for (std::int32_t place = 1; place <= 4; ++place) shown.emplace(placeSuffix(place));
  // The parameter is auto because the arrays hold different enum types. They are written out by
  // hand, so a new enumerator is checked only after it has been added to its array.
  const auto addNames = [&](const auto& values) {
    for (const auto value : values) shown.insert(engine::nameOf(value));
  };
  addNames(std::array{Rarity::Common, Rarity::Rare, Rarity::Epic, Rarity::Legendary});
  addNames(std::array{StatType::run, StatType::climb, StatType::wallrun});
  addNames(std::array{VictoryRoadTier::Newbie,
      VictoryRoadTier::Iron,
      VictoryRoadTier::Bronze,
      VictoryRoadTier::Silver,
      VictoryRoadTier::Gold});
  for (std::int32_t race = 0; race < RaceModule::Instance()->RacesCount(); ++race) {
    shown.insert(RaceModule::Instance()->GetRace(race).name);
    shown.insert(RaceModule::Instance()->GetRace(race).location);
  }
  for (const SkinStyle& skin : PlayerProgressModule::instance()->skinsAsset->styles) shown.insert(skin.display);
  for (const ObtainInfo& way : PlayerProgressModule::instance()->skinsAsset->obtains) shown.insert(way.detail);
  for (const GadgetConfigValue& gadget : GadgetProgressModule::instance()->gadgetConfigAsset->values)
    shown.insert({gadget.itemName, gadget.type, gadget.itemDescription});
  for (const EventDetails& event : EventsGameModule::Instance()->details->values)
    shown.insert({event.name, event.description});
  for (const RewardGroup& reward : rewards->rewardGroups) shown.insert({reward.topDisplay, reward.bottomDisplay});
  for (const GiveThemeSprite& key : leagueKeys->sprites) shown.insert(key.display);
  for (const LikesAsset::Action& action : likes->Actions) shown.insert(action.ActionName);
  // An empty field would be searched for as two tabs in a row, which says nothing about a
  // translation.
  shown.erase("");
  EXPECT_EQ(world.errors(), std::vector<std::string>()) << "a table is missing";

  const std::string table = engine::Builtin::load<engine::TextAsset>("translations")->text;
  // The tabs on both sides demand a whole column: a line for "Runner" does not satisfy "Run". The
  // English text therefore needs a column before it and one after it.
  for (const std::string& english : shown)
    EXPECT_NE(table.find('\t' + english + '\t'), std::string::npos) << "translations.txt has no line for " << english;
}
