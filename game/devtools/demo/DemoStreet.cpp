/*
 * Moves the street rather than the runner: each frame adds to the distance covered and derives
 * from it the place of every block, the sideways bend and the label. The blocks are laid once at
 * the start and only repositioned later. The fog is set once, the bend each frame, both as global
 * shader values.
 */
#include "game/devtools/demo/DemoStreet.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Registration.hpp"
#include "engine/graphics/Graphics.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Time.hpp"
#include "engine/time/Tween.hpp"
#include "engine/ui/Controls.hpp"
#include "engine/ui/Label.hpp"

#include <cmath>
#include <utility>

using engine::Graphics;

COMPONENT(DemoStreet, engine::Behaviour);

void DemoStreet::onStart() {
  layBlocks();
  Graphics::setGlobalColor(Graphics::propertyId("_FogColor"), fogColor);
  Graphics::setGlobalFloat(Graphics::propertyId("_FogOffset"), fogOffset);
  Graphics::setGlobalFloat(Graphics::propertyId("_FogDensity"), fogDensity);
  runner->setTrigger("Go");
  jump->clicked.listen(this, [this] {
    runner->setTrigger("Jump");
    engine::punchScale(&jump->transform(), {0.15f, 0.15f, 0}, 0.3f);
  });
}

void DemoStreet::onFrame() {
  // Grows by 2 a second, so full speed is reached after half a second.
  pace_ = engine::moveTowards(pace_, 1, engine::Time::frameTime() * 2);
  metres_ += speed * pace_ * engine::Time::frameTime();
  const float length = blockLength * static_cast<float>(laid_.size());
  for (std::size_t i = 0; i < laid_.size(); ++i) {
    // Two blocks lie behind the camera; what falls further back goes to the far end.
    const float z = std::fmod(blockLength * static_cast<float>(i) - metres_, length);
    // With 24 blocks of 10 m, `length` is 240. After 25 m block 0 has z = -25, below -20, and goes
    // to 215; block 3 stands at 5.
    laid_[i]->setLocalPosition({0, 0, z < -2 * blockLength ? z + length : z});
  }
  bendWorld();
  showWay();
}

void DemoStreet::layBlocks() {
  // Without templates nothing is laid, and the loop in onFrame has nothing to move.
  for (int i = 0; i < blockCount && !blocks.empty(); ++i) {
    const auto block = engine::instantiate(blocks[static_cast<std::size_t>(i) % blocks.size()], &transform());
    laid_.emplace_back(block->transform());
  }
}

void DemoStreet::bendWorld() const {
  // Swings between 1 and -1, so the street bends to one side and the other, once round in about
  // 628 m.
  const float turn = std::cos(metres_ * 0.01f);
  Graphics::setGlobalFloat(Graphics::propertyId("_ConstantHCurveStrength"), bendSideways * turn);
  Graphics::setGlobalFloat(Graphics::propertyId("_ConstantVCurveStrength"), bendDown);
}

void DemoStreet::showWay() {
  const int metres = static_cast<int>(metres_);
  // Sets the text only when the whole metre changes, not each frame.
  if (std::exchange(shownMetres_, metres) != metres) way->setText(std::to_string(metres) + " m");
}
