#pragma once

#include "game/util/maths/Ranged.hpp"

// How the world bends during one way of moving. A window is a part of the track with a bend of its own. Lengths are in
// metres.
struct CurveSettings {
  RangedInt CurveGap{0, 2000};  // distance before a sideways window
  RangedInt CurveLength{500, 2000};
  float ConstantVCurveStrength = -0.001f;
  float ConstantHCurveStrength = 0;
  bool RandomizeVerticalCurve = false;
  RangedInt VerticalCurveGap{0, 200};
  RangedInt VerticalCurveLength{100, 200};
  RangedFloat VerticalCurveStrengthRange{10, 20};
  float HCurve1Strength = 0.001f;
  float HCurve2Strength = 0.001f;

  FIELDS(CurveGap,
      CurveLength,
      ConstantVCurveStrength,
      ConstantHCurveStrength,
      RandomizeVerticalCurve,
      VerticalCurveGap,
      VerticalCurveLength,
      VerticalCurveStrengthRange,
      HCurve1Strength,
      HCurve2Strength)
};
