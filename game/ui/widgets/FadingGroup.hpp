#pragma once

#include "engine/ui/Canvas.hpp"

// Something that outlives the screens, such as a counter or the tabs. It fades in and out as fast as the screens do,
// and its object is inactive while nothing of it is visible.
class FadingGroup : public engine::CanvasGroup {
public:
  // What vanishes takes no touches any more, what appears takes them at once.
  void SetVisible(bool visible);

  void onFrame() override;

private:
  bool isVanishing = false;
};
