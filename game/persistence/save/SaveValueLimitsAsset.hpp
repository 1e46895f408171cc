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

// What becomes of a save value that is written outside its limits: a row for each slot of the save-value store.
class SaveValueLimitsAsset : public engine::ConfigAsset {
public:
  std::vector<IntValueLimit> intLimits;
  std::vector<LongValueLimit> longLimits;
  std::vector<FloatValueLimit> floatLimits;
  std::vector<DoubleValueLimit> doubleLimits;

  // The value to store; a changed one is logged, and so is a slot without a row, whose value stays as it is.
  std::int32_t checkInt(std::int32_t index, std::int32_t value) const;
  std::int64_t checkLong(std::int32_t index, std::int64_t value) const;
  float checkFloat(std::int32_t index, float value) const;
  double checkDouble(std::int32_t index, double value) const;
  // There must be a row.
  std::int32_t getMaxInt(std::int32_t index) const { return intLimits.at(index).maxValue; }

  FIELDS(intLimits, longLimits, floatLimits, doubleLimits)
};
