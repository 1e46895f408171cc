#pragma once

#include "engine/content/Asset.hpp"
#include "game/persistence/save/SaveValues.hpp"
#include "game/presentation/characters/Character.hpp"

#include <string>
#include <vector>

// What characters can wear.
class AccessoriesAsset : public engine::ConfigAsset {
public:
  struct Accessory {
    ::AccessoryType AccessoryType{};
    std::string AccessoryName;
    IntValueFlag UnlockSaveValue{};
    FIELDS(AccessoryType, AccessoryName, UnlockSaveValue)
  };

  // The first one is accessory 1: None has no entry.
  std::vector<Accessory> Accessories;
  FIELDS(Accessories)
};
