#pragma once

#include "engine/content/Asset.hpp"
#include "game/framework/resources/ResourceNames.hpp"
#include "game/persistence/save/SaveValues.hpp"
#include "game/presentation/characters/Character.hpp"

#include <cstdint>
#include <string>
#include <vector>

namespace engine {
class Sprite;
}

// What characters can wear. None answers with 0, nothing or false.
class AccessoriesAsset : public engine::ConfigAsset {
public:
  struct Accessory {
    ::AccessoryType AccessoryType{};
    std::string AccessoryName;
    ResourceNames::Images AccesoryImage{};
    IntValueFlag UnlockSaveValue{};
    std::int32_t UnlockType = 0;
    std::int32_t UnlockPrice = 0;
    AccessoryMechanicFlags AccessoryMechanics{};
    AccessoryAppearanceFlags AppearanceFlags{};
    FIELDS(AccessoryType,
        AccessoryName,
        AccesoryImage,
        UnlockSaveValue,
        UnlockType,
        UnlockPrice,
        AccessoryMechanics,
        AppearanceFlags)
  };

  // The first one is accessory 1: None has no entry.
  std::vector<Accessory> Accessories;
  FIELDS(Accessories)

  // To ask this of None is an error.
  IntValueFlag GetAccessoryUnlockSaveValue(AccessoryType type) const;
  std::int32_t GetAccessoryUnlockType(AccessoryType type) const { return row(type).UnlockType; }
  std::int32_t GetAccessoryUnlockPrice(AccessoryType type) const { return row(type).UnlockPrice; }
  const std::string& GetAccessoryName(AccessoryType type) const { return row(type).AccessoryName; }
  engine::Asset<engine::Sprite> GetAccessoryImage(AccessoryType type) const;
  // Whether it has all of these bits.
  bool HasAccessoryThisMechanic(AccessoryType type, AccessoryMechanicFlags mechanic) const;
  bool HasAppearanceFlag(AccessoryType type, AccessoryAppearanceFlags flag) const;

private:
  const Accessory& row(AccessoryType type) const;
};
