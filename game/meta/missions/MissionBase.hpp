#pragma once

#include "engine/base/Fields.hpp"

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

namespace Enums {
// Whether the targets are completed one after the other, or only a chosen one counts.
ENUM(MissionTargetType, std::int32_t, IncrementalTargets, SpecificTarget)
}  // namespace Enums

// A mission: its progress climbs towards targets, which are completed and then claimed. It is saved as one integer.
class MissionBase {
public:
  enum Change : std::int32_t { Nothing, ProgressChanged, TargetCompleted };

  std::vector<std::int32_t> targetMax;  // ascending; at least one
  Enums::MissionTargetType MissionTargetType{};
  std::int32_t specificTargetIndex = -1;
  std::int32_t progress = 0;
  std::int32_t completion = 0;  // completed targets
  std::int32_t claim = 0;       // claimed targets
  std::int32_t progressShownGameplay = 0;
  FIELDS(targetMax, progress, completion, claim)

  void setMissionTypeToSpecificTargetWithIndex(std::int32_t index);

  // --- the saved form: progress in the upper 24 bits, claim × 10 + completion in the lowest byte

  void initMissionProgress(std::int32_t packed);
  std::int32_t GetPackedSaveValue() const { return PackMissionSave(progress, completion, claim); }
  // Logs an error for counts that do not fit, and limits them.
  static std::int32_t PackMissionSave(std::int32_t score, std::int32_t completed, std::int32_t claimed);
  static void UnpackMissionSave(
      std::int32_t packed, std::int32_t& score, std::int32_t& completed, std::int32_t& claimed);

  bool isMissionClaimed() const;
  bool isMissionCompleted() const;
  bool isMissionReadyToBeClaimed() const;
  // Both return 0 if there is no such target.
  std::int32_t currentTarget() const;
  std::int32_t previousTarget() const;

  // Both stop the progress at the current target, and complete this target if `autoComplete` is set. With incremental
  // targets, `updateProgress` changes nothing while a completed target is unclaimed.
  Change updateProgress(std::int32_t added, bool autoComplete);
  Change setProgress(std::int32_t value, bool autoComplete);
  bool claimMissionTarget();

private:
  bool isSpecific() const { return MissionTargetType == Enums::MissionTargetType::SpecificTarget; }
  // Both log an error if the check fails.
  bool isTypeKnown(bool nameIt = false) const;
  std::optional<std::int32_t> specificTarget(std::string_view failure) const;
  std::int32_t targetCount() const { return static_cast<std::int32_t>(targetMax.size()); }
  Change climbTo(std::int64_t value, std::int32_t target, bool autoComplete);
};
