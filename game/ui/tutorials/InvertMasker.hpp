#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

namespace engine {
class RectTransform;
}

// The spotlight of the menu's lessons: darkens the screen but for one rectangle, to which it glides. It takes no
// touches, and lives for the whole run of the application.
class InvertMasker : public engine::Behaviour {
public:
  static inline engine::Ref<InvertMasker> Instance;

  void SetTarget(engine::Ref<engine::RectTransform> rect);
  void ClearTarget() { target = nullptr; }
  engine::Ref<engine::RectTransform> Target() const { return target; }

  void onCreate() override;
  void onFrame() override;

  FIELDS(padding, transitionDur, mask, invertMaskImage)

private:
  void cover(engine::RectTransform& rect) const;

  float padding = 20;
  float transitionDur = 0.5f;                          // seconds
  engine::Ref<engine::RectTransform> mask;             // the cut-out
  engine::Ref<engine::RectTransform> invertMaskImage;  // the darkening, below it

  engine::Ref<engine::RectTransform> target, targetPrev;
  // The glide.
  float t = 1;
  engine::Vector3 maskPos;
  engine::Vector2 maskSize;
};
