#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"
#include "engine/ui/Signal.hpp"
#include "game/services/ads/outside/AdMediation.hpp"

#include <memory>
#include <string>
#include <string_view>

namespace YModules::Ads {

class AdsModuleSettings;
class GlobalHandler;
class InterstitialHandler;
class RewardedVideoHandler;

// The publisher's interface to the ad service. Sits on an object of its own. It has no retries and no time limits.
// Before `Initialize` there are no adverts.
class AdsModule : public engine::Behaviour {
public:
  static constexpr const char* VERSION = "2.8.9";

  // `OnAdStartShow` is raised within the call that shows the advert. The other events are raised late in a frame.
  struct ShowEvents {
    engine::Signal<bool> OnAvailabilityChanged;
    engine::Signal<> OnAdStartShow;
    engine::Signal<> OnAdEndSuccess;  // also when the player closed the advert early
    engine::Signal<const AdError&> OnAdEndFail;
    engine::Signal<> OnAdClicked;
  };
  struct RewardedVideoEvents : ShowEvents {
    engine::Signal<const MediationPlacement&> OnAdRewarded;  // comes after `OnAdEndSuccess`
  };
  struct GlobalEvents {
    engine::Signal<const std::optional<ImpressionData>&> OnImpressionSuccess;
  };
  static ShowEvents Interstitial;
  static RewardedVideoEvents RewardedVideo;
  static GlobalEvents Global;

  // Returns false and logs the reason if the module is already initialised or has no settings.
  static bool Initialize();
  static bool IsInitialized() { return static_cast<bool>(m_instance); }
  // Tells the ad service whether adverts may be personalised.
  static void SetConsent();

  static bool IsRewardedVideoAvailable();
  static bool IsInterstitialAvailable();
  // Returns false, and loads nothing, if an interstitial is ready already.
  static bool LoadInterstitial();
  // Return false, and raise no event, if no advert is ready, one is being shown, or `placement` has reached its limit.
  static bool ShowRewardedVideo(std::string_view placement);
  static bool ShowInterstitial(std::string_view placement);

  static std::string GetAdvertiserId();
  static void PrintIntegrationValidation();
  static void LaunchTestSuite();

  void onLateFrame() override;
  void onPause(bool paused) override;

private:
  void start(engine::Asset<AdsModuleSettings> settings);
  static AdMediation* service() { return m_instance ? m_instance->mediation : nullptr; }

  static inline engine::Ref<AdsModule> m_instance;

  engine::Asset<AdsModuleSettings> m_settings;
  AdMediation* mediation = nullptr;
  std::shared_ptr<InterstitialHandler> m_interstitialHandler;
  std::shared_ptr<RewardedVideoHandler> m_rewardedVideoHandler;
  std::shared_ptr<GlobalHandler> m_globalHandler;
};

inline AdsModule::ShowEvents AdsModule::Interstitial;
inline AdsModule::RewardedVideoEvents AdsModule::RewardedVideo;
inline AdsModule::GlobalEvents AdsModule::Global;

}  // namespace YModules::Ads

using YModules::Ads::AdsModule;
