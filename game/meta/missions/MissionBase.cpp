/*
 * Moves a mission from progress to completion to claim, and packs these three numbers into one
 * integer. `updateProgress` adds to the progress and `setProgress` replaces it; both use `climbTo`
 * to stop at the target and count it as completed, after which `claimMissionTarget` can count the
 * claim. With incremental targets, `completion` is also the index of the next target. With a
 * specific target, `specificTargetIndex` selects it, and must be set before a saved value is
 * unpacked.
 */
#include "game/meta/missions/MissionBase.hpp"

#include "game/framework/core/Log.hpp"
#include "game/util/bytes/IntPacker.hpp"
#include "game/util/collections/ListExtensions.hpp"

#include <algorithm>
#include <string>

using IndexSafeHelper::NullAndIndexSafeGet;

static const std::string noTargetToUpdate = "Failed to update progress. Did you forgot to set specific target index?";

bool MissionBase::isTypeKnown(bool nameIt) const {
  if (isSpecific() || MissionTargetType == Enums::MissionTargetType::IncrementalTargets) return true;
  Log::WriteError("Unhandled MissionTargetType" + (nameIt ? " " + engine::nameOf(MissionTargetType) : ""));
  return false;
}

// The range check also catches -1, the index before one is chosen. An empty result tells the
// caller to stop.
std::optional<std::int32_t> MissionBase::specificTarget(std::string_view failure) const {
  if (specificTargetIndex >= 0 && specificTargetIndex < targetCount()) return targetMax[specificTargetIndex];
  Log::WriteError(failure);
  return std::nullopt;
}

void MissionBase::setMissionTypeToSpecificTargetWithIndex(std::int32_t index) {
  if (index >= targetCount()) return Log::WriteError("Invalid index: " + std::to_string(index));
  MissionTargetType = Enums::MissionTargetType::SpecificTarget;
  specificTargetIndex = index;
  progressShownGameplay = 0;
}

// --- the saved form

void MissionBase::initMissionProgress(std::int32_t packed) {
  if (isSpecific() && specificTargetIndex < 0) return Log::WriteError("Set specificTargetIndex first.");
  UnpackMissionSave(packed, progress, completion, claim);
}

std::int32_t MissionBase::PackMissionSave(std::int32_t score, std::int32_t completed, std::int32_t claimed) {
  using std::to_string;
  if (completed > 9) Log::WriteError("PackMissionSave completedCount too big " + to_string(completed));
  if (completed < 0) Log::WriteError("PackMissionSave completedCount too small " + to_string(completed));
  // `completed` is limited first because it is the upper limit for `claimed`. Counts of 12 and 11
  // both become 9, giving 99, the largest value the byte receives.
  completed = std::clamp(completed, 0, 9);
  if (claimed > completed)
    Log::WriteError(
        "PackMissionSave claimedCount too big " + to_string(claimed) + " completedCount " + to_string(completed));
  if (claimed < 0) Log::WriteError("PackMissionSave claimedCount too small " + to_string(claimed));
  claimed = std::clamp(claimed, 0, completed);
  // Each count takes one decimal digit: 2 claimed and 3 completed give 23, which
  // `UnpackMissionSave` splits again with % 10 and / 10.
  return IntPacker::Int24AndUint8ToInt(score, static_cast<std::uint8_t>(claimed * 10 + completed));
}

void MissionBase::UnpackMissionSave(
    std::int32_t packed, std::int32_t& score, std::int32_t& completed, std::int32_t& claimed) {
  std::uint8_t counts = 0;
  IntPacker::IntToInt24AndUint8(packed, score, counts);
  completed = counts % 10;
  claimed = counts / 10;
}

// --- where it stands

bool MissionBase::isMissionClaimed() const {
  return isTypeKnown() && (isSpecific() ? completion > 0 : claim >= targetCount());
}

bool MissionBase::isMissionCompleted() const {
  return isTypeKnown() && completion >= (isSpecific() ? 1 : targetCount());
}

