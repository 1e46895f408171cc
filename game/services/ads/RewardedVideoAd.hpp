#pragma once

#include "engine/scene/Ref.hpp"

struct AdError;

// What the game does at each step of the video that MainBase::WatchAd has asked for. Close and reward may come in
// either order.
struct RewardedVideoAd {
  // Subscribes them to the ads module, for as long as the owner lives.
  static void Init(engine::Ref<engine::Object> owner);

  static void StartShowEvent();
  static void Clicked();
  // Any thread; they act on the main one.
  static void AvailabilityChangedEvent(bool available);
  static void EndedEvent();
  static void RewardedEvent();
  static void ShowFailedEvent(const AdError& error);
};
