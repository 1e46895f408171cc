/*
 * Creates one lasting object on first use and starts the ads module from it.
 */
#include "game/services/ads/AdEventListenerBase.hpp"

#include "engine/base/Registration.hpp"
#include "engine/scene/SceneObject.hpp"
#include "game/services/ads/RewardedVideoAd.hpp"
#include "game/services/ads/module/AdsModule.hpp"

COMPONENT(AdEventListenerBase, engine::Behaviour);

engine::Ref<AdEventListenerBase> AdEventListenerBase::Instance() {
  // The result is not assigned here, because `onCreate` sets `instance` itself.
  if (!instance) engine::SceneObject::create("AdEventListener")->addComponent<AdEventListenerBase>();
  return instance;
}

void AdEventListenerBase::onCreate() {
  instance = this;
  engine::keepAcrossScenes(&object());
  AdsModule::Initialize();
  AdsModule::PrintIntegrationValidation();
  RewardedVideoAd::Init(this);
  // Set last, so whoever sees it true finds the module started and the video events subscribed.
  isInitialized = true;
}

void AdEventListenerBase::LoadInterstitialAd() {
  if (isLoadingInterstitial || AdsModule::IsInterstitialAvailable()) return;
  isLoadingInterstitial = true;
  AdsModule::LoadInterstitial();
}
