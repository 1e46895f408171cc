#pragma once

#include "engine/base/Enum.hpp"

ENUM(Rarity, std::int32_t, NONE, Common, Rare, Epic, Legendary)
// Rarities as bits, with a name for each combination.
ENUM(RarityFlag, std::int32_t, NONE, Common, Rare, RareCommon, Epic, EpicCommon, EpicRare, EpicRareCommon, Legendary)
