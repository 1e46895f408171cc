/*
 * Keeps four bending windows ahead of the player and publishes them, with the fog, as global
 * shader values. Each frame raises the common strength, moves windows that the player has passed,
 * then writes the globals. This needs settings from ChangeCurveSettings; until then the frame
 * update leaves the windows and the globals alone. The deviation getters compute from the same
 * windows which way the track bends at the player, for code outside the shaders. Reset is static
 * and works without an instance.
 */
#include "game/presentation/world/CurveController.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Graphics.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/track/SiteTemplate.hpp"
#include "game/util/gameplay/Gval.hpp"

#include <algorithm>

COMPONENT(CurveController, engine::Behaviour);

using engine::Graphics;

namespace {

constexpr auto shaderValue = Graphics::propertyId;
constexpr std::int32_t constantSidewaysId = shaderValue("_ConstantHCurveStrength");
constexpr std::int32_t constantUpwardsId = shaderValue("_ConstantVCurveStrength");
constexpr std::int32_t fogColorId = shaderValue("_FogColor");
constexpr std::int32_t fogOffsetId = shaderValue("_FogOffset");
constexpr std::int32_t fogDensityId = shaderValue("_FogDensity");
// Lower limit for the published density, so that the shaders get a value above zero even where the
// fog has none.
constexpr float thinnestFog = 1e-11f;

// The names in the shaders for one window of the track that bends.
struct CurveWindow {
  std::int32_t start, length, strength;

  void publish(const RangedInt& range, float howStrong) const {
    Graphics::setGlobalFloat(start, static_cast<float>(range.MinValue));
    Graphics::setGlobalFloat(length, static_cast<float>(range.Range()));
    Graphics::setGlobalFloat(strength, howStrong);
  }
};
constexpr CurveWindow curveWindows[] = {
    {shaderValue("_Curve1Start"), shaderValue("_Curve1Length"), shaderValue("_Curve1Strength")},
    {shaderValue("_Curve2Start"), shaderValue("_Curve2Length"), shaderValue("_Curve2Strength")},
    {shaderValue("_VCurve1Start"), shaderValue("_VCurve1Length"), shaderValue("_VCurve1Strength")},
    {shaderValue("_VCurve2Start"), shaderValue("_VCurve2Length"), shaderValue("_VCurve2Strength")},
};

// If `z` lies beyond `window`, moves the window ahead of `other` and returns true.
bool leapfrog(RangedInt& window, const RangedInt& other, float z, const RangedInt& gap, const RangedInt& length) {
  // A player exactly at the end of the window doesn't move it yet.
  if (!(z > static_cast<float>(window.MaxValue))) return false;
  // Taking the larger value keeps the new start ahead of both the other window and the player.
  // With z = 1001 and a gap of 100, the window starts at 1900 if the other one ends at 1800, but
  // at 1101 if that ended at 900.
  window.MinValue = std::max(other.MaxValue, engine::toInt32(z)) + gap.GetRandomValue();
  window.SetRange(length.GetRandomValue());
  return true;
}

// The first half of a window counts as `strength`, the second half as its opposite. In a window
// that starts at 100 with length 200, z = 150 gives t = 0.25 and `strength`, z = 250 gives t =
// 0.75 and `-strength`. The edges and the exact middle give 0.
float deviation(const RangedInt& window, float strength) {
  if (!Gval::playerTransform) return 0;
  const float t =
      (Gval::playerTransform->position().z - static_cast<float>(window.MinValue)) / static_cast<float>(window.Range());
  // Written as a negated range, the test also catches the NaN or infinity that a window of length
  // 0 produces.
  if (!(t > 0 && t < 1) || t == 0.5f) return 0;
  return t < 0.5f ? strength : -strength;
}

struct Fog {
  engine::Color color{1, 1, 1, 1};
  float offset = 0;
  float density = 0;
};

// Mixes the fog of the present site with that of the next one, by `SiteCustomColorEffect`. If
// either is missing, the result is white with zero density.
Fog fogOfSites(const LevelController& level) {
  const auto& from = level.SiteTemplateForFog;
  const auto& to = level.NextSiteTemplateForFog;
  if (!from || !to) return {};
  const float t = level.SiteCustomColorEffect;
  return {engine::lerp(from->FogColor, to->FogColor, t),
      engine::lerp(from->FogDistance, to->FogDistance, t),
      engine::lerp(from->FogDensity, to->FogDensity, t)};
}

}  // namespace

void CurveController::onCreate() {
  // The first instance stays registered; a later one removes only its own component.
  if (Instance)
    engine::destroy(engine::Ref<engine::Component>(this));
  else
    Instance = this;
}

