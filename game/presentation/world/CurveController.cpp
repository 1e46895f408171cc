#include "game/presentation/world/CurveController.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Graphics.hpp"

COMPONENT(CurveController, engine::Behaviour);

using engine::Graphics;

// The stretch of the track in which the world bends to a side, or up and down.
struct CurveWindow {
  std::int32_t start, length, strength;
};
static constexpr CurveWindow curveWindows[] = {
    {Graphics::propertyId("_Curve1Start"),
        Graphics::propertyId("_Curve1Length"),
        Graphics::propertyId("_Curve1Strength")},
    {Graphics::propertyId("_Curve2Start"),
        Graphics::propertyId("_Curve2Length"),
        Graphics::propertyId("_Curve2Strength")},
    {Graphics::propertyId("_VCurve1Start"),
        Graphics::propertyId("_VCurve1Length"),
        Graphics::propertyId("_VCurve1Strength")},
    {Graphics::propertyId("_VCurve2Start"),
        Graphics::propertyId("_VCurve2Length"),
        Graphics::propertyId("_VCurve2Strength")},
};

void CurveController::onCreate() {
  if (Instance)
    engine::destroy(engine::Ref<engine::Component>(this));
  else
    Instance = this;
}

void CurveController::onFrame() {
  constexpr float downwards = -0.001f;
  Graphics::setGlobalFloat(Graphics::propertyId("_ConstantVCurveStrength"), downwards);
  if (!OverrideFogSettings) return;
  Graphics::setGlobalColor(Graphics::propertyId("_FogColor"), OverrideFogColor);
  Graphics::setGlobalFloat(Graphics::propertyId("_FogOffset"), OverrideFogOffset);
  Graphics::setGlobalFloat(Graphics::propertyId("_FogDensity"), OverrideFogDensity);
}

void CurveController::Reset() {
  if (!Instance || !Instance->KeepCurveOnPause) {
    Graphics::setGlobalFloat(Graphics::propertyId("_ConstantVCurveStrength"), 0);
    for (const CurveWindow& window : curveWindows) {
      Graphics::setGlobalFloat(window.start, -5);
      Graphics::setGlobalFloat(window.length, 420000);
      Graphics::setGlobalFloat(window.strength, 0);
    }
    Graphics::setGlobalVector(Graphics::propertyId("_ViewPoint"), {0, 0, 0, 1});
  }
  if (!Instance || !Instance->KeepFogOnPause) {
    Graphics::setGlobalFloat(Graphics::propertyId("_FogOffset"), 0);
    Graphics::setGlobalFloat(Graphics::propertyId("_FogDensity"), 1e-11f);
  }
  SetEditorEditModeKeyword(true);
}

void CurveController::SetEditorEditModeKeyword(bool enabled) {
  Graphics::setGlobalKeyword("EDITOR_EDIT_MODE", enabled);
}
