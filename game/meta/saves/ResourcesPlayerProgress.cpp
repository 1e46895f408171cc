/*
 * Reads and changes the amounts of the currencies in a list of entries. Ids are converted to upper
 * case before the search; a currency without an entry counts as 0 until `Set` adds it.
 */
#include "game/meta/saves/ResourcesPlayerProgress.hpp"

#include "game/framework/core/Log.hpp"
#include "game/util/text/StringExtensions.hpp"

#include <algorithm>
#include <limits>

namespace PlayerProgress {

std::int32_t ResourcesValue::Get(std::string_view id) const {
  if (id.empty()) Log::WriteWarning("id cannot be null");
  const auto found = std::ranges::find(entries, stringExtensions::ToUpper(id), &ResourcesEntry::id);
  return found == entries.end() ? 0 : found->amount;
}

void ResourcesValue::Modify(std::string_view id, std::int32_t amount) {
  using Limits = std::numeric_limits<std::int32_t>;
  // Adding in 64 bits and then limiting avoids an overflow: 2'147'483'600 + 100 is stored as
  // 2'147'483'647.
  Set(id,
      static_cast<std::int32_t>(
          std::clamp<std::int64_t>(std::int64_t{Get(id)} + amount, Limits::min(), Limits::max())));
}

void ResourcesValue::Set(std::string_view id, std::int32_t amount) {
  const std::string key = stringExtensions::ToUpper(id);
  const auto found = std::ranges::find(entries, key, &ResourcesEntry::id);
  if (found == entries.end())
    entries.push_back({key, amount});
  else
    found->amount = amount;
}

}  // namespace PlayerProgress
