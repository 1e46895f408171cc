/*
 * Keeps the player's gadgets in a list searched by id, together with the id of the equipped one.
 * Lookups and changes by id go through `TryGetIndex`, so that even a question about an unknown
 * gadget lengthens the list. An entry in `own` therefore does not prove ownership; only a level
 * above 0 does. Changes stay in memory until the caller saves the record.
 */
#include "game/meta/saves/GadgetPlayerProgression.hpp"

#include "game/meta/tables/GadgetLevelUpCostConfigAsset.hpp"

#include <algorithm>

namespace PlayerProgress {

// Limits the levels, and unequips a gadget that is not owned. Otherwise a tutorial would wait for an upgrade or a
// choice that the game never offers.
void GadgetPlayerProgressionValue::Mend() {
  // Only the upper end is limited here, since `Load` has dealt with negative numbers before it
  // calls `Mend`.
  for (GadgetProgress& gadget : own) gadget.level = std::min(gadget.level, GadgetLevelUpCostConfig::MAX_LEVEL);
  // `TryGetIndex` would add the unknown gadget instead of reporting it. The index is tested first
  // because -1 must not reach `own[index]`.
  if (const std::int32_t index = GetIndex(equipped); index < 0 || own[index].level == 0) equipped.clear();
}

std::string GadgetPlayerProgressionValue::EquippedOrFirstOwn() const {
  if (!equipped.empty()) return equipped;
  const auto found = std::ranges::find_if(own, [](const GadgetProgress& gadget) { return gadget.level > 0; });
  return found == own.end() ? std::string() : found->gadgetId;
}

GadgetProgress GadgetPlayerProgressionValue::Get(std::string_view id) {
  const std::int32_t index = TryGetIndex(id);
  // The caller gets a copy, so changing it does not change the list.
  return index >= 0 ? own[index] : GadgetProgress{};
}

void GadgetPlayerProgressionValue::AddLevel(std::string_view id, std::int32_t levels) {
  if (const std::int32_t index = TryGetIndex(id); index >= 0) own[index].AddLevel(levels);
}

void GadgetPlayerProgressionValue::SetLevel(std::string_view id, std::int32_t level) {
  if (const std::int32_t index = TryGetIndex(id); index >= 0) own[index].SetLevel(level);
}

void GadgetPlayerProgressionValue::AddPoints(std::string_view id, std::int32_t points) {
  if (const std::int32_t index = TryGetIndex(id); index >= 0) own[index].AddPoints(points);
}

void GadgetPlayerProgressionValue::SetPoints(std::string_view id, std::int32_t points) {
  if (const std::int32_t index = TryGetIndex(id); index >= 0) own[index].SetPoints(points);
}

void GadgetPlayerProgressionValue::SetIsNew(std::string_view id, bool isNew) {
  if (const std::int32_t index = TryGetIndex(id); index >= 0) own[index].SetIsNew(isNew);
}

bool GadgetPlayerProgressionValue::IsAnyNewAlerts() const { return std::ranges::any_of(own, &GadgetProgress::isNew); }

bool GadgetPlayerProgressionValue::IsFirstOwnGadget() const {
  return std::ranges::any_of(own, [](const GadgetProgress& gadget) {
    return gadget.level != 0 && gadget.level != GadgetLevelUpCostConfig::MAX_LEVEL;
  });
}

std::int32_t GadgetPlayerProgressionValue::GetIndex(std::string_view id) const {
  const auto found = std::ranges::find(own, id, &GadgetProgress::gadgetId);
  // Without the test for an empty id, an entry whose own id is empty would match.
  return id.empty() || found == own.end() ? -1 : static_cast<std::int32_t>(found - own.begin());
}

std::int32_t GadgetPlayerProgressionValue::TryGetIndex(std::string_view id) {
  if (const std::int32_t index = GetIndex(id); index >= 0 || id.empty()) return index;
  // Growing the list can move its entries, which invalidates references to them; indexes stay
  // valid.
  own.push_back({std::string(id)});
  return static_cast<std::int32_t>(own.size()) - 1;
}

}  // namespace PlayerProgress
