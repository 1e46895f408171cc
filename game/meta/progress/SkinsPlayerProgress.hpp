#pragma once

#include "game/meta/progress/JsonSaveObject.hpp"

#include <cstdint>
#include <vector>

// The skins of the hero; the character of the same name wears it.
// clang-format off
ENUM(SkinID, std::int32_t,
     Mabbet, Mabbet_Colour01_, Mabbet_Colour02_, Mabbet_Colour03_, Mabbet_Colour04_, Mabbet_Colour05_,
     Mabbet_Colour06_, Mabbet_Colour07_, Mabbet_Colour08_, Mabbet_Colour09_, Mabbet_Colour10_, COUNT)
// clang-format on

namespace PlayerProgress {

struct SkinProgress {
  std::int32_t level = 0;   // 1: owned
  bool isNewAlert = false;  // not looked at yet
  FIELDS(level, isNewAlert)
};

struct SkinValue {
  SkinID equipped{};
  std::vector<SkinProgress> own;  // by SkinID
  FIELDS(equipped, own)

  void Reset() { *this = {}; }
};

class SkinsPlayerProgress : public JsonSaveObject<SkinValue> {
public:
  std::string_view KEY() const override { return "Skins"; }
  FIELDS(value)
};

}  // namespace PlayerProgress
