#pragma once

#include "engine/base/Curve.hpp"
#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/level/objects/GroupCurve.hpp"
#include "game/presentation/world/CurveSettings.hpp"

#include <vector>

// Adds bends and fog to the world of a race. The track itself stays straight: only the shaders bend it.
class CurveController : public engine::Behaviour {
public:
  using CurveSettings = ::CurveSettings;
  struct GroupCurveSettings {
    GroupCurve groupCurve{};
    float ChildSpacing = 0;
    engine::Curve curve;
    FIELDS(groupCurve, ChildSpacing, curve)
  };

  static inline engine::Ref<CurveController> Instance;

  // Two windows of the track that bend sideways, and two that bend up or down. A window that the player has passed
  // moves ahead of the other one.
  RangedInt HCurve1Range, HCurve2Range;
  RangedInt VCurve1Range, VCurve2Range;
  float VCurve1Strength = 0, VCurve2Strength = 0;
  float CurveStrength = 0;                       // strength of all bends, from 0 to 1
  std::vector<GroupCurveSettings> GroupCurves2;  // by GroupCurve
  // If set, `Reset` keeps the bends, or the fog.
  bool KeepCurveOnPause = false;
  bool KeepFogOnPause = false;

  // Copies the settings; new ones fade in. With null, the world keeps its present bends.
  void ChangeCurveSettings(const CurveSettings* settings);
  // Uses these values instead of the site's fog, while `enable` is set.
  void SetOverrideFogSettings(bool enable, const engine::Color& color, float offset, float density);
  // How strongly the track bends where the player is; 0 outside the windows.
  float GetXDeviation() const;
  float GetYDeviation() const;

  // Removes bends and fog, for the menus.
  static void Reset();
  // If `enabled`, the world is drawn without bends.
  static void SetEditorEditModeKeyword(bool enabled);

  void onCreate() override;
  void onFrame() override;

  FIELDS(HCurve1Range,
      HCurve2Range,
      VCurve1Range,
      VCurve1Strength,
      VCurve2Range,
      VCurve2Strength,
      OverrideFogSettings,
      OverrideFogColor,
      OverrideFogDensity,
      OverrideFogOffset,
      CurveStrength,
      GroupCurves2,
      KeepCurveOnPause,
      KeepFogOnPause)

private:
  void CheckCurves(float z);
  void UpdateGlobal() const;
  void publishCurves() const;
  void publishFog() const;

  // A copy, because the tuning asset may be replaced during a race. `settingsSource` only serves to notice new
  // settings.
  CurveSettings Settings;
  const CurveSettings* settingsSource = nullptr;
  bool OverrideFogSettings = false;
  engine::Color OverrideFogColor;
  float OverrideFogDensity = 0;
  float OverrideFogOffset = 0;  // metres
};
