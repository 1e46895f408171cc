#pragma once

#include "engine/scene/Behaviour.hpp"

// Starts the ads module and lets RewardedVideoAd hear from it; on an object of its own.
class AdEventListenerBase : public engine::Behaviour {
public:
  // Made when it is first asked for. The first video is there some frames later.
  static engine::Ref<AdEventListenerBase> Instance();

  bool isInitialized = false;  // the adverts may be told about consent
  // Asks for an interstitial, at most once a launch.
  void LoadInterstitialAd();

  void onCreate() override;

private:
  static inline engine::Ref<AdEventListenerBase> instance;
  bool isLoadingInterstitial = false;
};
