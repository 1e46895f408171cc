/*
 * Covers the screen in two independent ways, both driven by the frame step: a canvas whose image
 * fades between colours, and a pulsing spinner. A request for a fade only stores the target and
 * the speed of each colour channel. The frame step then moves the image's colour until it is close
 * to the target, and may hide the canvas at the end. Showing the spinner records the time and the
 * frame, from which its step later decides whether to report that it has stayed too long.
 */
#include "game/framework/flow/LoadingScreenBase.hpp"

#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Image.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"

#include <cmath>

using engine::Color;
using engine::Time;

COMPONENT(LoadingScreenBase, engine::Behaviour);

namespace {

constexpr float Color::*channels[] = {&Color::r, &Color::g, &Color::b, &Color::a};

}  // namespace

void LoadingScreenBase::Setup() {
  _instance = this;
  engine::keepAcrossScenes(&object());
}

void LoadingScreenBase::onFrame() {
  if (transparentLoadingScreenVisible) stepSpinner();
  if (darkenLerpEnabled) stepFade();
}

// --- the canvas and its fades

bool LoadingScreenBase::LoadingScreenVisible() const { return LoadingCanvas->object().activeSelf(); }

void LoadingScreenBase::ShowScreenDarkenImmediate(bool show, const Color& color) {
  darkenLerpImage->setColor(color);
  LoadingCanvas->object().setActive(show);
  darkenLerpEnabled = false;
}

void LoadingScreenBase::LerpScreenDarken(
    bool hideWhenDone, float seconds, const Color& colorFrom, const Color& colorTo) {
  darkenHideWhenDone = hideWhenDone;
  darkenLerpColorTo = colorTo;
  // Each channel gets its own speed, so all arrive together: from 0.2 to 1 in 0.5 seconds is 1.6
  // per second. With 0 seconds the speed is the largest float, which covers any distance in one
  // step.
  for (std::size_t i = 0; i < darkenLerpValuePerSecond.size(); ++i) {
    const float way = std::abs(colorTo.*channels[i] - colorFrom.*channels[i]);
    darkenLerpValuePerSecond[i] = seconds > 0 ? way / seconds : std::numeric_limits<float>::max();
  }
  if (!darkenLerpEnabled && !LoadingScreenVisible()) {
    darkenLerpImage->setColor(colorFrom);
    LoadingCanvas->object().setActive(true);
  }
  darkenLerpEnabled = true;
}

void LoadingScreenBase::LerpScreenDarkenTransparentToBlack(float seconds, bool hideWhenDone) {
  LerpScreenDarken(hideWhenDone, seconds, Color::clear, Color::black);
}

void LoadingScreenBase::LerpScreenDarkenBlackToTransparent(float seconds, bool hideWhenDone) {
  LerpScreenDarken(hideWhenDone, seconds, Color::black, Color::clear);
}

void LoadingScreenBase::stepFade() {
  // Compared with the sum of the squared differences, so a single channel may still be about 0.03
  // away when the fade ends. The colour is then set to the exact target.
  constexpr float closeEnough = 0.001f;
  Color color = darkenLerpImage->color();
  float distance = 0;
  for (std::size_t i = 0; i < darkenLerpValuePerSecond.size(); ++i) {
    const float target = darkenLerpColorTo.*channels[i];
    float& value = color.*channels[i];
    const float step = MainBase::unscaledDeltaTime * darkenLerpValuePerSecond[i];
    value = engine::moveTowards(value, target, step);
    distance += (value - target) * (value - target);
  }
  if (distance < closeEnough) {
    color = darkenLerpColorTo;
    darkenLerpEnabled = false;
    if (darkenHideWhenDone) LoadingCanvas->object().setActive(false);
  }
  darkenLerpImage->setColor(color);
}

// --- the spinner

void LoadingScreenBase::SetTransparentLoadingScreenVisible(bool visible, LoadingScreenReason reason) {
  transparentLoadingScreenVisible = visible;
  transparentLoadingScreen->object().setActive(visible);
  loadingScreenReason = reason;
  if (visible) {
    transparentLoadingScreenTimeActivated = transparentLoadingScreenTimeLastDebug = Time::unscaledTime();
    transparentLoadingScreenFrameActivated = Log::FrameCount;
  } else {
    // Hiding the spinner allows a new report the next time it stays too long.
    longLoadingScreenDebugged = false;
  }
}

bool LoadingScreenBase::DebugLoadingScreen() {
  if (Time::unscaledTime() - transparentLoadingScreenTimeLastDebug < 1) return false;
  transparentLoadingScreenTimeLastDebug = Time::unscaledTime();
  return true;
}

void LoadingScreenBase::stepSpinner() {
  constexpr double pi = 3.14159265358979;
  // The angle runs from 0 to pi twice per second, so the sine stays between 0 and 1 and the size
  // between 1 and 1.15. At 0.25 seconds the angle is pi / 2 and the size 1.15.
  const double beat = std::fmod(Time::unscaledTime() * 2 * pi, pi);
  const float size = 1 + 0.15f * static_cast<float>(std::sin(beat));
  transparentLoadingScreen->setLocalScale({size, size, 1});

  if (longLoadingScreenDebugged) return;
  // Both limits must be passed. One frame that blocks for 6 seconds is not enough, because 200
  // frames have not gone by.
  const bool longShown = Log::FrameCount - transparentLoadingScreenFrameActivated > 200 &&
                         Time::unscaledTime() - transparentLoadingScreenTimeActivated > 5;
  if (!longShown) return;
  longLoadingScreenDebugged = true;
  std::string text;
  GetLongTransparentLoadingScreenDebug(text);
  Log::WriteError(text);
}

void LoadingScreenBase::GetLongTransparentLoadingScreenDebug(std::string& text) const {
  text += "Long loading screen " + engine::nameOf(loadingScreenReason);
}
