/*
 * Fades and shrinks a shadow by the height between it and its runner. `onCreate` stores the scale
 * and colour that `onLateFrame` multiplies anew in each frame, so the changes don't add up.
 * `onEnable` puts the shadow on the ground below the target or, without one, below the player.
 */
#include "game/presentation/characters/ShadowController.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/MeshRenderer.hpp"
#include "engine/time/Time.hpp"
#include "game/level/LevelController.hpp"
#include "game/util/gameplay/Gval.hpp"

#include <cmath>

COMPONENT(ShadowController, engine::Behaviour);

void ShadowController::onCreate() {
  ShadowMaterial = transform().child(0)->child(0)->getComponent<engine::MeshRenderer>()->material();
  OriginalScale = transform().localScale();
  OriginalColor = ShadowMaterial->getColor(engine::Material::mainColor);
}

void ShadowController::onEnable() {
  const engine::Ref<engine::Transform> runner = Target ? Target : Gval::PlayerTransform();
  if (!LevelController::instance || !runner) return;
  const engine::Vector3 position = runner->position();
  transform().setPosition({position.x, LevelController::GetGroundYPos(), position.z});
}

void ShadowController::onLateFrame() {
  if (!Target) return;
  // 1 at the same height, 0 from `ZeroScaleHeight` on. At 5 metres of 20 it is 0.75, which leaves
  // three quarters of the scale and of the alpha.
  const float nearness =
      engine::clamp01(1 - std::abs(transform().position().y - Target->position().y) / ZeroScaleHeight);
  const engine::Vector3 wanted = customScale == engine::Vector3::zero ? OriginalScale * nearness : customScale;
  transform().setLocalScale(engine::lerp(transform().localScale(), wanted, engine::Time::frameTime() * ScaleSmoothing));
  ShadowMaterial->setColor(engine::Material::mainColor, OriginalColor.withAlpha(OriginalColor.a * nearness));
}
