#pragma once

#include "engine/content/Asset.hpp"
#include "game/services/analytics/module/AUserData.hpp"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace YModules::Analytics {

// The service to which an event goes. Only EVENT_ANALYTICS gets the user data, too.
ENUM(ETrackingEndpoint, std::int32_t, EVENT_ANALYTICS, APP_ANALYTICS = 2, ATTRIBUTION)
// Each of these is sent at most once, and only in the first four days after the installation.
ENUM(EProgressionEvent,
    std::int32_t,
    D3PROGRESSION_TOP_5 = 3005,
    D3PROGRESSION_TOP_20 = 3020,
    D3PROGRESSION_TOP_50 = 3050)

struct SessionInterruptionToken {
  bool isActive = false;  // true: a pause does not mean that the player has left
};

struct AdRevenue {
  std::optional<double> revenue;
  std::string network, unit, placement;
};

// A source of events and of user data. The trackers are assets, which the settings of the analytics module list.
class AScriptableTracker : public engine::ConfigAsset {
public:
  // Receives everything that the trackers report.
  class Receiver {
  public:
    virtual void OnEvenTracked(std::string_view name, const EventData& data, ETrackingEndpoint endPoint) = 0;
    virtual void TrackRevenue(std::string_view itemId, std::int32_t quantity, float priceInUSD) = 0;
    virtual void OnAdRevenueTracked(const AdRevenue& revenue, ETrackingEndpoint endPoint) = 0;

  protected:
    ~Receiver() = default;
  };
  static inline Receiver* receiver = nullptr;  // the AnalyticsModule while it runs, otherwise null

  SessionInterruptionToken interruptionToken;

  // Before the AnalyticsModule has started, these log an error and do nothing.
  void TrackEvent(std::string_view eventName,
      const EventData& eventData = {},
      ETrackingEndpoint endPoint = ETrackingEndpoint::EVENT_ANALYTICS) const;
  void TrackRevenue(std::string_view itemId, std::int32_t quantity, float priceInUsd) const;
  void TrackAdRevenue(const AdRevenue& revenue, ETrackingEndpoint endPoint) const;
  void TrackProgressionEvent(EProgressionEvent progressionEvent, const EventData& callbackParameters) const;

  // --- called by the AnalyticsModule, for the tracker with the lowest `executionOrder` first

  virtual std::int32_t executionOrder() const { return 0; }
  virtual const AUserData& GetUserData() = 0;
  // Called when the first session has been opened.
  virtual void Initialize() {}
  // Called for the events of all trackers.
  virtual void OnBeforeTrackEvent(std::string_view /*eventName*/) {}
  virtual void PopulateExtraEventData(std::string_view /*eventName*/, EventData& /*eventData*/) {}
  virtual void HandlePause(bool /*paused*/) {}

private:
  bool canTrack() const;
};

template <class T> class TrackerWithUserData : public AScriptableTracker {
public:
  virtual std::string_view playerPrefsKey() const = 0;

  // Loads the record at the first call.
  T& userData() {
    if (!m_userData) m_userData = UserDataLoader::Load<T>(playerPrefsKey());
    return *m_userData;
  }
  void SaveUserData() { UserDataLoader::Save(userData()); }
  const AUserData& GetUserData() override { return userData(); }

private:
  std::optional<T> m_userData;
};

class NoUserDataScriptableTracker : public TrackerWithUserData<EmptyUserData> {
public:
  std::string_view playerPrefsKey() const override { return "NO_USER_DATA"; }
};

}  // namespace YModules::Analytics

using YModules::Analytics::AScriptableTracker;
using YModules::Analytics::ETrackingEndpoint;
