#pragma once

#include "engine/base/Enum.hpp"

// Names one text of the game. The list is in Loc.hpp; a header that only stores a value does not need it.
enum class LocId : std::int32_t;
const engine::EnumTable& enumTableOf(LocId id);
