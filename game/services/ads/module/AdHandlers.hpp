#pragma once

#include "engine/base/Enum.hpp"
#include "game/services/ads/outside/AdMediation.hpp"

#include <atomic>
#include <cstdint>
#include <mutex>
#include <optional>
#include <vector>

// They take the service's notifications on any thread, and raise them on the main one as the events of AdsModule.
namespace YModules::Ads {

template <class Record> class CallbackQueue {
public:
  // Recursive: a service may notify from within what an event's listener asks of it.
  std::recursive_mutex m_lockObject;

  void Report(Record record) {
    const std::scoped_lock lock(m_lockObject);
    m_callbackQueue.push_back(std::move(record));
    m_isActive = true;
  }

  // What is reported meanwhile waits for the next call.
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
  MediationPlacement placement = {};  // of a video's reward or click
};

// What both kinds of advert have in common.
class ShowHandler {
public:
  bool IsShowingVideo() const { return m_isShowingVideo; }

protected:
  CallbackQueue<AdsCallbackData> queue;
  std::atomic<bool> m_isShowingVideo = false;
};

class InterstitialHandler final : public ShowHandler, public AdMediation::InterstitialListener {
public:
  // Raises the start at once.
  void OnWillShowVideo();
  void Dispatch();

  void ready() override;
  void loadFailed(const AdError& error) override;
  void closed() override;
  void showFailed(const AdError& error) override;
  void clicked() override;
};

// Whatever the service's order, the end of a video is raised before its reward, and the reward once.
class RewardedVideoHandler final : public ShowHandler, public AdMediation::RewardedVideoListener {
public:
  // Raises the start at once.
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

  // Of the present show, under the lock of the queue.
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
