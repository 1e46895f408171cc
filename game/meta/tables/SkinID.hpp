#pragma once

#include "engine/base/Enum.hpp"

// The skins of the hero. Each skin is drawn as the character of the same name.
// clang-format off
ENUM(SkinID, std::int32_t,
     Mabbet, Mabbet_Colour01_, Mabbet_Colour02_, Mabbet_Colour03_, Mabbet_Colour04_, Mabbet_Colour05_,
     Mabbet_Colour06_, Mabbet_Colour07_, Mabbet_Colour08_, Mabbet_Colour09_, Mabbet_Colour10_, COUNT)
// clang-format on
