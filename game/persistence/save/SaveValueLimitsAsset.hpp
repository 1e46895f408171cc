#pragma once

#include "engine/content/Asset.hpp"

#include <cstdint>
#include <vector>

ENUM(ValueOverLimitAction, std::int32_t, None, Zero, Clamp, SetToValue)

template <class T> struct SaveValueLimit {
  T minValue{};
  T maxValue{};
  T setToValue{};
  ValueOverLimitAction action = ValueOverLimitAction::None;
  FIELDS(minValue, maxValue, setToValue, action)
};
using IntValueLimit = SaveValueLimit<std::int32_t>;
using LongValueLimit = SaveValueLimit<std::int64_t>;
using FloatValueLimit = SaveValueLimit<float>;
using DoubleValueLimit = SaveValueLimit<double>;

// Says what happens to a save value that is written outside its limits. The lists have one row for each slot.
class SaveValueLimitsAsset : public engine::ConfigAsset {
public:
  std::vector<IntValueLimit> intLimits;
  std::vector<LongValueLimit> longLimits;
  std::vector<FloatValueLimit> floatLimits;
  std::vector<DoubleValueLimit> doubleLimits;

  // Returns the value to store. Logs a value that had to be changed. Also logs a slot without a row, and returns its
  // value unchanged.
  std::int32_t checkInt(std::int32_t index, std::int32_t value) const;
  std::int64_t checkLong(std::int32_t index, std::int64_t value) const;
  float checkFloat(std::int32_t index, float value) const;
  double checkDouble(std::int32_t index, double value) const;
  // `index` must have a row.
  std::int32_t getMaxInt(std::int32_t index) const { return intLimits.at(index).maxValue; }

  FIELDS(intLimits, longLimits, floatLimits, doubleLimits)
};
