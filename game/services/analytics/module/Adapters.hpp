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

// The adapters that connect the analytics module with the outside services. The base classes here are for services that
// the settings switch off. `create` returns either the base class or the adapter that uses the service. The settings
// must outlive the adapter.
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
  // Applies the tracking options of the settings. The city and the identifiers also need the player's consent.
  virtual void ApplyTrackingOptions() {}
  // Sends the event with exactly this user data.
  virtual void TrackEvent(std::string_view /*name*/, const EventData& /*eventData*/, const EventData& /*userData*/) {}
  virtual void UploadEvents() {}
  virtual void TrackRevenue(std::string_view /*itemId*/, std::int32_t /*quantity*/, float /*priceInUSD*/) {}
};

class IAppAnalyticsAdapter {
public:
  static std::shared_ptr<IAppAnalyticsAdapter> create(const AnalyticsModuleSettings& settings);
  virtual ~IAppAnalyticsAdapter() = default;

  virtual void Initialize();
  // Keeps the event until the service has checked its dependencies, and drops it if that check fails.
  virtual void TrackEvent(std::string_view name, const EventData& eventData);

  // Replaces blanks in names with underscores. Turns a value into a double if its text is a number, otherwise into
  // text.
  static EventData ConvertEventData(const EventData& eventData);
  // Logs an error for a name that the service would refuse.
  static void ValidateParamName(std::string_view name);
};

class IAttributionAdapter {
public:
  using AttributionChanged = std::function<void(const AttributionService::Attribution&)>;

  // The adapter runs its routines on `host`, which must own the adapter. Both callbacks run on the main thread.
  static std::unique_ptr<IAttributionAdapter> create(const AnalyticsModuleSettings& settings,
      AnalyticsModuleTracker& sessions,
      engine::Behaviour& host,
      AttributionChanged onAttributionChanged);
  virtual ~IAttributionAdapter() = default;

  std::function<void(const std::string& address)> DeferredDeeplinkReceived;

  // Calls `installParameters.Timeout()` if no result comes in time.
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
