#pragma once

#include "engine/scene/Ref.hpp"

struct AdError;

// The game's reaction to each event of the video that `MainBase::WatchAd` has requested. The end of the video and its
// reward may come in either order.
struct RewardedVideoAd {
  // Subscribes the functions below to the ads module, for as long as `owner` lives.
  static void Init(engine::Ref<engine::Object> owner);

  static void StartShowEvent();
  static void Clicked();
  // Callable from any thread; they do their work on the main thread.
  static void AvailabilityChangedEvent(bool available);
  static void EndedEvent();
  static void RewardedEvent();
  static void ShowFailedEvent(const AdError& error);
};
