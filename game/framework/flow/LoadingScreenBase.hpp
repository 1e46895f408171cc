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

// What the player waits for while the spinner turns.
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

// Covers the change of scenes: a canvas over everything whose image fades between colours, and a small spinner that
// leaves the game visible. Lives for the whole run of the application.
class LoadingScreenBase : public engine::Behaviour {
public:
  static inline engine::Ref<LoadingScreenBase> _instance;

  // Ends a fade.
  void ShowScreenDarkenImmediate(bool show, const engine::Color& color = {0, 0, 0, 1});
  bool LoadingScreenVisible() const;

  // From the present colour when the canvas is up already. No seconds: done in the next frame.
  void LerpScreenDarken(bool hideWhenDone, float seconds, const engine::Color& colorFrom, const engine::Color& colorTo);
  virtual void LerpScreenDarkenTransparentToBlack(float seconds, bool hideWhenDone);
  virtual void LerpScreenDarkenBlackToTransparent(float seconds, bool hideWhenDone);
  bool darkenLerpEnabled = false;  // a fade is running

  void SetTransparentLoadingScreenVisible(bool visible, LoadingScreenReason reason);
  bool transparentLoadingScreenVisible = false;
  // True at most once a second.
  bool DebugLoadingScreen();

  void onCreate() override { Setup(); }
  void onFrame() override;

  FIELDS(LoadingCanvas, darkenLerpImage, transparentLoadingScreen)

protected:
  virtual void Setup();
  // Of the report on a spinner that doesn't go.
  virtual void GetLongTransparentLoadingScreenDebug(std::string& text) const;

private:
  void stepSpinner();
  void stepFade();

  engine::Ref<engine::Canvas> LoadingCanvas;
  engine::Ref<engine::Image> darkenLerpImage;
  engine::Ref<engine::RectTransform> transparentLoadingScreen;

  // Of the present showing of the spinner.
  LoadingScreenReason loadingScreenReason{};
  double transparentLoadingScreenTimeActivated = 0;
  double transparentLoadingScreenTimeLastDebug = 0;
  std::int32_t transparentLoadingScreenFrameActivated = 0;
  bool longLoadingScreenDebugged = false;

  bool darkenHideWhenDone = false;
  engine::Color darkenLerpColorTo;
  std::array<float, 4> darkenLerpValuePerSecond{};
};
