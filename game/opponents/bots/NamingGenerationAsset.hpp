#pragma once

#include "engine/content/Asset.hpp"

#include <string>
#include <vector>

// Names for opponents to draw from.
class NamingGenerationAsset : public engine::ConfigAsset {
public:
  std::vector<std::string> nameData;
  FIELDS(nameData)
};
