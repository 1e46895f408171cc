#pragma once

#include "game/services/ads/outside/AdMediation.hpp"
#include "game/services/analytics/module/AScriptableTracker.hpp"

#include <array>
#include <cstdint>
#include <deque>
#include <string>
#include <string_view>

namespace YModules::Ads {

namespace AnalyticsEvents_Ads {
inline constexpr const char* ADS_AD_STARTED = "ADS_AD_STARTED";
inline constexpr const char* ADS_AD_FAILED = "ADS_AD_FAILED";
inline constexpr const char* ADS_AD_WATCHED = "ADS_AD_WATCHED";
inline constexpr const char* ADS_AD_IMPRESSION_STANDARD = "ad_impression";
inline constexpr const char* ADS_AD_IMPRESSION_CUSTOM = "custom_ad_impression";
inline constexpr const char* MEDIATION_DEFAULT_CURRENCY = "USD";
inline constexpr const char* IMPRESSION_DATA_ERROR = "no_impression_data";
}  // namespace AnalyticsEvents_Ads

// This tracker adds values with these keys to the user data of every event. `AnalyticsModule::GetUserData` reads them.
namespace UserData_AdsModule {
inline constexpr const char* ADS_ENDED_COUNT = "ads_ended";
inline constexpr const char* ADS_ENDED_REWARDED_COUNT = "ads_ended_rewarded";
inline constexpr const char* ADS_ENDED_INTERSTITIAL_COUNT = "ads_ended_interstitial";
inline constexpr const char* ADS_LIFETIME_REVENUE = "ads_lifetime_revenue";
inline constexpr const char* ADS_MODULE_VERSION = "ads_module_version";
}  // namespace UserData_AdsModule

struct AdsModuleUserData : Analytics::AUserData {
  std::int32_t adsEndedCount = 0, adsEndedRewarded = 0, adsEndedInterstitial = 0;
  double adsLifetimeRevenue = 0;
  FIELDS_AFTER(AUserData, adsEndedCount, adsEndedRewarded, adsEndedInterstitial, adsLifetimeRevenue)

  bool IsValid() const override;
  void Populate(EventData& userData) const override;
  std::string_view title() const override { return "Ads Module User Data"; }
};

// Reports to analytics every advert that starts, fails or is watched, and its revenue. While an advert is being shown,
// a pause of the application does not interrupt the session.
class AdsModuleTracker : public Analytics::TrackerWithUserData<AdsModuleUserData> {
public:
  ENUM_IN_CLASS(EAdType, std::int32_t, INTERSTITIAL, REWARDED)

  // Sets the placement of the next advert.
  void SetPlacement(std::string_view placement) { m_placement = placement; }

  void Initialize() override;
  std::string_view playerPrefsKey() const override { return "AdsModule_Analytics_UserData"; }

private:
  EventData describe(EAdType type) const;
  void storeImpression(const std::optional<ImpressionData>& impression);
  std::optional<ImpressionData> takeImpression(EAdType type);
  void videoStarted(EAdType type);
  void videoFailed(EAdType type, const AdError& error);
  void videoEnded(EAdType type);
  void trackWatched(EAdType type, const std::optional<ImpressionData>& impression);
  void trackMilestone();

  std::string m_placement;
  std::array<std::deque<ImpressionData>, 2> m_impressionDataLookup;  // by type, oldest first
};

}  // namespace YModules::Ads
