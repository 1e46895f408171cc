/*
 * SetVisible only chooses the direction and the touch handling; onFrame then moves the alpha and
 * deactivates the object once it reaches 0.
 */
#include "game/ui/widgets/FadingGroup.hpp"

#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"

COMPONENT(FadingGroup, engine::CanvasGroup);

void FadingGroup::SetVisible(bool visible) {
  isVanishing = !visible;
  setBlocksHits(visible);
  // An object that is still fading out is active, so it turns back from its present alpha instead
  // of jumping to 0.
  if (visible && !object().activeSelf()) {
    setAlpha(0);
    object().setActive(true);
  }
}

void FadingGroup::onFrame() {
  constexpr float secondsToAppear = 0.2f, secondsToVanish = 0.12f;  // like screen.controller
  const float seconds = isVanishing ? secondsToVanish : secondsToAppear;
  // Unscaled time keeps the fade independent of slow motion. A frame of 0.02 s adds 0.02 / 0.2 =
  // 0.1 while appearing.
  setAlpha(engine::moveTowards(alpha(), isVanishing ? 0 : 1, engine::Time::unscaledFrameTime() / seconds));
  if (isVanishing && alpha() == 0) object().setActive(false);
}
