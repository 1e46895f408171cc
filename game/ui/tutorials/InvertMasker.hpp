#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

namespace engine {
class RectTransform;
}

// The spotlight of the menu's tutorials. It darkens the screen except for one rectangle, which moves smoothly to each
// new target. It takes no touches, and exists until the program ends.
class InvertMasker : public engine::Behaviour {
public:
  static inline engine::Ref<InvertMasker> Instance;

  void SetTarget(engine::Ref<engine::RectTransform> rect);
  void ClearTarget() { target = nullptr; }
  engine::Ref<engine::RectTransform> Target() const { return target; }

  void onCreate() override;
  void onLateFrame() override;

  FIELDS(padding, transitionDur, mask, invertMaskImage)

private:
  void cover(engine::RectTransform& rect) const;

  float padding = 20;
  float transitionDur = 0.5f;                          // seconds
  engine::Ref<engine::RectTransform> mask;             // the bright rectangle
  engine::Ref<engine::RectTransform> invertMaskImage;  // the dark area, a child of `mask`

  engine::Ref<engine::RectTransform> target, targetPrev;
  // For the move to a new target.
  float t = 1;
  engine::Vector3 maskPos;
  engine::Vector2 maskSize;
};
