#pragma once

#include "engine/base/Enum.hpp"

// Names one text of the game. The list is in TextIds.hpp; only files that name a text need it.
enum class LocId : std::int32_t;
const engine::EnumTable& enumTableOf(LocId id);
