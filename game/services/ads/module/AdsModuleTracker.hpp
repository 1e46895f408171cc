#pragma once

#include "game/services/ads/outside/AdMediation.hpp"
#include "game/services/analytics/module/AScriptableTracker.hpp"

#include <array>
#include <cstdint>
#include <deque>
#include <string>

namespace YModules::Ads {

struct AdsModuleUserData : Analytics::AUserData {
  std::int32_t adsEndedCount = 0, adsEndedRewarded = 0, adsEndedInterstitial = 0;
  double adsLifetimeRevenue = 0;
  FIELDS_AFTER(AUserData, adsEndedCount, adsEndedRewarded, adsEndedInterstitial, adsLifetimeRevenue)

  bool IsValid() const override;
  void Populate(EventData& userData) const override;
  std::string_view title() const override { return "Ads Module User Data"; }
};

// Tells analytics of every advert that starts, fails or is watched, and of what it has earned. From its start until it
// has failed or been watched, a pause does not interrupt the session.
class AdsModuleTracker : public Analytics::TrackerWithUserData<AdsModuleUserData> {
public:
  ENUM_IN_CLASS(EAdType, std::int32_t, INTERSTITIAL, REWARDED)

  // Of the advert that is about to be shown.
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
