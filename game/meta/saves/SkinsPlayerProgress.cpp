/*
 * Corrects an invalid equipped skin and looks up skins in a list indexed by `SkinID`.
 */
#include "game/meta/saves/SkinsPlayerProgress.hpp"

#include <algorithm>

namespace PlayerProgress {

void SkinValue::Mend() {
  if (equipped < SkinID::Mabbet || equipped >= SkinID::COUNT) equipped = SkinID::Mabbet;
}

SkinProgress SkinValue::Get(SkinID id) {
  SkinProgress& skin = grownTo(own, engine::toInt(id));
  // Each lookup marks the first skin as owned, which also ends its alert.
  if (id == SkinID::Mabbet) skin.AddLevel(false);
  return skin;
}

bool SkinValue::IsAnyNewAlerts() const { return std::ranges::any_of(own, &SkinProgress::isNewAlert); }

}  // namespace PlayerProgress
