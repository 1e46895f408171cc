/*
 * Answers questions about accessories from the table in the asset. The getters go through row(),
 * which turns a type into a table entry, so the position of an entry alone decides which accessory
 * it describes.
 */
#include "game/presentation/characters/AccessoriesAsset.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Sprite.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/presentation/characters/CatalogueRow.hpp"
#include "game/util/Tools.hpp"
#include "game/util/gameplay/Gval.hpp"

ASSET(AccessoriesAsset, engine::ConfigAsset);

const AccessoriesAsset::Accessory& AccessoriesAsset::row(AccessoryType type) const {
  // Static, because a reference to it is returned. Handling `None` here keeps it away from
  // catalogueRow, which would log it as a missing row.
  static const Accessory nothing;
  return type == AccessoryType::None ? nothing : catalogueRow(Accessories, type, "AccessoryType");
}

IntValueFlag AccessoriesAsset::GetAccessoryUnlockSaveValue(AccessoryType type) const {
  if (type == AccessoryType::None) Log::WriteError("Invalid accessoryType");
  return row(type).UnlockSaveValue;
}

engine::Asset<engine::Sprite> AccessoriesAsset::GetAccessoryImage(AccessoryType type) const {
  return type == AccessoryType::None ? nullptr : ResLoad::GetImage(row(type).AccesoryImage);
}

bool AccessoriesAsset::HasAccessoryThisMechanic(AccessoryType type, AccessoryMechanicFlags mechanic) const {
  // The test for `None` comes first, so an absent accessory never matches, whatever the flag is.
  return type != AccessoryType::None && Gval::accessoryMechanicCheck(mechanic, row(type).AccessoryMechanics);
}

bool AccessoriesAsset::HasAppearanceFlag(AccessoryType type, AccessoryAppearanceFlags flag) const {
  return type != AccessoryType::None && Tools::flagCheck(row(type).AppearanceFlags, flag);
}
