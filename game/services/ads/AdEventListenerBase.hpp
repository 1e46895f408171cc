#pragma once

#include "engine/scene/Behaviour.hpp"

// Hears from the adverts, on an object of its own.
class AdEventListenerBase : public engine::Behaviour {
public:
  // Made when it is first asked for.
  static engine::Ref<AdEventListenerBase> Instance();

  bool isInitialized = false;  // the adverts may be told about consent
  // Asks for an interstitial, at most once a launch.
  void LoadInterstitialAd() {}

  void onCreate() override;
};
