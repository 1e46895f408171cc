#pragma once

#include "engine/base/Enum.hpp"

ENUM(Rarity, std::int32_t, NONE, Common, Rare, Epic, Legendary)
// As bits, with a name for each mixture.
ENUM(RarityFlag, std::int32_t, NONE, Common, Rare, RareCommon, Epic, EpicCommon, EpicRare, EpicRareCommon, Legendary)
