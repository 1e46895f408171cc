#pragma once

#include "engine/content/Asset.hpp"

#include <string>
#include <string_view>
#include <vector>

// The reward for a row of the victory road, or for a race of an event.
struct RewardGroup {
  std::string groupID;
  std::string rewardType;
  std::string itemID;
  std::string topDisplay;
  std::string bottomDisplay;
  std::int32_t quantity = 0;
  FIELDS(groupID, rewardType, itemID, topDisplay, bottomDisplay, quantity)

  bool IsEmpty() const { return groupID.empty(); }
  bool IsSkin() const { return rewardType == "Skin"; }
  bool IsRandomSkin() const { return rewardType == "Random Skin"; }
  bool IsThemeKey() const { return rewardType == "Theme Key"; }
  bool IsGadget() const { return rewardType == "Gadget"; }
  bool IsGachaChest() const { return rewardType == "Gacha Chest"; }
  bool IsCurrency() const { return rewardType == "Currency"; }
};

class RewardGroupAsset : public engine::ConfigAsset {
public:
  std::vector<RewardGroup> rewardGroups;
  FIELDS(rewardGroups)

  // `groupID` may be in upper or lower case. Returns an empty group if there is none with this id.
  RewardGroup Get(std::string_view groupID) const;
  // Only writes `i` to the debug log.
  void Validate(std::int32_t i) const;
};
