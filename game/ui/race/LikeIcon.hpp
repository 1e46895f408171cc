#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

// An icon that flies from one local position to another, and gets faster on the way.
class LikeIcon : public engine::Behaviour {
public:
  void Animate(const engine::Vector3& from, const engine::Vector3& to, float seconds);

  void onFrame() override;

  FIELDS(startPos, moveTo, duration)

private:
  engine::Vector3 startPos, moveTo;
  float duration = 0;
  double startTime = 0;
};
