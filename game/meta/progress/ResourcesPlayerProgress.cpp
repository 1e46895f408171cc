/*
 * Reads and changes the player's currencies, a list of ids and amounts. Ids are put in upper case
 * before each search, so `gold` and `GOLD` mean the same entry.
 */
#include "game/meta/progress/ResourcesPlayerProgress.hpp"

#include "engine/base/Registration.hpp"

#include <algorithm>

namespace PlayerProgress {

ASSET(ResourcesPlayerProgress, engine::ConfigAsset);

static std::string upperCase(std::string_view text) {
  std::string upper(text);
  for (char& c : upper)
    if (c >= 'a' && c <= 'z') c = static_cast<char>(c - 'a' + 'A');
  return upper;
}

std::int32_t ResourcesValue::Get(std::string_view id) const {
  const auto found = std::ranges::find(entries, upperCase(id), &ResourcesEntry::id);
  return found == entries.end() ? 0 : found->amount;
}

void ResourcesValue::Modify(std::string_view id, std::int32_t amount) {
  const std::string key = upperCase(id);
  const auto found = std::ranges::find(entries, key, &ResourcesEntry::id);
  // An unknown id starts at `amount`. Nothing stops the sum at 0: 20 changed by -30 becomes -10.
  if (found == entries.end())
    entries.push_back({key, amount});
  else
    found->amount += amount;
}

}  // namespace PlayerProgress
