/*
 * Turns spreadsheet rows into races, finds races by ID and builds the list of track blocks for a
 * round. Both `Create` functions store lists as plain text, and the getters split them on first
 * use. `GetRaceBlocks` goes from the race to a block group and then, for shuffled races, shortens
 * and may mix it while the finish stays last.
 */
#include "game/opponents/race/RacesAsset.hpp"

#include "engine/base/LowerCase.hpp"
#include "engine/base/Registration.hpp"
#include "game/framework/config/Settings.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/blocks/BlockGroupsAsset.hpp"
#include "game/util/Tools.hpp"
#include "game/util/collections/ListExtensions.hpp"

#include <algorithm>
#include <optional>
#include <stdexcept>

ASSET(RacesAsset, SerializedConfigAsset);

// --- lists stored as text

static std::vector<std::string> piecesOf(std::string_view text) {
  constexpr std::string_view separator = ", ";
  std::vector<std::string> pieces;
  if (text.empty()) return pieces;
  // Comma and space separate only together: "2, 3" gives two pieces, but "2,3" stays one.
  for (std::size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + separator.size()))
    pieces.emplace_back(text.substr(0, end));
  pieces.emplace_back(text);
  return pieces;
}

static std::vector<std::int32_t> numbersOf(const std::string& text) {
  std::vector<std::int32_t> numbers;
  for (const std::string& piece : piecesOf(text)) {
    const auto number = Tools::parseInt(piece);
    // Throws instead of skipping, since a missing number would shift all that follow to the wrong
    // index.
    if (!number) throw std::invalid_argument("Not a list of whole numbers: " + text);
    numbers.push_back(*number);
  }
  return numbers;
}

const std::vector<std::int32_t>& RacesAsset::Race::PlayerCounts() const {
  // An empty list means not split yet, so an empty text is split again at each call. Once a list
  // is stored, changes to the text have no effect.
  if (playerCounts.empty()) playerCounts = numbersOf(_playerCounts);
  return playerCounts;
}

const std::vector<std::int32_t>& RacesAsset::Race::QualifyingPositions() const {
  if (qualifyingPositions.empty()) qualifyingPositions = numbersOf(_qualifyingPositions);
  return qualifyingPositions;
}

const std::vector<std::string>& RacesAsset::Race::GadgetRecommendations() const {
  if (gadgetRecommendations.empty()) gadgetRecommendations = piecesOf(_gadgetRecommendations);
  return gadgetRecommendations;
}

// --- rows of the spreadsheet

RacesAsset::Race RacesAsset::Race::Create(const std::vector<std::string>& cells) {
  // `at` throws for a row that is too short.
  Race race;
  race.site = engine::parse<Site>(cells.at(1)).value_or(Site::None);
  race.PreviewImage = cells.at(2);
  race.levelBackground = cells.at(3);
  race.blockGroupId = cells.at(4);
  race.guideBefore = cells.at(5);
  race.location = cells.at(6);
  race.raceID = cells.at(7);
  race._gadgetRecommendations = cells.at(8);
  return race;
}

RacesAsset::Race RacesAsset::Race::Create_1_7_0(const std::vector<std::string>& cells) {
  const auto cell = [&](std::int32_t index) { return IndexSafeHelper::NullAndIndexSafeGet(cells, index); };
  Race race;
  race.raceID = cell(1);
  race.name = cell(2);
  race.site = engine::parse<Site>(cell(3)).value_or(Site::None);
  race.PreviewImage = cell(4);
  race.levelBackground = cell(5);
  race.guideBefore = cell(6);
  race.location = cell(7);
  // Upper and lower case are equal here; anything but "true" means false.
  race.isShuffleBlock = engine::lowerCase(cell(8)) == "true";
  race.blockCountPerRound = Tools::parseInt(cell(9)).value_or(0);
  race.blockGroup_round1 = cell(10);
  race.blockGroup_round2 = cell(11);
  race.blockGroup_round3 = cell(12);
  race.likesRequirement = Tools::parseInt(cell(13)).value_or(0);
  race._playerCounts = cell(14);
  race._qualifyingPositions = cell(15);
  return race;
}

// --- look-ups

std::int32_t RacesAsset::GetRaceIndex(std::string_view raceID) const {
  // Stops here, because an empty ID would match a race whose own ID is empty.
  if (raceID.empty()) {
    Log::WriteWarning("raceID cannot be null");
    return -1;
  }
  const std::vector<Race>& races = playedRaces();
  const auto found = std::ranges::find(races, raceID, &Race::raceID);
  return found != races.end() ? static_cast<std::int32_t>(found - races.begin()) : -1;
}

RacesAsset::Race RacesAsset::GetRace(std::string_view raceID) const {
  const std::int32_t index = GetRaceIndex(raceID);
  if (index >= 0) return playedRaces()[index];
  Log::WriteWarning("Cant find with raceID: " + std::string(raceID));
  return {};
}

// Only rounds 0 to 2 of a shuffled race have groups of their own. The result refers into `race`,
// which must outlive it.
static const std::string& groupOfRound(const RacesAsset::Race& race, std::int32_t round) {
  if (!race.isShuffleBlock || round < 0 || round > 2) return race.blockGroupId;
  return round == 0 ? race.blockGroup_round1 : round == 1 ? race.blockGroup_round2 : race.blockGroup_round3;
}

std::vector<std::string> RacesAsset::GetRaceBlocks(
    std::int32_t locationIndex, std::int32_t raceIndex, std::int32_t round) const {
  // The location is tested first, as the race index is compared with the number of races in that
  // location.
  if (locationIndex < 0 || locationIndex >= std::ssize(Locations) || raceIndex < 0 ||
      raceIndex >= std::ssize(Locations[locationIndex].races)) {
    Log::WriteError(
        "No race with locationIndex: " + std::to_string(locationIndex) + " raceIndex: " + std::to_string(raceIndex));
    return {};
  }
  const Race& race = Locations[locationIndex].races[raceIndex];
  // All recorded runs of a race need the same track, because a run stores its race, but not its round or blocks.
  const FeatureOnOff& features = *Settings::instance->features();
  // If runs are replayed or being recorded, all rounds use the group of round 0 and the blocks
  // stay in their order.
  const bool hasOneTrack = !features.spawnOnlyBotsInMultiplayer || features.saveBotGhostDatas;
  std::vector<std::string> blocks =
      ResLoad::instance->BlockGroups->GetGroup(groupOfRound(race, hasOneTrack ? 0 : round)).BlocksName();
  if (!race.isShuffleBlock || blocks.empty()) return blocks;

  // The last block contains the finish line.
  std::string finish = std::move(blocks.back());
  blocks.pop_back();
  // Comes before the shortening, so chance also decides which blocks are used.
  if (!hasOneTrack) ListExtensions::Shuffle(blocks);
  // With a count of 5 and a group of 9, the 8 left are cut to 4, and the finish makes 5. A count
  // of 0 leaves only the finish, and 20 keeps all 9.
  blocks.resize(std::clamp<std::int64_t>(race.blockCountPerRound - std::int64_t{1}, 0, std::ssize(blocks)));
  blocks.push_back(std::move(finish));
  return blocks;
}
