#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

// Bends and fogs the world of a race.
class CurveController : public engine::Behaviour {
public:
  static inline engine::Ref<CurveController> Instance;

  // What Reset leaves alone.
  bool KeepCurveOnPause = false;
  bool KeepFogOnPause = false;

  // Straight and clear, as menus show the world.
  static void Reset();
  // On: a flat world.
  static void SetEditorEditModeKeyword(bool enabled);

  void onCreate() override;
  void onFrame() override;

  FIELDS(OverrideFogSettings, OverrideFogColor, OverrideFogDensity, OverrideFogOffset, KeepCurveOnPause, KeepFogOnPause)

private:
  bool OverrideFogSettings = false;  // else there is no fog
  engine::Color OverrideFogColor;
  float OverrideFogDensity = 0;
  float OverrideFogOffset = 0;  // metres
};
