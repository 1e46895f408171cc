#pragma once

#include "engine/base/Fields.hpp"

// How likely a kind of choice is; it grows with every block that goes by without it.
struct RandomWeight {
  float WeightAdd = 0;
  float WeightMultOnChoose = 0;
  float WeightAccumulated = 0;
  FIELDS(WeightAdd, WeightMultOnChoose, WeightAccumulated)
};
