#pragma once

#include "engine/base/Enum.hpp"
#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

#include <array>
#include <cstdint>
#include <string>

namespace engine {
class Canvas;
class Image;
class RectTransform;
}  // namespace engine

namespace Quennet::Base {

// Why the spinner is shown.
ENUM(LoadingScreenReason,
    std::int32_t,
    None,
    SuperHeroWaitBlocksToActivate,
    HeightChangePreChangeSite,
    HeightChangeChangeSiteOngoing,
    NotEnoughDistanceAvailable,
    HeightChangeNotEnoughDistance,
    SuperHeroWaitJob,
    TeleportWaitBlocksToActivateBegin,
    TeleportWaitBlocksToActivateEnd,
    MultiplayerWaitForStartAnimations)

}  // namespace Quennet::Base

using Quennet::Base::LoadingScreenReason;

// Covers the screen while scenes change: a canvas above everything, whose image fades between colours, and a small
// spinner that leaves the game visible. This object exists until the program ends.
class LoadingScreenBase : public engine::Behaviour {
public:
  static inline engine::Ref<LoadingScreenBase> _instance;

  // Also ends a running fade.
  void ShowScreenDarkenImmediate(bool show, const engine::Color& color = {0, 0, 0, 1});
  bool LoadingScreenVisible() const;

  // If the canvas is visible, the fade starts from its present colour instead of `colorFrom`. With 0 seconds it is
  // complete in the next frame.
  void LerpScreenDarken(bool hideWhenDone, float seconds, const engine::Color& colorFrom, const engine::Color& colorTo);
  virtual void LerpScreenDarkenTransparentToBlack(float seconds, bool hideWhenDone);
  virtual void LerpScreenDarkenBlackToTransparent(float seconds, bool hideWhenDone);
  bool darkenLerpEnabled = false;  // a fade is running

  void SetTransparentLoadingScreenVisible(bool visible, LoadingScreenReason reason);
  bool transparentLoadingScreenVisible = false;
  // Returns true at most once per second.
  bool DebugLoadingScreen();

  void onCreate() override { Setup(); }
  void onFrame() override;

  FIELDS(LoadingCanvas, darkenLerpImage, transparentLoadingScreen)

protected:
  virtual void Setup();
  // Writes the text for the error report about a spinner that stays too long.
  virtual void GetLongTransparentLoadingScreenDebug(std::string& text) const;

private:
  void stepSpinner();
  void stepFade();

  engine::Ref<engine::Canvas> LoadingCanvas;
  engine::Ref<engine::Image> darkenLerpImage;
  engine::Ref<engine::RectTransform> transparentLoadingScreen;

  // For the time since the spinner appeared.
  LoadingScreenReason loadingScreenReason{};
  double transparentLoadingScreenTimeActivated = 0;
  double transparentLoadingScreenTimeLastDebug = 0;
  std::int32_t transparentLoadingScreenFrameActivated = 0;
  bool longLoadingScreenDebugged = false;

  bool darkenHideWhenDone = false;
  engine::Color darkenLerpColorTo;
  std::array<float, 4> darkenLerpValuePerSecond{};
};
