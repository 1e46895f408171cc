#pragma once

#include "engine/base/Enum.hpp"
#include "game/services/ads/outside/AdMediation.hpp"

#include <atomic>
#include <cstdint>
#include <mutex>
#include <optional>
#include <vector>

// The handlers receive the ad service's notifications on any thread, and raise AdsModule's events on the main thread.
namespace YModules::Ads {

template <class Record> class CallbackQueue {
public:
  // Recursive, because a listener of an event may call the service, which may notify again at once.
  std::recursive_mutex m_lockObject;

  void Report(Record record) {
    const std::scoped_lock lock(m_lockObject);
    m_callbackQueue.push_back(std::move(record));
    m_isActive = true;
  }

  // Passes all queued records to `raise`. Records that are reported meanwhile wait for the next call.
  template <class Raise> void Dispatch(Raise&& raise) {
    if (!m_isActive) return;
    const std::scoped_lock lock(m_lockObject);
    m_localCallbackQueue.swap(m_callbackQueue);
    m_isActive = false;
    for (const Record& record : m_localCallbackQueue) raise(record);
    m_localCallbackQueue.clear();
  }

private:
  std::vector<Record> m_callbackQueue, m_localCallbackQueue;
  std::atomic<bool> m_isActive = false;
};

// clang-format off
ENUM(ECallbackType, std::int32_t,
     AdAvailable, AdNotAvailable, AdStartShow, AdEndSucceded, AdEndFail, AdRewardReceived, AdClicked)
// clang-format on

struct AdsCallbackData {
  ECallbackType callbackType;
  std::optional<AdError> error = std::nullopt;
  MediationPlacement placement = {};  // only for the reward or the click of a video
};

// The common part of interstitials and rewarded videos.
class ShowHandler {
public:
  bool IsShowingVideo() const { return m_isShowingVideo; }

protected:
  CallbackQueue<AdsCallbackData> queue;
  std::atomic<bool> m_isShowingVideo = false;
};

class InterstitialHandler final : public ShowHandler, public AdMediation::InterstitialListener {
public:
  // Raises `OnAdStartShow` at once.
  void OnWillShowVideo();
  void Dispatch();

  void ready() override;
  void loadFailed(const AdError& error) override;
  void closed() override;
  void showFailed(const AdError& error) override;
  void clicked() override;
};

// Raises the end of a video before its reward, and the reward only once, in whatever order the service reports them.
class RewardedVideoHandler final : public ShowHandler, public AdMediation::RewardedVideoListener {
public:
  // Raises `OnAdStartShow` at once.
  void OnWillShowVideo();
  void Dispatch();

  void availabilityChanged(bool available) override;
  void closed() override;
  void showFailed(const AdError& error) override;
  void rewarded(const MediationPlacement& placement) override;
  void clicked(const MediationPlacement& placement) override;

private:
  void endShow();
  void tryReward();

  // The state of the current show, guarded by the lock of `queue`.
  std::optional<AdError> m_currentError;
  MediationPlacement m_currentPlacement;
  bool m_isVideoClosed = false, m_isRewardedReceived = false;
};

class GlobalHandler final : public AdMediation::ImpressionListener {
public:
  void Dispatch();
  void impressionDataReady(const std::optional<ImpressionData>& impression) override { queue.Report(impression); }

private:
  CallbackQueue<std::optional<ImpressionData>> queue;
};

}  // namespace YModules::Ads
