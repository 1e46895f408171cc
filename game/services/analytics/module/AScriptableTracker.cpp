/*
 * Forwards events, purchases and ad revenue to the receiver of the analytics module. Each call
 * first passes `canTrack`, so without a receiver it logs an error and drops the data; nothing is
 * queued for later.
 */
#include "game/services/analytics/module/AScriptableTracker.hpp"

#include "engine/base/Registration.hpp"

namespace YModules::Analytics {

ASSET(AScriptableTracker, engine::ConfigAsset);
ASSET(NoUserDataScriptableTracker, AScriptableTracker);

// Logs the class name of the concrete asset, which shows which tracker was used too early.
bool AScriptableTracker::canTrack() const {
  if (!receiver)
    AnalyticsDebug.LogError(
        "Initialize the Analytics Module before tracking any event. Caused by: {0}", {classInfo().name});
  return receiver != nullptr;
}

void AScriptableTracker::TrackEvent(
    std::string_view eventName, const EventData& eventData, ETrackingEndpoint endPoint) const {
  if (canTrack()) receiver->OnEvenTracked(eventName, eventData, endPoint);
}

void AScriptableTracker::TrackRevenue(std::string_view itemId, std::int32_t quantity, float priceInUsd) const {
  if (canTrack()) receiver->TrackRevenue(itemId, quantity, priceInUsd);
}

void AScriptableTracker::TrackAdRevenue(const AdRevenue& revenue, ETrackingEndpoint endPoint) const {
  if (canTrack()) receiver->OnAdRevenueTracked(revenue, endPoint);
}

// The name of the enum value becomes the event's name, so renaming a value changes what is
// reported. These events go to the attribution endpoint.
void AScriptableTracker::TrackProgressionEvent(
    EProgressionEvent progressionEvent, const EventData& callbackParameters) const {
  TrackEvent(engine::nameOf(progressionEvent), callbackParameters, ETrackingEndpoint::ATTRIBUTION);
}

}  // namespace YModules::Analytics
