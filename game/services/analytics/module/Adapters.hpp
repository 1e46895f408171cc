#pragma once

#include "game/services/analytics/module/AScriptableTracker.hpp"
#include "game/services/analytics/outside/AnalyticsServices.hpp"

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace engine {
class Behaviour;
}

// The module's way to each outside service. A class as it stands here is the adapter of a service that the settings
// switch off; `create` makes that or the one that drives the service. The settings must outlive it.
namespace YModules::Analytics {

class AnalyticsModuleSettings;
class AnalyticsModuleTracker;
class InstallParameters;

class IEventAnalyticsAdapter {
public:
  static constexpr std::string_view revenueLine =
      "TrackRevenue [{0}]:\nQuantity: {1}\nPrice in USD: {2}";  // of the log

  static std::unique_ptr<IEventAnalyticsAdapter> create(
      const AnalyticsModuleSettings& settings, std::string customUserId);
  virtual ~IEventAnalyticsAdapter() = default;

  virtual void Initialize();
  // What the settings allow to be tracked; the city and the identifiers only with the player's consent.
  virtual void ApplyTrackingOptions() {}
  // The event carries exactly this user data.
  virtual void TrackEvent(std::string_view /*name*/, const EventData& /*eventData*/, const EventData& /*userData*/) {}
  virtual void UploadEvents() {}
  virtual void TrackRevenue(std::string_view /*itemId*/, std::int32_t /*quantity*/, float /*priceInUSD*/) {}
};

class IAppAnalyticsAdapter {
public:
  static std::shared_ptr<IAppAnalyticsAdapter> create(const AnalyticsModuleSettings& settings);
  virtual ~IAppAnalyticsAdapter() = default;

  virtual void Initialize();
  // Waits until the service has checked what it depends on, and is dropped when that fails.
  virtual void TrackEvent(std::string_view name, const EventData& eventData);

  // Names without blanks; every value a double where its text is a number, else that text.
  static EventData ConvertEventData(const EventData& eventData);
  // Logs an error for a name that the service would refuse.
  static void ValidateParamName(std::string_view name);
};

class IAttributionAdapter {
public:
  using AttributionChanged = std::function<void(const AttributionService::Attribution&)>;

  // Its waits are routines of `host`, which must own it. Both callbacks come on the main thread.
  static std::unique_ptr<IAttributionAdapter> create(const AnalyticsModuleSettings& settings,
      AnalyticsModuleTracker& sessions,
      engine::Behaviour& host,
      AttributionChanged onAttributionChanged);
  virtual ~IAttributionAdapter() = default;

  std::function<void(const std::string& address)> DeferredDeeplinkReceived;

  // Times the parameters out when no result comes.
  virtual void Initialize(InstallParameters& installParameters);
  virtual void TrackEvent(std::string_view /*name*/, const EventData& /*parameters*/) {}
  virtual void TrackAdRevenue(const AdRevenue&) {}
};

class ISocialAdapter {
public:
  static std::unique_ptr<ISocialAdapter> create(const AnalyticsModuleSettings& settings);
  virtual ~ISocialAdapter() = default;

  virtual void Initialize();
  virtual void SetCollectAdvertiserID(bool /*collect*/) {}
};

}  // namespace YModules::Analytics
