/*
 * Keeps the unpaid likes, prize and trophies as integers in the preferences, each under its own
 * key. Two helpers do all the access: reads are clamped to the permitted range, and writing zero
 * or less removes the key, so a paid reward leaves no entry behind. SetRace writes likes and prize
 * together, while trophies change on their own.
 */
#include "game/meta/progress/UnclaimedWinnings.hpp"

#include "engine/content/Preferences.hpp"
#include "game/util/maths/StoredCounts.hpp"

#include <algorithm>

namespace {

constexpr std::string_view unclaimedLikesKey = "Unclaimed Likes";
constexpr std::string_view unclaimedPrizeKey = "Unclaimed Prize";
constexpr std::string_view unclaimedTrophiesKey = "Unclaimed Trophies";

std::int32_t unclaimed(std::string_view key) {
  return std::clamp(engine::Preferences::getInt(key), 0, StoredCounts::most);
}

void setUnclaimed(std::string_view key, std::int32_t amount) {
  if (amount > 0)
    engine::Preferences::setInt(key, amount);
  else if (engine::Preferences::has(key))
    engine::Preferences::remove(key);
}

}  // namespace

std::int32_t UnclaimedWinnings::Likes() { return unclaimed(unclaimedLikesKey); }
bool UnclaimedWinnings::IsPrizeDue() { return unclaimed(unclaimedPrizeKey) != 0; }
std::int32_t UnclaimedWinnings::Trophies() { return unclaimed(unclaimedTrophiesKey); }

void UnclaimedWinnings::SetRace(std::int32_t likes, bool isPrizeDue) {
  setUnclaimed(unclaimedLikesKey, likes);
  // The flag becomes 1 or 0, and 0 removes the key.
  setUnclaimed(unclaimedPrizeKey, isPrizeDue);
}

void UnclaimedWinnings::StrikeOffRace() { SetRace(0, false); }
void UnclaimedWinnings::StrikeOffPrize() { setUnclaimed(unclaimedPrizeKey, 0); }
void UnclaimedWinnings::SetTrophies(std::int32_t trophies) { setUnclaimed(unclaimedTrophiesKey, trophies); }
