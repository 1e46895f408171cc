/*
 * Adjusts the game's general configuration for A/B tests, answers lookups in it and checks whether
 * a loaded copy is complete enough to play with. `ApplyAbTestGroup` passes each list of a group to
 * a helper that overwrites fields of this object, except for block overrides, which change the
 * site templates held by `ResLoad`. The lookups log an error and return null or a default value
 * when a key has no entry. `MissingField` compares a copy with the shipped configuration and also
 * inspects the A/B groups, because their values are written later without a range check.
 */
#include "game/framework/config/GeneralConfigsAsset.hpp"

#include "engine/base/Registration.hpp"
#include "game/framework/config/SettingsBase.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/track/SiteTemplate.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/runner/skills/GadgetData.hpp"
#include "game/util/Tools.hpp"

#include <algorithm>

ASSET(GeneralConfigsAsset, SerializedConfigAsset);

using AbTestGroup = GeneralConfigsAsset::AbTestGroup;

namespace {

// Applies one change. Plain fields are overwritten, so if a group names the same one twice, the
// later entry wins. The movement speeds go through the override methods of the runner settings
// instead, with separate calls for a multiplier and an absolute value.
void applyFloat(GeneralConfigsAsset& to, const AbTestGroup::FloatValue& change) {
  using Type = GeneralConfigsAsset::AB_TEST_VALUES_FLOAT;
  auto& runner = to.BasicRunnerSettings;
  const float value = change.value;
  switch (change.type) {
    case Type::MovementSpeedMult_Basic: return runner.OverrideMovementSpeed(value);
    case Type::MovementSpeedMultMax_Basic: return runner.OverrideMaxMovementSpeed(value);
    // The "Everything" types stand for two changes at once, the speed and its maximum, so a group
    // needs just one entry to alter both.
    case Type::MovementSpeedMultEverything:
      runner.OverrideMovementSpeed(value);
      return runner.OverrideMaxMovementSpeed(value);
    case Type::MovementSpeedAbs_Basic: return runner.OverrideMovementSpeedAbs(value);
    case Type::MovementSpeedAbsMax_Basic: return runner.OverrideMaxMovementSpeedAbs(value);
    case Type::MovementSpeedAbsEverything:
      runner.OverrideMovementSpeedAbs(value);
      return runner.OverrideMaxMovementSpeedAbs(value);
    case Type::CharacterScale: to.CharacterScale = value; return;
    case Type::JunctionRotationTime: to.JunctionRotationTime = value; return;
    case Type::StuntBlockSpacing: to.StuntBlockSpacing = value; return;
    case Type::MissionWinFlashOnDuration: to.uiSettings.MissionWinFlashOnDuration = value; return;
    case Type::MissionWinFlashOffDuration: to.uiSettings.MissionWinFlashOffDuration = value; return;
    case Type::MultiplayerDeltaNeededToDeadGhostToChangePosition:
      to.multiplayerSettings.deltaNeededToDeadGhostToChangePosition = value;
      return;
    case Type::None:
    case Type::MAX: return;
  }
}

void applyInt(GeneralConfigsAsset& to, const AbTestGroup::IntValue& change) {
  using Type = GeneralConfigsAsset::AB_TEST_VALUES_INT;
  const std::int32_t value = change.value;
  // There is no default case, so a compiler that warns about unhandled enumerators can point out a
  // new type that has no field assigned here.
  switch (change.type) {
    case Type::MissionEnergyMax: to.MissionEnergyMax = value; return;
    case Type::MissionEnergyRecoveryInterval: to.MissionEnergyRecoveryInterval = value; return;
    case Type::ChestTimerHours: to.ChestTimerInHours = value; return;
    case Type::SpeedIncreaseSteps: to.SpeedIncreaseSteps = value; return;
    case Type::RunSpeedIncreaseDistance: to.RunSpeedIncreaseDistance = value; return;
    case Type::MaxBlocksAvailableInList: to.siteValues.maxBlocksInAvailableList = value; return;
    case Type::GameEndAdMultiplier: to.gameEndAdMultiplier = value; return;
    case Type::SingleRunBonusCoins: to.singleRunBonusCoins = value; return;
    case Type::MissionDefaultMinSpeed1: to.missionSettings.defaultMinSpeed1 = value; return;
    case Type::MissionDefaultMaxSpeed1: to.missionSettings.defaultMaxSpeed1 = value; return;
    case Type::MissionDefaultMinSpeed2: to.missionSettings.defaultMinSpeed2 = value; return;
    case Type::MissionDefaultMaxSpeed2: to.missionSettings.defaultMaxSpeed2 = value; return;
    case Type::MissionDefaultMinSpeed3: to.missionSettings.defaultMinSpeed3 = value; return;
    case Type::MissionDefaultMaxSpeed3: to.missionSettings.defaultMaxSpeed3 = value; return;
    case Type::SetAllCharacterPrices: to.characterUnlocks.allCharacterOverridePrice = value; return;
    case Type::RunCountForForcedAd: to.RunCountForForcedAd_Android = value; return;
    case Type::StartupSequenceIndex: to.StartupSequenceIndex = value; return;
    case Type::MPAvailabilityAfterMissionId: to.MPAvailableAfterMission = value; return;
    case Type::MaxSimultaneousResourceLoads: to.performanceSettings.maxSimultaneousResourceLoads = value; return;
    case Type::GhostDataFindMode:
      to.multiplayerSettings.ghostDataFindMode = static_cast<GhostDataFindMode>(value);
      return;
    case Type::AiDifficultyGroup: to.AiDifficultyGroup = value; return;
    case Type::VictoryRoadGroup: to.VictoryRoadGroup = value; return;
    case Type::GadgetConfigGroup: to.GadgetConfigGroup = value; return;
    // These types are accepted but leave the configuration unchanged.
    case Type::None:
    case Type::MissionEnergyInitialAmount:
    case Type::MAX: return;
  }
}

void applyColor(GeneralConfigsAsset& to, const AbTestGroup::ColorValue& change) {
  if (change.type != GeneralConfigsAsset::AB_TEST_VALUES_COLOR::ObjectRandomizeColorPalette) return;
  auto& palette = to.ObjectRandomizeColorPalette;
  // The index comes from the group's data, so it is checked before use. With 5 colors, 0 to 4 are
  // valid, and 5 or -1 is logged and skipped.
  if (change.index < 0 || change.index >= static_cast<std::int32_t>(palette.size()))
    return Log::WriteError("ObjectRandomizeColorPalette index oob " + std::to_string(change.index));
  palette[change.index] = change.value;
}

// Replaces blocks of sites. Each site also keeps its original blocks, so that the loader can restore them.
void overrideBlocks(ResLoad& resload, const std::vector<AbTestGroup::BlockOverride>& overrides) {
  const auto replace = [](engine::Asset<BlockInfo>& present, engine::Asset<BlockInfo>& original, const auto& blocks) {
    if (!blocks) return false;
    // The original is stored only while none is stored yet, and before the present blocks are
    // replaced. If a site holds A and is overridden with B and then C, it ends with C present and
    // A as its original.
    if (!original) original = present;
    present = blocks;
    return true;
  };
  // Collects each altered site once, so that its blocks are categorized a single time after all
  // overrides are in place. The pointers are borrowed; `ResLoad` keeps the templates.
  std::vector<SiteTemplate*> changed;
  for (const auto& change : overrides) {
    const int number = engine::toInt(change.site);
    // The number is used as an index into `SiteTemplates`, so anything outside 1 to COUNT - 1 is
    // rejected first. The remaining overrides are still applied.
    if (number < 1 || number >= engine::toInt(Site::COUNT)) {
      Log::WriteError("site oob " + Tools::numberAndName(change.site));
      continue;
    }
    SiteTemplate* const site = resload.SiteTemplates[number].get();
    if (!site) continue;
    // Both replacements run before the test below. Calling them inside the `||` would skip the
    // transition blocks whenever the level blocks had been replaced.
    const bool level = replace(site->LevelBlockInfo, site->LevelBlockInfoOriginal, change.levelBlocks);
    const bool transition = replace(site->TransitionBlocks, site->TransitionBlocksOriginal, change.transitionBlocks);
    if ((level || transition) && std::find(changed.begin(), changed.end(), site) == changed.end())
      changed.push_back(site);
  }
  for (SiteTemplate* const site : changed) site->CategorizeBlocks();
}

void applyShopItems(GeneralConfigsAsset& to, const std::vector<AbTestGroup::AbTestValue_ShopItem>& changes) {
  // `entry` is the position in the group's list and only serves the error messages; `change.index`
  // is the position of the item to replace. A bad entry is logged and the others still apply. The
  // list is never extended: with 3 items, index 3 is an error.
  for (std::size_t entry = 0; entry < changes.size(); ++entry) {
    const auto& change = changes[entry];
    const std::string atEntry = " at index " + std::to_string(entry);
    auto& items = to.shop.PossibleFreeItems;
    if (change.productType != GeneralConfigsAsset::ShopItemType::PossibleFreeItems)
      Log::WriteError("Unhandled ShopItemType " + Tools::numberAndName(change.productType) + atEntry);
    else if (change.index < 0 || change.index >= static_cast<std::int32_t>(items.size()))
      Log::WriteError("ShopItem target index oob " + std::to_string(change.index) + " type " +
                      engine::nameOf(change.productType) + atEntry);
    else
      items[change.index] = change.shopItem;
  }
}

}  // namespace

