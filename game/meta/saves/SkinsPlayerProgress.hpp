#pragma once

#include "game/meta/saves/JsonSaveObject.hpp"
#include "game/meta/tables/SkinID.hpp"

#include <cstdint>
#include <vector>

namespace PlayerProgress {

struct SkinProgress {
  std::int32_t level = 0;   // 1: owned
  bool isNewAlert = false;  // until the player has looked at the skin
  FIELDS(level, isNewAlert)

  void AddLevel(bool isNotify) { *this = {1, isNotify}; }
  void KillAlert() { isNewAlert = false; }
};

struct SkinValue {
  SkinID equipped{};
  std::vector<SkinProgress> own;  // by SkinID; grows on demand
  FIELDS(equipped, own)

  void Reset() { *this = {}; }
  void Mend();
  // The first skin is always owned.
  SkinProgress Get(SkinID id);
  void Give(SkinID id) { grownTo(own, engine::toInt(id)).AddLevel(true); }
  void KillAlert(SkinID id) { grownTo(own, engine::toInt(id)).KillAlert(); }
  bool IsAnyNewAlerts() const;
};

class SkinsPlayerProgress : public JsonSaveObject<SkinValue> {
public:
  std::string_view KEY() const override { return "Skins"; }
  FIELDS(value)
};

}  // namespace PlayerProgress
