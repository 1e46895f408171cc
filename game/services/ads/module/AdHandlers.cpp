/*
 * Turns the ad service's notifications into queued records, and the records into `AdsModule`
 * events when `Dispatch` runs. Only the start of a show skips the queue and is raised at once. An
 * interstitial's notifications map straight to records, while a rewarded video also keeps two
 * flags, closed and rewarded, and releases the reward when both are set. The queue's recursive
 * lock guards these flags too, so a method can hold it and still call `Report`.
 */
#include "game/services/ads/module/AdHandlers.hpp"

#include "engine/base/Enum.hpp"
#include "game/services/ModuleLog.hpp"
#include "game/services/ads/module/AdsModule.hpp"

namespace YModules::Ads {

namespace {

void raiseOn(AdsModule::ShowEvents& events, const std::string& kind, const AdsCallbackData& record) {
  using enum ECallbackType;
  const std::string line = kind + ": " + engine::nameOf(record.callbackType);
  if (record.error)
    AdsDebug.LogWarning(line + " error: " + record.error->text());
  else
    AdsDebug.Log(line);

  switch (record.callbackType) {
    case AdAvailable: return events.OnAvailabilityChanged.send(true);
    case AdNotAvailable: return events.OnAvailabilityChanged.send(false);
    case AdStartShow: return events.OnAdStartShow.send();
    case AdEndSucceded: return events.OnAdEndSuccess.send();
    // Dereferences the error unchecked, so whoever reports `AdEndFail` must put an error in the
    // record.
    case AdEndFail: return events.OnAdEndFail.send(*record.error);
    // Goes to `RewardedVideo` and not to `events`, because `ShowEvents` has no reward signal.
    case AdRewardReceived: return AdsModule::RewardedVideo.OnAdRewarded.send(record.placement);
    case AdClicked: return events.OnAdClicked.send();
  }
}

void raiseForInterstitial(const AdsCallbackData& record) { raiseOn(AdsModule::Interstitial, "Interstitial", record); }
void raiseForVideo(const AdsCallbackData& record) { raiseOn(AdsModule::RewardedVideo, "Rewarded Video", record); }

}  // namespace

// --- interstitials

void InterstitialHandler::OnWillShowVideo() {
  m_isShowingVideo = true;
  raiseForInterstitial({ECallbackType::AdStartShow});
}

void InterstitialHandler::Dispatch() { queue.Dispatch(raiseForInterstitial); }
void InterstitialHandler::ready() { queue.Report({ECallbackType::AdAvailable}); }
void InterstitialHandler::loadFailed(const AdError& error) { queue.Report({ECallbackType::AdNotAvailable, error}); }
void InterstitialHandler::clicked() { queue.Report({ECallbackType::AdClicked}); }

void InterstitialHandler::closed() {
  // Cleared at once, while the end event waits for `Dispatch`; `IsShowingVideo` can thus be false
  // before listeners hear of the end.
  m_isShowingVideo = false;
  queue.Report({ECallbackType::AdEndSucceded});
  // Queued after the end, so listeners learn of the end first and then that no interstitial is
  // available.
  queue.Report({ECallbackType::AdNotAvailable});
}

void InterstitialHandler::showFailed(const AdError& error) {
  m_isShowingVideo = false;
  queue.Report({ECallbackType::AdEndFail, error});
  queue.Report({ECallbackType::AdNotAvailable});
}

// --- rewarded videos

void RewardedVideoHandler::OnWillShowVideo() {
  // Held while the old show's state is cleared, so that a notification on another thread cannot
  // mix with the reset. The start listeners also run under this lock.
  const std::scoped_lock lock(queue.m_lockObject);
  m_isShowingVideo = true;
  m_currentError.reset();
  m_currentPlacement = {};
  m_isVideoClosed = m_isRewardedReceived = false;
  raiseForVideo({ECallbackType::AdStartShow});
}

void RewardedVideoHandler::Dispatch() { queue.Dispatch(raiseForVideo); }

void RewardedVideoHandler::availabilityChanged(bool available) {
  queue.Report({available ? ECallbackType::AdAvailable : ECallbackType::AdNotAvailable});
}

void RewardedVideoHandler::clicked(const MediationPlacement& placement) {
  queue.Report({ECallbackType::AdClicked, std::nullopt, placement});
}

void RewardedVideoHandler::closed() {
  const std::scoped_lock lock(queue.m_lockObject);
  m_isVideoClosed = true;
  endShow();
}

void RewardedVideoHandler::showFailed(const AdError& error) {
  const std::scoped_lock lock(queue.m_lockObject);
  m_currentError = error;
  endShow();
}

void RewardedVideoHandler::rewarded(const MediationPlacement& placement) {
  const std::scoped_lock lock(queue.m_lockObject);
  m_currentPlacement = placement;
  // If the video is still open, `tryReward` does nothing yet and the flag waits for `closed`.
  m_isRewardedReceived = true;
  tryReward();
}

void RewardedVideoHandler::endShow() {
  m_isShowingVideo = false;
  // An error stored since the start of the show turns the end into a failure. The end is queued
  // before `tryReward`, which keeps it ahead of the reward.
  queue.Report({m_currentError ? ECallbackType::AdEndFail : ECallbackType::AdEndSucceded, m_currentError});
  tryReward();
}

void RewardedVideoHandler::tryReward() {
  if (!m_isVideoClosed || !m_isRewardedReceived) return;
  // Clearing both flags makes the reward single: after close and reward have released it, a second
  // `rewarded` finds the video not closed and stops above.
  m_isVideoClosed = m_isRewardedReceived = false;
  queue.Report({ECallbackType::AdRewardReceived, std::nullopt, m_currentPlacement});
}

// --- impressions

void GlobalHandler::Dispatch() {
  queue.Dispatch([](const std::optional<ImpressionData>& impression) {
    AdsDebug.Log("Global callback");
    AdsModule::Global.OnImpressionSuccess.send(impression);
  });
}

}  // namespace YModules::Ads
