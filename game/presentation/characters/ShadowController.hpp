#pragma once

#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"

namespace engine {
class Material;
}

// The round shadow of a runner. The higher he is above it, the smaller and fainter it gets. The first child of this
// object's first child draws it.
class ShadowController : public engine::Behaviour {
public:
  float ZeroScaleHeight = 20;  // metres above the ground at which the shadow disappears
  float ScaleSmoothing = 10;
  engine::Ref<engine::Transform> Target;
  engine::Vector3 customScale;  // used at every height, unless it is zero
  FIELDS(ZeroScaleHeight, ScaleSmoothing, Target)

  void onCreate() override;
  void onEnable() override;
  void onLateFrame() override;

private:
  engine::Asset<engine::Material> ShadowMaterial;
  engine::Vector3 OriginalScale;
  engine::Color OriginalColor;
};
