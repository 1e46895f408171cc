#pragma once

#include "game/meta/tables/Rarity.hpp"
#include "game/meta/tables/SkinID.hpp"
#include "game/meta/tables/StatType.hpp"

#include <optional>
#include <string>

// One reward that the player was given, as the reward screens show it.
struct Reward {
  std::string header;
  std::string subheader;
  StatType stat{};       // the stat of a token
  Rarity rarity{};       // the rarity of a token or gadget
  std::string currency;  // id of the currency; empty for other rewards
  // The id of the gadget whose shards these are. Null for other rewards; an empty id if no gadget could be chosen.
  std::optional<std::string> gadget;
  SkinID skinID{};
  std::int32_t amount = 0;
  bool isNewGadget = false;  // the player did not own the gadget when it was drawn
  std::string theme;
};
