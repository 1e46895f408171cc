#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

#include <vector>

namespace engine {
class Animator;
class Button;
class Label;
}  // namespace engine

// A street that passes a runner without end, bends away before him and fades into the fog. A button makes him jump.
class DemoStreet : public engine::Behaviour {
public:
  void onStart() override;
  void onFrame() override;

  FIELDS(blocks,
      blockLength,
      blockCount,
      speed,
      bendDown,
      bendSideways,
      fogColor,
      fogOffset,
      fogDensity,
      runner,
      way,
      jump)

private:
  void layBlocks();
  void bendWorld() const;
  void showWay();

  std::vector<engine::Ref<engine::SceneObject>> blocks;
  float blockLength = 10;
  std::int32_t blockCount = 24;
  float speed = 8;  // metres a second
  float bendDown = -0.001f;
  float bendSideways = 0.001f;
  engine::Color fogColor;
  float fogOffset = 20;
  float fogDensity = 0.01f;
  engine::Ref<engine::Animator> runner;
  engine::Ref<engine::Label> way;
  engine::Ref<engine::Button> jump;

  std::vector<engine::Ref<engine::Transform>> laid_;
  float pace_ = 0;  // 0 standing, 1 at full speed
  float metres_ = 0;
  int shownMetres_ = 0;
};
