#pragma once

#include "game/framework/config/SerializedConfigAsset.hpp"

// Tuning values for developers, which the debug panel changes. They apply to the player while `isDebug` is set.
class DebugAsset : public SerializedConfigAsset {
public:
  float maxStamina = 0;
  float startStamina = 0;
  float drainRate = 0;
  float boostMultiplier = 0;
  float comboDuration = 0;
  bool isAltCalculation = false;
  bool isDebug = false;
  FIELDS(maxStamina, startStamina, drainRate, boostMultiplier, comboDuration, isAltCalculation, isDebug)
};