void GeneralConfigsAsset::ApplyAbTestGroup(const AbTestGroup& group, ResLoad& resload) {
  // Only a runtime copy may be changed. The test comes first so that a call on the main asset
  // leaves the site templates untouched as well.
  if (!RuntimeVersion) return Log::WriteError("Cannot apply ab test group to main asset");
  for (const auto& change : group.floats) applyFloat(*this, change);
  for (const auto& change : group.ints) applyInt(*this, change);
  for (const auto& change : group.colors) applyColor(*this, change);
  // Shared by both flag lists. Each change touches just its own flag, and of two changes to the
  // same flag, the later one decides.
  const auto setFlag = [](std::int32_t& flags, const auto& change) {
    flags = change.enable ? Tools::flagSet(flags, change.flag) : Tools::flagClear(flags, change.flag);
  };
  for (const auto& change : group.flags) setFlag(BooleanFlags, change);
  for (const auto& change : group.flags2) setFlag(BooleanFlags2, change);
  overrideBlocks(resload, group.blockOverrides);
  applyShopItems(*this, group.shop);
}

// All three conditions must hold: the flag in this configuration, the feature switch for ads, and
// a player without the no-ads state. The save data is not consulted unless the first two are true.
bool GeneralConfigsAsset::IsForcedAdsEnabled() const {
  return CheckFlag(BOOLEANFLAGS::ForcedAdsEnabled) && SettingsBase::_instance->featuresAssetBase->showAdsEnabled &&
         !DataHandler::instance->HasNoAds();
}

