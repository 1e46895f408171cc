#pragma once

#include "engine/base/Fields.hpp"

// How likely a kind of choice is; it grows each time the choice is passed over.
struct RandomWeight {
  float WeightAdd = 0;
  float WeightMultOnChoose = 0;
  float WeightAccumulated = 0;
  FIELDS(WeightAdd, WeightMultOnChoose, WeightAccumulated)

  float GetAddedWeight() { return WeightAccumulated += WeightAdd; }
  void Chosen() { WeightAccumulated = WeightAccumulated * WeightMultOnChoose - WeightAdd; }
};