void CurveController::onFrame() {
  constexpr float fadeInSeconds = 0.5f;
  // Grows by 2 per second, so a frame of 0.1 s adds 0.2. The limit stops it from passing 1.
  if (CurveStrength < 1) CurveStrength = std::min(CurveStrength + MainBase::unscaledDeltaTime / fadeInSeconds, 1.0f);
  // Without settings, values written by `Reset` stay in place; with settings, the next line that
  // publishes would replace them.
  if (!settingsSource) return;
  if (Gval::playerTransform) CheckCurves(Gval::playerTransform->position().z);
  UpdateGlobal();
}

void CurveController::UpdateGlobal() const {
  publishCurves();
  publishFog();
}

void CurveController::CheckCurves(float z) {
  // A hill gets its random height and direction only when its window moves, so the strength stays
  // constant while the player crosses it.
  const auto nextHill = [&](RangedInt& window, const RangedInt& other, float& strength) {
    if (!leapfrog(window, other, z, Settings.VerticalCurveGap, Settings.VerticalCurveLength)) return;
    strength = Settings.VerticalCurveStrengthRange.GetRandomValue();
    if (engine::Random::range(0, 2) == 0) strength = -strength;
  };
  if (Settings.RandomizeVerticalCurve) {
    nextHill(VCurve1Range, VCurve2Range, VCurve1Strength);
    nextHill(VCurve2Range, VCurve1Range, VCurve2Strength);
  }
  // The order matters if the player has passed both windows: the first moves ahead of the player,
  // then the second is placed after the first one's new end.
  leapfrog(HCurve1Range, HCurve2Range, z, Settings.CurveGap, Settings.CurveLength);
  leapfrog(HCurve2Range, HCurve1Range, z, Settings.CurveGap, Settings.CurveLength);
}

void CurveController::publishCurves() const {
  Graphics::setGlobalFloat(constantSidewaysId, Settings.ConstantHCurveStrength * CurveStrength);
  Graphics::setGlobalFloat(constantUpwardsId, Settings.ConstantVCurveStrength * CurveStrength);
  // Sideways strengths come straight from the settings, those of the hills from the members that
  // `CheckCurves` rolls. `CurveStrength` is applied only here, so the stored strengths stay
  // unscaled.
  curveWindows[0].publish(HCurve1Range, Settings.HCurve1Strength * CurveStrength);
  curveWindows[1].publish(HCurve2Range, Settings.HCurve2Strength * CurveStrength);
  curveWindows[2].publish(VCurve1Range, VCurve1Strength * CurveStrength);
  curveWindows[3].publish(VCurve2Range, VCurve2Strength * CurveStrength);
}

void CurveController::publishFog() const {
  Fog fog;
  // The override needs a level too; without one, the default white fog is published.
  if (const LevelController* const level = LevelController::instance.get())
    fog = OverrideFogSettings ? Fog{OverrideFogColor, OverrideFogOffset, OverrideFogDensity} : fogOfSites(*level);
  Graphics::setGlobalFloat(fogOffsetId, fog.offset);
  Graphics::setGlobalFloat(fogDensityId, std::max(fog.density, thinnestFog));
  Graphics::setGlobalColor(fogColorId, fog.color);
}

void CurveController::ChangeCurveSettings(const CurveSettings* settings) {
  // Only the address is compared. Passing the same pointer again refreshes the copy without
  // restarting the fade.
  if (settings != settingsSource) CurveStrength = 0;
  settingsSource = settings;
  if (settings) Settings = *settings;
}

void CurveController::SetOverrideFogSettings(bool enable, const engine::Color& color, float offset, float density) {
  OverrideFogSettings = enable;
  OverrideFogColor = color;
  OverrideFogOffset = offset;
  OverrideFogDensity = density;
}

float CurveController::GetXDeviation() const {
  if (!settingsSource) return 0;
  // Uses the full strengths, so the result doesn't follow the fade-in of `CurveStrength`.
  return deviation(HCurve1Range, Settings.HCurve1Strength) + deviation(HCurve2Range, Settings.HCurve2Strength);
}

float CurveController::GetYDeviation() const {
  return deviation(VCurve1Range, VCurve1Strength) + deviation(VCurve2Range, VCurve2Strength);
}

void CurveController::Reset() {
  if (!Instance || !Instance->KeepCurveOnPause) {
    constexpr RangedInt everywhere{-5, 419995};
    Graphics::setGlobalFloat(constantUpwardsId, 0);
    // With strength 0 in all four windows, none of them adds a bend.
    for (const CurveWindow& window : curveWindows) window.publish(everywhere, 0);
    Graphics::setGlobalVector(shaderValue("_ViewPoint"), {0, 0, 0, 1});
  }
  if (!Instance || !Instance->KeepFogOnPause) {
    // The fog colour keeps its last value; only distance and density are reset.
    Graphics::setGlobalFloat(fogOffsetId, 0);
    Graphics::setGlobalFloat(fogDensityId, thinnestFog);
  }
  SetEditorEditModeKeyword(true);
}

void CurveController::SetEditorEditModeKeyword(bool enabled) {
  Graphics::setGlobalKeyword("EDITOR_EDIT_MODE", enabled);
}
