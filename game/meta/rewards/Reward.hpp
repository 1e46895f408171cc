#pragma once

#include "game/meta/tables/Rarity.hpp"
#include "game/meta/tables/SkinID.hpp"
#include "game/meta/tables/StatType.hpp"

#include <optional>
#include <string>

// One thing that the player was given, as the reward screens show it.
struct Reward {
  std::string header;
  std::string subheader;
  StatType stat{};       // of a token
  Rarity rarity{};       // of a token or gadget
  std::string currency;  // its id; empty for other rewards
  // Whose shards these are. None for other rewards, empty when no gadget could be chosen.
  std::optional<std::string> gadget;
  SkinID skinID{};
  std::int32_t amount = 0;
  bool isNewGadget = false;  // was not owned when it was drawn
  std::string theme;
};