const GeneralConfigsAsset::PowerupSpawnGroupSettings* GeneralConfigsAsset::GetPowerupSpawnGroupSettings(
    POWERUPSPAWNGROUP spawnGroup) const {
  const int number = engine::toInt(spawnGroup);
  // Groups are numbered from 1 but stored from 0. With 4 entries, group 1 gives entry 0 and group
  // 4 gives entry 3, while 0 and 5 are logged and give null, so callers must check the result. The
  // pointer leads into the list and must not outlive a change of it.
  if (number >= 1 && number <= static_cast<int>(DefaultSpawnGroupSettings.size()))
    return &DefaultSpawnGroupSettings[number - 1];
  Log::WriteError("POWERUPSPAWNGROUP oob " + Tools::numberAndName(spawnGroup));
  return nullptr;
}

GeneralConfigsAsset::CollisionEffectSettings GeneralConfigsAsset::GetCollisionEffectSettings(
    CollisionAnimType collisionAnimType) const {
  // Unlike the spawn groups, these rows are indexed directly from 0. A negative number would
  // become a huge `size_t`, so the single comparison covers both ends.
  const std::size_t row = engine::toInt(collisionAnimType);
  if (row < collisionEffectSettings.size()) return collisionEffectSettings[row];
  Log::WriteError("CollisionAnimType oob " + Tools::numberAndName(collisionAnimType));
  return {};
}

