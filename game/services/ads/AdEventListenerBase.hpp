#pragma once

#include "engine/scene/Behaviour.hpp"

// Starts the ads module and subscribes RewardedVideoAd to its events. Sits on an object of its own.
class AdEventListenerBase : public engine::Behaviour {
public:
  // Creates the instance at the first call. The first video is available some frames later.
  static engine::Ref<AdEventListenerBase> Instance();

  bool isInitialized = false;  // true: the ads module can be told about the player's consent
  // Requests an interstitial, at most once per launch.
  void LoadInterstitialAd();

  void onCreate() override;

private:
  static inline engine::Ref<AdEventListenerBase> instance;
  bool isLoadingInterstitial = false;
};
