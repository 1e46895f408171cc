/*
 * Parses gadget rows and answers queries on the finished table. Create reads the plain cells
 * first, then three groups of boost cells through GetPercent, and finally picks one group as the
 * default boost. Queries by id go through GetIndex, while the filters return copies of the
 * matching rows.
 */
#include "game/meta/tables/GadgetConfigAsset.hpp"

#include "engine/base/Registration.hpp"
#include "game/meta/tables/TableRows.hpp"

#include <charconv>
#include <tuple>

ASSET(GadgetConfigAsset, engine::ConfigAsset);

float GadgetConfigValue::GetPercent(std::string_view text) {
  // `refuse` must not return here, because `text.back()` below needs at least one character.
  if (text.empty()) TableRows::Cells::refuse(text);
  float percent = 0;
  // Parses up to, but not including, the last character, and the number must fill that whole
  // range: "2.5%" gives 2.5, while "2.5 %" and "%" are refused. `from_chars` also takes no leading
  // space or plus sign.
  const auto [end, error] = std::from_chars(text.data(), &text.back(), percent);
  if (error != std::errc() || end != &text.back()) TableRows::Cells::refuse(text);
  return percent;
}

GadgetConfigValue GadgetConfigValue::Create(const std::vector<std::string>& row) {
  const TableRows::Cells cells(row);
  // Reads three neighbouring cells: base, growth per level, and the text for the last level.
  // Column 8 thus covers 8 to 10. An empty base or growth is refused, so an unused boost still
  // needs a text such as "0%".
  const auto boostAt = [&](std::size_t column) {
    return std::tuple(GetPercent(cells.text(column)), GetPercent(cells.text(column + 1)), cells.text(column + 2));
  };
  constexpr std::size_t runColumn = 8, climbColumn = 16, wallrunColumn = 19;

  GadgetConfigValue gadget{.iD = cells.text(0),
      .itemName = cells.text(1),
      .rarity = cells.name<Rarity>(2),
      .type = cells.text(3),
      .modifier = cells.text(4),
      .chargeAction = cells.name<TriggerAction>(5),
      .chargeTime = cells.integer(6),
      .triggerAction = cells.name<TriggerAction>(7),
      .cooldown = cells.integerOrZero(11),
      .duration = cells.integerOrZero(12),
      .itemDescription = cells.text(13),
      .tierUnlock = cells.name<VictoryRoadTier>(14),
      .isDurationFreezeWhenNotInUse = cells.boolean(15)};
  std::tie(gadget.run, gadget.runGrowth, gadget.runMax) = boostAt(runColumn);
  std::tie(gadget.climb, gadget.climbGrowth, gadget.climbMax) = boostAt(climbColumn);
  std::tie(gadget.wallrun, gadget.wallrunGrowth, gadget.wallrunMax) = boostAt(wallrunColumn);
  // Copies the boost that belongs to the trigger. Triggers other than RUN and WALLRUN take the
  // climb columns.
  std::tie(gadget.defaultBoost, gadget.growthPerLevel, gadget.maxLevelBoost) =
      boostAt(gadget.triggerAction == TriggerAction::RUN       ? runColumn
              : gadget.triggerAction == TriggerAction::WALLRUN ? wallrunColumn
                                                               : climbColumn);
  return gadget;
}

std::int32_t GadgetConfigAsset::GetIndex(std::string_view id) const {
  if (id.empty()) {
    Log::WriteWarning("Cannot be null");
    return -1;
  }
  const auto found = std::ranges::find(values, id, &GadgetConfigValue::iD);
  return found == values.end() ? -1 : static_cast<std::int32_t>(found - values.begin());
}

// An empty id logs two warnings, one in GetIndex and one here.
GadgetConfigValue GadgetConfigAsset::Get(std::string_view id) const {
  if (const std::int32_t index = GetIndex(id); index >= 0) return values[static_cast<std::size_t>(index)];
  Log::WriteWarning("no such id");
  return {};
}

std::vector<GadgetConfigValue> GadgetConfigAsset::GetAllWithTier(VictoryRoadTier tier) const {
  return TableRows::all(values, TableRows::where(&GadgetConfigValue::tierUnlock, tier));
}

std::vector<GadgetConfigValue> GadgetConfigAsset::GetAllWithRarity(Rarity rarity) const {
  return TableRows::all(values, TableRows::where(&GadgetConfigValue::rarity, rarity));
}

// Needs its own predicate because `where` compares a single member.
std::vector<GadgetConfigValue> GadgetConfigAsset::GetAllWithRarityAndTier(Rarity rarity, VictoryRoadTier tier) const {
  return TableRows::all(
      values, [=](const GadgetConfigValue& row) { return row.rarity == rarity && row.tierUnlock == tier; });
}
