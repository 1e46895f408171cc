#pragma once

#include "engine/content/Asset.hpp"

namespace engine {

// A plain text or table file.
class TextAsset : public AssetObject {
public:
  std::string text;
};

}  // namespace engine
