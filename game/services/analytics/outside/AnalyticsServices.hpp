#pragma once

#include "game/services/analytics/EventData.hpp"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

// The interfaces to the four outside analytics services. They are called on the main thread.

// Receives events, and properties of the user.
class EventAnalyticsService {
public:
  virtual ~EventAnalyticsService() = default;

  virtual void setLogging(bool enabled) = 0;
  // With an empty `userId`, the service keeps the id that it has.
  virtual void init(std::string_view apiKey, std::string_view userId) = 0;
  // May be empty for a while after `init`.
  virtual std::string deviceId() const = 0;
  virtual void setDeviceId(std::string_view id) = 0;
  virtual void setTrackingOption(std::string_view name, bool value) = 0;
  virtual void clearUserProperties() = 0;
  // Properties that are not in `properties` keep their values.
  virtual void setUserProperties(const EventData& properties) = 0;
  virtual void logEvent(std::string_view name, const EventData& properties) = 0;
  virtual void logRevenue(std::string_view productId, std::int32_t quantity, float price) = 0;
  virtual void uploadEvents() = 0;
};

// Receives events whose parameters are doubles or texts.
class AppAnalyticsService {
public:
  static constexpr std::string_view parameterCurrency = "currency";
  static constexpr std::string_view parameterValue = "value";

  virtual ~AppAnalyticsService() = default;

  // Calls `answer` on the main thread; `status` is for the log.
  virtual void checkDependencies(std::function<void(bool available, std::string_view status)> answer) = 0;
  virtual void logEvent(std::string_view name, const EventData& parameters) = 0;
};

// Finds out which advert brought the player to the game.
class AttributionService {
public:
  struct Attribution {
    std::string adid, network, adgroup, campaign, creative, clickLabel, trackerName, trackerToken;
    std::string costType, costCurrency;
    std::optional<double> costAmount;
  };
  struct Configuration {
    std::string appToken;
    std::int32_t environment = 0;
    std::int32_t logLevel = 0;
    std::string urlStrategy;
    bool allowSuppressLogLevel = false, sendInBackground = false, eventBuffering = false, needsCost = false;
    // Both may be called on any thread, any number of times.
    std::function<void(const Attribution&)> attributionChanged;
    std::function<void(const std::string& address)> deferredDeeplink;
  };
  struct AdRevenue {
    std::string source;
    double revenue = 0;
    std::string currency, network, unit, placement;
  };
  static constexpr std::string_view sourceMediation = "ad_mediation";

  virtual ~AttributionService() = default;

  virtual void start(Configuration configuration) = 0;
  // The values of all parameters are texts.
  virtual void trackEvent(std::string_view token, const EventData& callbackParameters) = 0;
  virtual void trackAdRevenue(const AdRevenue& revenue) = 0;
};

// Counts installations and launches, which it notices by itself.
class SocialService {
public:
  virtual ~SocialService() = default;

  virtual bool isInitialized() const = 0;
  virtual void init(std::string_view appId, std::string_view locale) = 0;
  virtual void setAutoLogAppEvents(bool enabled) = 0;
  virtual void setAdvertiserIdCollection(bool enabled) = 0;
};

// The services in use: those of LocalAnalytics.hpp, unless others are assigned here before the game starts.
struct AnalyticsServices {
  static AnalyticsServices& instance();

  std::shared_ptr<EventAnalyticsService> events;
  std::shared_ptr<EventAnalyticsService> crossPromo;  // a second account with the same service
  std::shared_ptr<AppAnalyticsService> app;
  std::shared_ptr<AttributionService> attribution;
  std::shared_ptr<SocialService> social;
};
