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

// The accessories that characters can wear. For `None` the functions return 0, null, false or an empty text.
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

  // The first entry is accessory 1, because `None` has no entry.
  std::vector<Accessory> Accessories;
  FIELDS(Accessories)

  // Logs an error for `None`.
  IntValueFlag GetAccessoryUnlockSaveValue(AccessoryType type) const;
  std::int32_t GetAccessoryUnlockType(AccessoryType type) const { return row(type).UnlockType; }
  std::int32_t GetAccessoryUnlockPrice(AccessoryType type) const { return row(type).UnlockPrice; }
  const std::string& GetAccessoryName(AccessoryType type) const { return row(type).AccessoryName; }
  engine::Asset<engine::Sprite> GetAccessoryImage(AccessoryType type) const;
  // True if the accessory has all bits of `mechanic`.
  bool HasAccessoryThisMechanic(AccessoryType type, AccessoryMechanicFlags mechanic) const;
  bool HasAppearanceFlag(AccessoryType type, AccessoryAppearanceFlags flag) const;

private:
  const Accessory& row(AccessoryType type) const;
};
