/*
 * Carries the rewarded video events of the ads module into the game's state, analytics and reward.
 * `Init` wires the signals, and the handlers that change game state first post themselves to the
 * main thread if they were called elsewhere. They share the request in
 * `MainBase::currentAdToWatch`, which may be null; the steps that need it are then skipped.
 */
#include "game/services/ads/RewardedVideoAd.hpp"

#include "engine/base/Log.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/framework/input/InputHandlerBase.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/services/ads/AdRewardActionHelper.hpp"
#include "game/services/ads/AdToWatch.hpp"
#include "game/services/ads/module/AdsModule.hpp"
#include "game/services/analytics/Analytics.hpp"

namespace {

void logCall(std::string_view name) {
  if (Log::ShowDebugDetailed(Log::DServices)) engine::logInfo("RewardedVideoAd." + std::string(name) + "()");
}

// Keeps the touch that closed the video from the game.
void useUpInput() {
  // Raises the counter only while it is at most 1: an end and a reward in a row take it from 0 to
  // 2, and a further call leaves it there.
  if (const auto input = InputHandlerBase::instance; input && input->inputUsedForFrame <= 1) ++input->inputUsedForFrame;
}

}  // namespace

void RewardedVideoAd::Init(engine::Ref<engine::Object> owner) {
  AdsModule::RewardedVideoEvents& video = AdsModule::RewardedVideo;
  video.OnAdEndFail.listen(owner, ShowFailedEvent);
  video.OnAdStartShow.listen(owner, StartShowEvent);
  video.OnAdClicked.listen(owner, Clicked);
  video.OnAdEndSuccess.listen(owner, EndedEvent);
  video.OnAdRewarded.listen(owner, [](const MediationPlacement&) { RewardedEvent(); });
  video.OnAvailabilityChanged.listen(owner, AvailabilityChangedEvent);
}

void RewardedVideoAd::StartShowEvent() {
  logCall("StartShowEvent");
  if (const auto request = MainBase::instance->currentAdToWatch)
    Analytics::Instance->AdStarted(request->adPlacement, AdType::video);
}

void RewardedVideoAd::Clicked() { logCall("Clicked"); }

void RewardedVideoAd::AvailabilityChangedEvent(bool available) {
  logCall("AvailabilityChangedEvent");
  if (!MainBase::IsMainThread()) return MainBase::CallOnMainThread([=] { AvailabilityChangedEvent(available); });
  MainBase::instance->_isAdAvailable = available;
}

void RewardedVideoAd::EndedEvent() {
  logCall("EndedEvent");
  if (!MainBase::IsMainThread()) return MainBase::CallOnMainThread(EndedEvent);
  useUpInput();
  MainBase::instance->AdClosed();
}

void RewardedVideoAd::RewardedEvent() {
  logCall("RewardedEvent");
  if (!MainBase::IsMainThread()) return MainBase::CallOnMainThread(RewardedEvent);
  useUpInput();
  // Runs even without a pending request, because the null check comes after it.
  RaceModule::Instance()->WatchAd();
  const std::shared_ptr<AdToWatch> request = MainBase::instance->currentAdToWatch;
  if (!request) return;
  // Set before `Do`, which therefore receives a request already marked as rewarded.
  request->giveReward = true;
  Analytics::Instance->AdWatched(request->adPlacement, AdType::video);
  AdRewardActionHelper::Do(*request);
}

void RewardedVideoAd::ShowFailedEvent(const AdError& error) {
  logCall("ShowFailedEvent");
  // The lambda holds a copy of the error, because the reference may no longer be valid when the
  // main thread runs it.
  if (!MainBase::IsMainThread()) return MainBase::CallOnMainThread([error] { ShowFailedEvent(error); });
  useUpInput();
  MainBase& main = *MainBase::instance;
  main.ignoreApplicationPause(false, IgnoreApplicationPauseReason::ShowAd);
  main.FailedToStartAd(false);
  if (!main.currentAdToWatch) return;
  Analytics::Instance->AdFailed(main.currentAdToWatch->adPlacement, AdType::video, error.description);
  AdRewardActionHelper::Withhold(*main.currentAdToWatch);
}
