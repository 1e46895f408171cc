/*
 * Draws random names from the list, skipping those already drawn.
 */
#include "game/opponents/bots/NamingGenerationAsset.hpp"

#include "engine/base/Registration.hpp"
#include "game/util/collections/ListExtensions.hpp"

#include <algorithm>
#include <set>

ASSET(NamingGenerationAsset, engine::ConfigAsset);

std::vector<std::string> NamingGenerationAsset::GetRandomNames(std::int32_t amount) const {
  // The number of distinct names bounds the loop: a list of A, A, B yields at most two names,
  // however many are requested.
  const std::set<std::string_view> distinct(nameData.begin(), nameData.end());
  std::vector<std::string> names;
  while (std::ssize(names) < amount && names.size() < distinct.size()) {
    const std::string& drawn = ListExtensions::GetRandom(nameData);
    if (std::ranges::find(names, drawn) == names.end()) names.push_back(drawn);
  }
  return names;
}
