/*
 * Counts adverts per player and reports their starts, failures, views and revenue to analytics.
 * Impressions arrive separately from the show events and wait in one queue per advert type, until
 * a watched advert takes the oldest. `videoEnded` then updates and saves the user data before it
 * sends the events, so the milestones see the new total. This relies on impressions being
 * dispatched before the show events of the same frame, and on `SetPlacement` being called before
 * the show starts.
 */
#include "game/services/ads/module/AdsModuleTracker.hpp"

#include "engine/base/Registration.hpp"
#include "game/services/ads/module/AdsModule.hpp"
#include "game/services/analytics/outside/AnalyticsServices.hpp"

namespace YModules::Ads {

ASSET(AdsModuleTracker, AScriptableTracker);

bool AdsModuleUserData::IsValid() const {
  const std::pair<std::string_view, double> counts[] = {{"ended TOTAL", adsEndedCount},
      {"ended rewarded", adsEndedRewarded},
      {"ended interstitial", adsEndedInterstitial},
      {"lifetime revenue", adsLifetimeRevenue}};
  // Stops at the first negative value and logs only that one; zero is valid.
  for (const auto& [name, count] : counts) {
    if (count >= 0) continue;
    AdsDebug.Log("ads {0} count is invalid :: {1}", {name, textOf(count)});
    return false;
  }
  return true;
}

void AdsModuleUserData::Populate(EventData& userData) const {
  using namespace UserData_AdsModule;
  userData.setAll({
      {ADS_ENDED_COUNT, adsEndedCount},
      {ADS_ENDED_REWARDED_COUNT, adsEndedRewarded},
      {ADS_ENDED_INTERSTITIAL_COUNT, adsEndedInterstitial},
      {ADS_LIFETIME_REVENUE, adsLifetimeRevenue},
      {ADS_MODULE_VERSION, AdsModule::VERSION},
  });
}

void AdsModuleTracker::Initialize() {
  using enum EAdType;
  // Impressions left from an earlier run would otherwise be matched to the adverts of this one.
  m_impressionDataLookup = {};
  interruptionToken.isActive = false;
  // This asset outlives a restart of the application, so it first removes its old subscription. Otherwise it would
  // receive every event twice.
  const auto subscribe = [this](auto& signal, auto action) {
    signal.remove(this);
    signal.listen(this, action);
  };
  subscribe(AdsModule::Interstitial.OnAdStartShow, [this] { videoStarted(INTERSTITIAL); });
  subscribe(AdsModule::Interstitial.OnAdEndSuccess, [this] { videoEnded(INTERSTITIAL); });
  subscribe(AdsModule::Interstitial.OnAdEndFail, [this](const AdError& error) { videoFailed(INTERSTITIAL, error); });
  subscribe(AdsModule::RewardedVideo.OnAdStartShow, [this] { videoStarted(REWARDED); });
  // A rewarded video counts as watched on its reward, not on its end, because the end is also
  // raised when the player closes it early.
  subscribe(AdsModule::RewardedVideo.OnAdRewarded, [this](const MediationPlacement&) { videoEnded(REWARDED); });
  subscribe(AdsModule::RewardedVideo.OnAdEndFail, [this](const AdError& error) { videoFailed(REWARDED, error); });
  subscribe(AdsModule::Global.OnImpressionSuccess, [this](const auto& impression) { storeImpression(impression); });
}

// "insterstitial" is spelt as the service expects it.
EventData AdsModuleTracker::describe(EAdType type) const {
  // Reads the placement at the time of the event, so it describes the latest `SetPlacement` call.
  return {{"placement", m_placement}, {"type", type == EAdType::REWARDED ? "rewarded" : "insterstitial"}};
}

void AdsModuleTracker::storeImpression(const std::optional<ImpressionData>& impression) {
  if (!impression) return AdsDebug.LogError("OnImpressionSuccess, impression data is null");
  const bool rewarded = impression->adUnit == AdMediation::rewardedVideoUnit;
  if (!rewarded && impression->adUnit != AdMediation::interstitialUnit)
    AdsDebug.LogError("Unknown adUnit {0}; returning INTERSTITIAL by default", {impression->adUnit});
  // An unknown ad unit is logged but still stored, in the interstitial queue.
  m_impressionDataLookup[engine::toInt(rewarded ? EAdType::REWARDED : EAdType::INTERSTITIAL)].push_back(*impression);
}

std::optional<ImpressionData> AdsModuleTracker::takeImpression(EAdType type) {
  std::deque<ImpressionData>& waiting = m_impressionDataLookup[engine::toInt(type)];
  // The caller still counts the advert in this case, but reports no revenue for it to attribution.
  if (waiting.empty()) {
    AdsDebug.LogError("No impression data found for adType {0}", {engine::nameOf(type)});
    return std::nullopt;
  }
  // Moved out before `pop_front` destroys the element.
  ImpressionData oldest = std::move(waiting.front());
  waiting.pop_front();
  return oldest;
}

void AdsModuleTracker::videoStarted(EAdType type) {
  // Set for the length of the show, so that the pause an advert causes does not interrupt the
  // session.
  interruptionToken.isActive = true;
  TrackEvent(AnalyticsEvents_Ads::ADS_AD_STARTED, describe(type));
}

void AdsModuleTracker::videoFailed(EAdType type, const AdError& error) {
  interruptionToken.isActive = false;
  EventData eventData = describe(type);
  eventData.set("reason", error.text());
  TrackEvent(AnalyticsEvents_Ads::ADS_AD_FAILED, eventData);
}

void AdsModuleTracker::videoEnded(EAdType type) {
  interruptionToken.isActive = false;
  AdsModuleUserData& user = userData();
  // The conditional yields a reference to one of the two counters, so the increment changes the
  // user data itself. With the total below, three rewarded videos and two interstitials give 3, 2
  // and 5.
  ++(type == EAdType::REWARDED ? user.adsEndedRewarded : user.adsEndedInterstitial);
  ++user.adsEndedCount;
  const std::optional<ImpressionData> impression = takeImpression(type);
  if (impression) {
    TrackAdRevenue({impression->revenue, impression->adNetwork, impression->adUnit, impression->placement},
        ETrackingEndpoint::ATTRIBUTION);
    // The impression carries a running total, so it replaces the stored one and is not added to
    // it. Without a value the old total stays.
    user.adsLifetimeRevenue = impression->lifetimeRevenue.value_or(user.adsLifetimeRevenue);
  }
  SaveUserData();
  trackWatched(type, impression);
  trackMilestone();
}

void AdsModuleTracker::trackWatched(EAdType type, const std::optional<ImpressionData>& impression) {
  using namespace AnalyticsEvents_Ads;
  const std::string precision = impression ? impression->precision : IMPRESSION_DATA_ERROR;
  // Three cases: no impression gives the error text, an impression without revenue gives an empty
  // string, and otherwise the number is sent as text.
  const std::string revenue = !impression           ? IMPRESSION_DATA_ERROR
                              : impression->revenue ? textOf(*impression->revenue)
                                                    : "";

  EventData earned{{"precision", precision}};
  earned.set(AppAnalyticsService::parameterCurrency, MEDIATION_DEFAULT_CURRENCY);
  // App analytics gets the error text in place of an empty revenue, while the watched event below
  // keeps it empty.
  earned.set(AppAnalyticsService::parameterValue, revenue.empty() ? IMPRESSION_DATA_ERROR : revenue);
  TrackEvent(ADS_AD_IMPRESSION_STANDARD, earned, ETrackingEndpoint::APP_ANALYTICS);
  TrackEvent(ADS_AD_IMPRESSION_CUSTOM, earned, ETrackingEndpoint::APP_ANALYTICS);

  EventData watched{{"precision", precision}, {"revenue", revenue}};
  watched.setAll(describe(type));
  TrackEvent(ADS_AD_WATCHED, watched);
  // These two endpoints get the bare event; placement, type and revenue go only with the call
  // above.
  TrackEvent(ADS_AD_WATCHED, {}, ETrackingEndpoint::ATTRIBUTION);
  TrackEvent(ADS_AD_WATCHED, {}, ETrackingEndpoint::APP_ANALYTICS);
}

void AdsModuleTracker::trackMilestone() {
  struct Milestone {
    std::int32_t count;
    std::string_view forAttribution, forAppAnalytics;
  };
  constexpr Milestone milestones[] = {
      {5, "ADS_5_WATCHED", "ADS_FIVE_WATCHED"},
      {10, "ADS_10_WATCHED", "ADS_TEN_WATCHED"},
      {15, "ADS_15_WATCHED", "ADS_FIFTEEN_WATCHED"},
      {20, "ADS_20_WATCHED", {}},
      {25, "ADS_25_WATCHED", {}},
      {50, "ADS_50_WATCHED", {}},
  };
  for (const Milestone& milestone : milestones) {
    // An exact match reports a milestone once, as the total rises by one per watched advert. At
    // 20, attribution gets "ADS_20_WATCHED" and app analytics gets nothing, because that name is
    // empty; at 21 no entry matches.
    if (milestone.count != userData().adsEndedCount) continue;
    TrackEvent(milestone.forAttribution, {}, ETrackingEndpoint::ATTRIBUTION);
    if (!milestone.forAppAnalytics.empty()) TrackEvent(milestone.forAppAnalytics, {}, ETrackingEndpoint::APP_ANALYTICS);
  }
}

}  // namespace YModules::Ads
