#pragma once

#include "engine/base/Fields.hpp"

// The weight of a choice in a random draw. It grows each time the choice is not taken.
struct RandomWeight {
  float WeightAdd = 0;
  float WeightMultOnChoose = 0;
  float WeightAccumulated = 0;
  FIELDS(WeightAdd, WeightMultOnChoose, WeightAccumulated)

  float GetAddedWeight() { return WeightAccumulated += WeightAdd; }
  void Chosen() { WeightAccumulated = WeightAccumulated * WeightMultOnChoose - WeightAdd; }
};
