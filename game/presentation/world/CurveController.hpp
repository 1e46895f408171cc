#pragma once

#include "engine/base/Curve.hpp"
#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/level/objects/GroupCurve.hpp"
#include "game/presentation/world/CurveSettings.hpp"

#include <vector>

// Bends and fogs the world of a race. The track itself stays straight: only its picture bends.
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

  // Two stretches of the track that bend sideways, and two up or down; each pair leapfrogs ahead of the player.
  RangedInt HCurve1Range, HCurve2Range;
  RangedInt VCurve1Range, VCurve2Range;
  float VCurve1Strength = 0, VCurve2Strength = 0;
  float CurveStrength = 0;                       // of all bends, from 0 to 1
  std::vector<GroupCurveSettings> GroupCurves2;  // by GroupCurve
  // What Reset leaves alone.
  bool KeepCurveOnPause = false;
  bool KeepFogOnPause = false;

  // Other settings than the present ones fade in; they are copied. With none the world stays as it is.
  void ChangeCurveSettings(const CurveSettings* settings);
  // In place of the site's fog.
  void SetOverrideFogSettings(bool enable, const engine::Color& color, float offset, float density);
  // How the track bends where the player is.
  float GetXDeviation() const;
  float GetYDeviation() const;

  // Straight and clear, as menus show the world.
  static void Reset();
  // On: a flat world.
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

  // A copy, for the tuning asset may be replaced during a race; the address only tells settings apart.
  CurveSettings Settings;
  const CurveSettings* settingsSource = nullptr;
  bool OverrideFogSettings = false;
  engine::Color OverrideFogColor;
  float OverrideFogDensity = 0;
  float OverrideFogOffset = 0;  // metres
};
