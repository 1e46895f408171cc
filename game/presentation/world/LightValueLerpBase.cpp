#include "game/presentation/world/LightValueLerpBase.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Light.hpp"

COMPONENT(LightValueLerpBase, engine::Behaviour);

void LightValueLerpBase::onCreate() {
  if (!instance) {
    instance = this;
    engine::keepAcrossScenes(&object());
    return;
  }
  // The newest light counts as long as its scene stands.
  if (noLightChanges && mainLight) mainLight->setEnabled(false);
  setEnabled(false);
}
