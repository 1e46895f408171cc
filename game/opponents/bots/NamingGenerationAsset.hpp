#pragma once

#include "engine/content/Asset.hpp"

#include <string>
#include <vector>

// Names for opponents to draw from.
class NamingGenerationAsset : public engine::ConfigAsset {
public:
  // No name twice; fewer when there are not so many.
  std::vector<std::string> GetRandomNames(std::int32_t amount) const;

  std::vector<std::string> nameData;
  FIELDS(nameData)
};
