/*
 * Turns the object on each frame and, if the sheet has several images, steps through them by
 * moving the texture offset of the material. Enabling the object restarts the animation.
 */
#include "game/ui/race/BillboardSprite.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/graphics/Material.hpp"
#include "engine/graphics/Renderer.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/flow/MainBase.hpp"

#include <cmath>

COMPONENT(BillboardSprite, engine::Behaviour);

void BillboardSprite::onEnable() {
  Elapsed = 0;
  Index = 0;
  ResetIndex = 2;
}

void BillboardSprite::onFrame() {
  if (const auto camera = MainBase::ActiveCamera)
    transform().lookAt(transform().position() * 2 - camera->transform().position());
  if (AnimationImages > 1 && TilingX > 0 && TilingY > 0) animate();
}

void BillboardSprite::animate() {
  // Runs once, on the second animated frame after enabling. At z = 12 with a length of 5 and 36
  // images, 2.4 lengths leave 0.4, which gives image 14. Using floor keeps the share positive for
  // a negative z, too.
  if (ResetIndex > 0 && --ResetIndex == 0 && AnimationLengthWorldSpaceZ > 0) {
    const float lengths = transform().position().z / AnimationLengthWorldSpaceZ;
    Index = engine::toInt32((lengths - std::floor(lengths)) * static_cast<float>(AnimationImages));
  }
  Elapsed += engine::Time::frameTime();
  if (Elapsed < AnimDuration) return;
  // Keeps the surplus time, so that the average speed stays right.
  Elapsed -= AnimDuration;
  Index = (Index + 1) % AnimationImages;

  if (!material) material = getComponent<engine::Renderer>()->material();
  const auto share = [](std::int32_t cell, std::int32_t cells) {
    return static_cast<float>(cell % cells) / static_cast<float>(cells);
  };
  material->setTextureOffset(engine::Material::mainTexture, {share(Index, TilingX), share(Index / TilingX, TilingY)});
}
