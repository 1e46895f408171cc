/*
 * Looks up skins by id, position or reward, and the hints on how to obtain them.
 */
#include "game/meta/tables/SkinsAsset.hpp"

#include "engine/base/Registration.hpp"
#include "game/meta/tables/TableRows.hpp"

ASSET(SkinsAsset, engine::ConfigAsset);

ObtainInfo SkinsAsset::GetObtainInfo(ObtainBy obtainBy) const {
  return TableRows::first(obtains, TableRows::where(&ObtainInfo::obtainBy, obtainBy));
}

// Searches by value, so it does not depend on the order of `styles`, unlike GetSkinStyleByIndex.
// SkinID has no NONE entry, so the id in an empty record does not reveal a miss.
SkinStyle SkinsAsset::GetSkinStyleBySkinID(SkinID skinID) const {
  return TableRows::first(
      styles, TableRows::where(&SkinStyle::skinID, skinID), "No data for skinID:" + engine::nameOf(skinID));
}

SkinStyle SkinsAsset::GetSkinStyleByIndex(std::int32_t index) const {
  if (index >= 0 && index < std::ssize(styles)) return styles[static_cast<std::size_t>(index)];
  Log::WriteWarning("Skin style index out of range: " + std::to_string(index));
  return {};
}

SkinStyle SkinsAsset::GetSkinStyleSkinReward(SkinReward reward) const {
  return TableRows::first(styles, TableRows::where(&SkinStyle::skinReward, reward));
}

// Converts the name to its enumerator first, then uses the overload above.
SkinStyle SkinsAsset::GetSkinStyleSkinReward(std::string_view rewardName) const {
  if (const auto reward = engine::parse<SkinReward>(rewardName)) return GetSkinStyleSkinReward(*reward);
  Log::WriteWarning("Invalid skin reward");
  return {};
}
