#pragma once

#include "engine/content/Asset.hpp"
#include "engine/graphics/Sprite.hpp"
#include "game/meta/tables/Rarity.hpp"
#include "game/meta/tables/SkinID.hpp"

#include <string>
#include <string_view>
#include <vector>

ENUM(ObtainBy, std::int32_t, NONE, Shop, VictoryRoad, COUNT)
// The names of the skins in reward groups.
// clang-format off
ENUM(SkinReward, std::int32_t,
     NONE, COMMON_SKIN_1, COMMON_SKIN_2, COMMON_SKIN_3, COMMON_SKIN_4, COMMON_SKIN_5, COMMON_SKIN_6, COMMON_SKIN_7,
     COMMON_SKIN_8, COMMON_SKIN_9, COMMON_SKIN_10, RARE_SKIN_1, RARE_SKIN_2, RARE_SKIN_3, RARE_SKIN_4, RARE_SKIN_5,
     EPIC_SKIN_1, EPIC_SKIN_2, EPIC_SKIN_3, EPIC_SKIN_4, COUNT)
// clang-format on

struct SkinStyle {
  std::string display;
  engine::Asset<engine::Sprite> sprite;  // the portrait
  SkinReward skinReward{};
  SkinID skinID{};
  Rarity rarity{};
  ObtainBy obtainBy{};
  std::int32_t colorChoice = 0;
  FIELDS(display, sprite, skinReward, skinID, rarity, obtainBy, colorChoice)
};

// What a locked skin shows about how to get it.
struct ObtainInfo {
  ObtainBy obtainBy{};
  engine::Asset<engine::Sprite> icon;
  std::string detail;
  FIELDS(obtainBy, icon, detail)
};

// The look-ups return an empty record if nothing matches.
class SkinsAsset : public engine::ConfigAsset {
public:
  bool isEnabled = false;
  std::vector<SkinStyle> styles;  // in the order of SkinID
  std::vector<ObtainInfo> obtains;
  FIELDS(isEnabled, styles, obtains)

  ObtainInfo GetObtainInfo(ObtainBy obtainBy) const;
  SkinStyle GetSkinStyleBySkinID(SkinID skinID) const;
  SkinStyle GetSkinStyleByIndex(std::int32_t index) const;
  SkinStyle GetSkinStyleSkinReward(SkinReward reward) const;
  SkinStyle GetSkinStyleSkinReward(std::string_view rewardName) const;
};
