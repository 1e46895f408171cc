/*
 * Lets other code suppress a number of upcoming fades from black by counting them down, and adds
 * the level's site changes to the debug text.
 */
#include "game/ui/screens/LoadingScreen.hpp"

#include "engine/base/Registration.hpp"
#include "game/level/LevelController.hpp"

#include <algorithm>

COMPONENT(LoadingScreen, LoadingScreenBase);

void LoadingScreen::Setup() {
  LoadingScreenBase::Setup();
  instance = this;
}

void LoadingScreen::AddLerpScreenDarkenToTransparentSkips(std::int32_t count) {
  // A negative count adds nothing, so it cannot cancel skips requested earlier.
  skipLerpScreenDarkenToTransparentCount += std::max(count, 0);
}

void LoadingScreen::LerpScreenDarkenBlackToTransparent(float seconds, bool hideWhenDone) {
  // A skipped call does not reach the base class, so `hideWhenDone` has no effect either. With a
  // count of 2, two calls do nothing and the third fades.
  if (skipLerpScreenDarkenToTransparentCount > 0)
    --skipLerpScreenDarkenToTransparentCount;
  else
    LoadingScreenBase::LerpScreenDarkenBlackToTransparent(seconds, hideWhenDone);
}

void LoadingScreen::GetLongTransparentLoadingScreenDebug(std::string& text) const {
  LoadingScreenBase::GetLongTransparentLoadingScreenDebug(text);
  text += " ChangeSite " +
          std::to_string(LevelController::instance ? LevelController::instance->ChangeSiteOngoingCount : 0);
}