GeneralConfigsAsset::StuntVehicleSettings::VehicleInfo GeneralConfigsAsset::StuntVehicleSettings::GetVehicleInfo(
    VehicleType vehicleType) const {
  // The first entry of a matching type wins. The result is a copy, and a type without an entry
  // gives default values, so the error in the log is the only sign of a failed search.
  for (const VehicleInfo& info : vehicleInfos)
    if (info.vehicleType == vehicleType) return info;
  Log::WriteError("VehicleInfo not found " + engine::nameOf(vehicleType));
  return {};
}

namespace {

// Sums of such values, which are metres or steps, could overflow an int.
bool isExtreme(std::int32_t value) { return value < -1'000'000 || value > 1'000'000; }

// Examines the steps that a group would set, since `applyInt` stores them unchecked. Without this,
// a copy with a harmless value of its own could still receive an extreme one from a test.
bool hasExtremeSteps(const AbTestGroup& group) {
  return std::ranges::any_of(group.ints, [](const AbTestGroup::IntValue& change) {
    return change.type == GeneralConfigsAsset::AB_TEST_VALUES_INT::SpeedIncreaseSteps && isExtreme(change.value);
  });
}

}  // namespace

// Checks the fields without which no run could begin or end.
std::string_view GeneralConfigsAsset::MissingField(const SerializedConfigAsset& shipped) const {
  // The cast is unchecked, so `shipped` must really be a GeneralConfigsAsset. The method returns
  // the name of the first field that fails, or an empty view if all pass.
  const auto& whole = static_cast<const GeneralConfigsAsset&>(shipped);
  // Lists may be longer than the shipped ones but not shorter. With 4 shipped groups, a copy with
  // 3 is refused and one with 5 is accepted.
  if (DefaultSpawnGroupSettings.size() < whole.DefaultSpawnGroupSettings.size()) return "DefaultSpawnGroupSettings";
  if (siteValues.sites.size() < whole.siteValues.sites.size()) return "siteValues.sites";
  if (multiplayerSettings.qualifiers.size() < whole.multiplayerSettings.qualifiers.size())
    return "multiplayerSettings.qualifiers";
  // Missing gadget data only counts as a fault if the shipped configuration has some.
  if (!GadgetData && whole.GadgetData) return "GadgetData";
  // Three of these are 0 in a copy that does not name them.
  if (!(BasicRunnerSettings.MovementSpeed > 0)) return "MovementSpeed";
  // The form `!(x > 0)` also rejects NaN, which a test for `x <= 0` would let through.
  if (!(BasicRunnerSettings.wallClimbSpeed > 0)) return "wallClimbSpeed";
  if (!(BasicRunnerSettings.LiftUpSpeed > 0)) return "LiftUpSpeed";
  if (!(BasicRunnerSettings.LiftForwardSpeed > 0)) return "LiftForwardSpeed";

  constexpr std::int32_t mostOfACollectable = 1000;  // this many objects are created before the run begins
  for (const CollectableInfo& row : multiplayerCollectables)
    if (row.maxCount < 0 || row.maxCount > mostOfACollectable) return "multiplayerCollectables.maxCount";
  const CurveSettings& bends = BasicRunnerSettings.CurveSettings;
  // Pairs each range with the name to report. The names are string literals, so the returned view
  // stays valid after this local array is gone.
  const std::pair<RangedInt, std::string_view> windows[] = {{bends.CurveGap, "CurveGap"},
      {bends.CurveLength, "CurveLength"},
      {bends.VerticalCurveGap, "VerticalCurveGap"},
      {bends.VerticalCurveLength, "VerticalCurveLength"}};
  for (const auto& [metres, name] : windows)
    if (isExtreme(metres.MinValue) || isExtreme(metres.MaxValue)) return name;
  // Checks the copy's own value and the value in each of its A/B groups, because any of those may
  // replace it later.
  if (isExtreme(SpeedIncreaseSteps) || std::ranges::any_of(GetAbTestGroups(), hasExtremeSteps))
    return "SpeedIncreaseSteps";
  return {};
}

// Defaulting these two here rather than in the class allows the header to hold owning pointers to
// types that it only declares, because they need be complete only at this point.
GeneralConfigsAsset::GeneralConfigsAsset() = default;
GeneralConfigsAsset::~GeneralConfigsAsset() = default;
