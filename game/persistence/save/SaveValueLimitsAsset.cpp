/*
 * Passes values of four number types through one shared template, which picks the row for the slot
 * and applies its action if the value is outside the limits. Nothing is stored here, so the caller
 * must keep the returned value.
 */
#include "game/persistence/save/SaveValueLimitsAsset.hpp"

#include "engine/base/Registration.hpp"
#include "game/framework/core/Log.hpp"

#include <string>

ASSET(SaveValueLimitsAsset, engine::ConfigAsset);

namespace {

template <class T>
T check(const std::vector<SaveValueLimit<T>>& limits, const std::string& kind, std::int32_t index, T value) {
  // Index 0 is refused even if the list has a row there, so the row for slot 1 is the second one.
  if (index <= 0 || index >= std::ssize(limits)) {
    Log::WriteError("SaveValueLimitsAsset " + kind + " index oob " + std::to_string(index));
    return value;
  }
  const SaveValueLimit<T>& limit = limits[index];
  if (value >= limit.minValue && value <= limit.maxValue) return value;  // never true for a NaN

  const auto enforced = [&](const char* how, T result, const std::string& ending = {}) {
    Log::WriteError("Save value " + kind + " limit enforced. " + how + " index " + std::to_string(index) + " val " +
                    std::to_string(value) + " min " + std::to_string(limit.minValue) + " max " +
                    std::to_string(limit.maxValue) + ending);
    return result;
  };
  switch (limit.action) {
    // Lets the value through without a log entry.
    case ValueOverLimitAction::None: break;
    case ValueOverLimitAction::Zero: return enforced("Zeroing", T{});
    case ValueOverLimitAction::Clamp:
      // With limits 0 to 100, 150 becomes 100 and -5 becomes 0. A NaN fails the comparison and
      // becomes the minimum.
      return enforced("Clamping", value > limit.maxValue ? limit.maxValue : limit.minValue);
    case ValueOverLimitAction::SetToValue:
      // The replacement is not compared with the limits itself.
      return enforced("Setting", limit.setToValue, " to " + std::to_string(limit.setToValue));
  }
  return value;
}

}  // namespace

std::int32_t SaveValueLimitsAsset::checkInt(std::int32_t index, std::int32_t value) const {
  return check(intLimits, "int", index, value);
}
std::int64_t SaveValueLimitsAsset::checkLong(std::int32_t index, std::int64_t value) const {
  return check(longLimits, "long", index, value);
}
float SaveValueLimitsAsset::checkFloat(std::int32_t index, float value) const {
  return check(floatLimits, "float", index, value);
}
double SaveValueLimitsAsset::checkDouble(std::int32_t index, double value) const {
  return check(doubleLimits, "double", index, value);
}
