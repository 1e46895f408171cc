#pragma once

#include "engine/content/Asset.hpp"
#include "game/meta/tables/Rarity.hpp"
#include "game/meta/tables/TriggerAction.hpp"
#include "game/meta/tables/VictoryRoadTier.hpp"

#include <string>
#include <string_view>
#include <vector>

// One gadget. Boosts are in percent at the starting level of the gadget's rarity; each further level adds the growth.
struct GadgetConfigValue {
  static constexpr std::string_view SKATEBOARD_ID = "EQ_20001";

  std::string iD;
  std::string itemName;
  Rarity rarity{};
  std::string type;
  std::string modifier;
  TriggerAction chargeAction{};
  std::int32_t chargeTime = 0;  // above 0: the gadget charges up instead of cooling down
  TriggerAction triggerAction{};
  float defaultBoost = 0;
  float growthPerLevel = 0;
  std::string maxLevelBoost;  // as the screens show it for the last level
  std::int32_t cooldown = 0;  // seconds
  std::int32_t duration = 0;  // seconds; 0: without end
  std::string itemDescription;
  VictoryRoadTier tierUnlock{};  // the league in whose chests the gadget can appear as a new one
  bool isDurationFreezeWhenNotInUse = false;
  float run = 0, runGrowth = 0;
  std::string runMax;
  float climb = 0, climbGrowth = 0;
  std::string climbMax;
  float wallrun = 0, wallrunGrowth = 0;
  std::string wallrunMax;
  FIELDS(iD,
      itemName,
      rarity,
      type,
      modifier,
      chargeAction,
      chargeTime,
      triggerAction,
      defaultBoost,
      growthPerLevel,
      maxLevelBoost,
      cooldown,
      duration,
      itemDescription,
      tierUnlock,
      isDurationFreezeWhenNotInUse,
      run,
      runGrowth,
      runMax,
      climb,
      climbGrowth,
      climbMax,
      wallrun,
      wallrunGrowth,
      wallrunMax)

  // These return the boost in percent, `level` levels above the starting level.
  float GetRunBoost(std::int32_t level) const { return run + runGrowth * static_cast<float>(level); }
  float GetClimbBoost(std::int32_t level) const { return climb + climbGrowth * static_cast<float>(level); }
  float GetWallRunBoost(std::int32_t level) const { return wallrun + wallrunGrowth * static_cast<float>(level); }

  // Reads a row of a spreadsheet. Both functions throw for a malformed cell.
  static GadgetConfigValue Create(const std::vector<std::string>& row);
  static float GetPercent(std::string_view text);  // for texts such as "2.5%"
};

class GadgetConfigAsset : public engine::ConfigAsset {
public:
  std::vector<GadgetConfigValue> values;
  FIELDS(values)

  // Returns -1 if there is no such gadget.
  std::int32_t GetIndex(std::string_view id) const;
  // Returns an empty row, and logs a warning, if there is no such gadget.
  GadgetConfigValue Get(std::string_view id) const;
  std::vector<GadgetConfigValue> GetAllWithTier(VictoryRoadTier tier) const;
  std::vector<GadgetConfigValue> GetAllWithRarity(Rarity rarity) const;
  std::vector<GadgetConfigValue> GetAllWithRarityAndTier(Rarity rarity, VictoryRoadTier tier) const;
};
