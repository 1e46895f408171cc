#pragma once

#include "engine/content/Asset.hpp"

#include <string>
#include <vector>

// A list of names for opponents.
class NamingGenerationAsset : public engine::ConfigAsset {
public:
  // Returns different names in random order, fewer than `amount` if the list is shorter.
  std::vector<std::string> GetRandomNames(std::int32_t amount) const;

  std::vector<std::string> nameData;
  FIELDS(nameData)
};