bool MissionBase::isMissionReadyToBeClaimed() const { return isTypeKnown() && !isSpecific() && claim < completion; }

std::int32_t MissionBase::currentTarget() const {
  if (!isTypeKnown(true)) return 0;
  // With targets 10, 20, 30 and one completed, this gives 20, and `previousTarget` gives 10.
  if (!isSpecific()) return NullAndIndexSafeGet(targetMax, completion);
  const auto target = specificTarget(noTargetToUpdate + " " + std::to_string(specificTargetIndex));
  // A completed specific target is no longer the current one; `previousTarget` returns it from
  // then on.
  return completion > 0 ? 0 : target.value_or(0);
}

std::int32_t MissionBase::previousTarget() const {
  if (!isTypeKnown()) return 0;
  if (!isSpecific()) return NullAndIndexSafeGet(targetMax, completion - 1);
  const auto target = specificTarget(noTargetToUpdate + " " + std::to_string(specificTargetIndex));
  return completion > 0 ? target.value_or(0) : 0;
}

// --- progress

MissionBase::Change MissionBase::climbTo(std::int64_t value, std::int32_t target, bool autoComplete) {
  // `value` has 64 bits so that adding to a large progress cannot overflow. After the limit it
  // fits 32 bits again.
  progress = static_cast<std::int32_t>(std::min<std::int64_t>(value, target));
  // Without `autoComplete` the progress rests at the target and `completion` stays as it is.
  if (value < target || !autoComplete) return ProgressChanged;
  ++completion;
  return TargetCompleted;
}

MissionBase::Change MissionBase::updateProgress(std::int32_t added, bool autoComplete) {
  if (!isTypeKnown() || (isSpecific() && !specificTarget(noTargetToUpdate))) return Nothing;
  if (added <= 0 || isMissionCompleted()) return Nothing;
  const std::int32_t target = currentTarget();
  if (isSpecific()) return climbTo(std::int64_t{progress} + added, target, autoComplete);

  if (progress >= target || completion != claim) return Nothing;
  // Progress is not reset between targets, which are therefore totals: after 10 is reached, a
  // target of 20 needs 10 more.
  const Change change = climbTo(std::int64_t{progress} + added, target, autoComplete);
  // Equal targets are completed together. With 10, 10, 20, reaching 10 raises `completion` to 2,
  // and each of the two still needs its own claim.
  if (change == TargetCompleted)
    while (completion < targetCount() && targetMax[completion] <= target) ++completion;
  return change;
}

MissionBase::Change MissionBase::setProgress(std::int32_t value, bool autoComplete) {
  if (!isTypeKnown(true) || value < 0) return Nothing;
  if (isSpecific() && !specificTarget("Failed to set progress. Did you forgot to set specific target index?"))
    return Nothing;
  // A completed mission ignores `value`: its progress is put back to the specific target, or to
  // the last incremental one.
  if (isMissionCompleted())
    progress = isSpecific() ? previousTarget() : NullAndIndexSafeGet(targetMax, targetCount() - 1);
  else if (isSpecific() && claim != 0)
    progress = value;
  else
    return climbTo(value, currentTarget(), autoComplete);
  return ProgressChanged;
}

// Claims one target per call. A specific target is judged by `progress` and can be claimed once;
// incremental ones are claimed in order, up to `completion`.
bool MissionBase::claimMissionTarget() {
  if (!isTypeKnown()) return false;
  if (isSpecific()) {
    const bool chosen = specificTargetIndex >= 0 && specificTargetIndex < targetCount();
    if (!chosen || claim != 0 || progress < targetMax[specificTargetIndex]) {
      Log::WriteError("Claim failed. Should not be possible to even try claiming if it is not possible.");
      return false;
    }
  } else if (claim >= completion || claim >= targetCount()) {
    return false;
  }
  ++claim;
  return true;
}
