/*
 * Shows adverts inside the game itself: each request to show one starts a routine that puts a card
 * on the screen, checks it every frame and then reports the outcome to the listeners. A video
 * makes itself unavailable while it plays and the next one loads at the end of the same routine,
 * whereas an interstitial must be requested again. `init` has to come before any load or show,
 * because the listeners are used without a check.
 */
#include "game/services/ads/outside/LocalAdMediation.hpp"

#include "engine/base/Registration.hpp"
#include "engine/content/Archive.hpp"
#include "engine/content/Template.hpp"
#include "engine/time/Routine.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Controls.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/RectTransform.hpp"
#include "engine/ui/Touches.hpp"
#include "game/ui/events/EventHandlerBase.hpp"

#include <algorithm>
#include <cmath>

namespace {

// Covers the game and blocks its buttons and the back key, as an advert of the operating system would.
class FakeAd : public engine::Behaviour {
public:
  bool closedEarly = false;
  bool isOver() const { return closedEarly || shown >= seconds; }

  void onCreate() override {
    if (EventHandlerBase::_instance) EventHandlerBase::_instance->BlockInput(&object());
    closeButton->clicked.listen(this, [this] { close(); });
    showTime();
  }

  void onFrame() override {
    constexpr float longestFrame = 1;  // seconds; time spent outside the game does not count as watched
    if (engine::backKeyWentDown()) close();
    // A frame of 30 seconds adds only 1, so a fresh card of 5 seconds still has 4 to go.
    shown += std::min(engine::Time::unscaledFrameTime(), longestFrame);
    showTime();
  }

  void onDestroy() override {
    if (EventHandlerBase::_instance) EventHandlerBase::_instance->UnblockInput(&object());
  }

  FIELDS(seconds, countdown, progress, closeButton)

private:
  // Closing counts as early only while time remains. Once `shown` has reached `seconds`, the flag
  // stays false and the advert counts as watched.
  void close() { closedEarly = closedEarly || shown < seconds; }

  void showTime() {
    // Rounding up shows 4 while 3.2 seconds remain, and the lower limit of 1 keeps a zero from
    // appearing on the last frame.
    countdown->setText(std::to_string(std::max(static_cast<int>(std::ceil(seconds - shown)), 1)));
    progress->setAnchorMax({std::min(shown / seconds, 1.0f), 1});
  }

  float seconds = 5;
  engine::Ref<engine::Label> countdown;
  engine::Ref<engine::RectTransform> progress;  // the bar that grows with the time shown
  engine::Ref<engine::Button> closeButton;
  float shown = 0;
};

const AdError noCard{1, "The card of the advert is missing"};

ImpressionData impressionOf(std::string_view unit, const std::string& placement) {
  return {std::string(unit), "local", placement, "exact", 0.0, 0.0};
}

}  // namespace

COMPONENT(FakeAd, engine::Behaviour);
COMPONENT(LocalAdMediation, engine::Behaviour);

void LocalAdMediation::init(std::string_view, const std::vector<std::string_view>&, Options, Listeners newListeners) {
  listeners = std::move(newListeners);
  startRoutine(loadVideo());
}

// Waits some frames: the game subscribes only after the service has started, and must be told of the first video.
engine::Routine LocalAdMediation::loadVideo() {
  for (int frame = 0; frame < 3; ++frame) co_await engine::nextFrame;
  videoLoaded = true;
  listeners.rewardedVideo->availabilityChanged(true);
}

void LocalAdMediation::showRewardedVideo(std::string_view placement) {
  // The routine outlives this call, so it gets its own copy of the text behind the view.
  startRoutine(playVideo(std::string(placement)));
}

engine::Routine LocalAdMediation::playVideo(std::string placement) {
  RewardedVideoListener& listener = *listeners.rewardedVideo;
  videoLoaded = false;
  listener.availabilityChanged(false);
  Outcome outcome{};
  // The pointer stays valid because `outcome` lives in this routine, which is suspended until the
  // card is done.
  co_await showCard(&outcome);

  if (outcome == Outcome::Watched) {
    listeners.impressions->impressionDataReady(impressionOf(rewardedVideoUnit, placement));
    listener.rewarded({placement, "Virtual Item", 1});
  }
  if (outcome == Outcome::Failed)
    listener.showFailed(noCard);
  else
    listener.closed();
  // Runs after a failure too, otherwise no video would become available again.
  co_await loadVideo();
}

void LocalAdMediation::loadInterstitial() {
  interstitialLoaded = true;
  listeners.interstitial->ready();
}

void LocalAdMediation::showInterstitial(std::string_view placement) {
  startRoutine(playInterstitial(std::string(placement)));
}

engine::Routine LocalAdMediation::playInterstitial(std::string placement) {
  interstitialLoaded = false;
  Outcome outcome{};
  co_await showCard(&outcome);
  if (outcome == Outcome::Failed) {
    listeners.interstitial->showFailed(noCard);
    co_return;
  }
  listeners.impressions->impressionDataReady(impressionOf(interstitialUnit, placement));
  listeners.interstitial->closed();
}

// The outcome starts as `Failed`, so the early return for a missing card needs no report of its
// own.
engine::Routine LocalAdMediation::showCard(Outcome* outcome) {
  *outcome = Outcome::Failed;
  const auto source = engine::Builtin::load<engine::Template>("Ads/Card");
  if (!source) co_return;
  const auto card = engine::instantiate(source->root(), &transform())->getComponent<FakeAd>();
  while (!card->isOver()) co_await engine::nextFrame;
  *outcome = card->closedEarly ? Outcome::ClosedEarly : Outcome::Watched;
  engine::destroy(&card->object());
}
