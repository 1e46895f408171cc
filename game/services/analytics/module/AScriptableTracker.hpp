#pragma once

#include "engine/content/Asset.hpp"
#include "game/services/analytics/module/AUserData.hpp"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace YModules::Analytics {

// Where an event goes. Only the first also takes what is known of the user.
ENUM(ETrackingEndpoint, std::int32_t, EVENT_ANALYTICS, APP_ANALYTICS = 2, ATTRIBUTION)
// Each is sent once at most, and only in the first four days.
ENUM(EProgressionEvent,
    std::int32_t,
    D3PROGRESSION_TOP_5 = 3005,
    D3PROGRESSION_TOP_20 = 3020,
    D3PROGRESSION_TOP_50 = 3050)

struct SessionInterruptionToken {
  bool isActive = false;  // a pause is not the player's leaving
};

struct AdRevenue {
  std::optional<double> revenue;
  std::string network, unit, placement;
};

// A source of events and of user data; an asset that the settings of the analytics module list.
class AScriptableTracker : public engine::ConfigAsset {
public:
  // Where all trackers hand in what they track.
  class Receiver {
  public:
    virtual void OnEvenTracked(std::string_view name, const EventData& data, ETrackingEndpoint endPoint) = 0;
    virtual void TrackRevenue(std::string_view itemId, std::int32_t quantity, float priceInUSD) = 0;
    virtual void OnAdRevenueTracked(const AdRevenue& revenue, ETrackingEndpoint endPoint) = 0;

  protected:
    ~Receiver() = default;
  };
  static inline Receiver* receiver = nullptr;  // the module, from its start to its end

  SessionInterruptionToken interruptionToken;

  // Before the module's start these log an error and do nothing.
  void TrackEvent(std::string_view eventName,
      const EventData& eventData = {},
      ETrackingEndpoint endPoint = ETrackingEndpoint::EVENT_ANALYTICS) const;
  void TrackRevenue(std::string_view itemId, std::int32_t quantity, float priceInUsd) const;
  void TrackAdRevenue(const AdRevenue& revenue, ETrackingEndpoint endPoint) const;
  void TrackProgressionEvent(EProgressionEvent progressionEvent, const EventData& callbackParameters) const;

  // --- what the module asks, the lowest order first

  virtual std::int32_t executionOrder() const { return 0; }
  virtual const AUserData& GetUserData() = 0;
  // When the first session has been opened.
  virtual void Initialize() {}
  // For the events of all trackers.
  virtual void OnBeforeTrackEvent(std::string_view /*eventName*/) {}
  virtual void PopulateExtraEventData(std::string_view /*eventName*/, EventData& /*eventData*/) {}
  virtual void HandlePause(bool /*paused*/) {}

private:
  bool canTrack() const;
};

template <class T> class TrackerWithUserData : public AScriptableTracker {
public:
  virtual std::string_view playerPrefsKey() const = 0;

  // Loaded when it is first asked for.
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
