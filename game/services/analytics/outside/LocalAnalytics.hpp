#pragma once

#include "game/services/analytics/outside/AnalyticsServices.hpp"

#include <cstdint>
#include <string>

// Local replacements for the analytics services. They send nothing; their members show what they were told last.

// While the feature `analytics` is on, appends a line for each event to its file in the data folder. A file that
// reaches `largestFile` bytes is renamed to end in ".old", which replaces the previous ".old" file.
class LocalEventAnalytics : public EventAnalyticsService {
public:
  static constexpr std::uintmax_t largestFile = 1'000'000;

  explicit LocalEventAnalytics(std::string file) : fileName(std::move(file)) {}

  bool logging = false;
  std::string userId;
  EventData trackingOptions, userProperties;

  void setLogging(bool enabled) override { logging = enabled; }
  void init(std::string_view apiKey, std::string_view user) override;
  std::string deviceId() const override;
  void setDeviceId(std::string_view id) override { givenDeviceId = id; }
  void setTrackingOption(std::string_view name, bool value) override { trackingOptions.set(name, value); }
  void clearUserProperties() override { userProperties.clear(); }
  void setUserProperties(const EventData& properties) override { userProperties.setAll(properties); }
  void logEvent(std::string_view name, const EventData& properties) override;
  void logRevenue(std::string_view productId, std::int32_t quantity, float price) override;
  void uploadEvents() override {}

private:
  std::string fileName;
  std::string givenDeviceId;
};

// Always available. Its events appear only in the log of the analytics module.
class LocalAppAnalytics : public AppAnalyticsService {
public:
  void checkDependencies(std::function<void(bool, std::string_view)> answer) override { answer(true, "Available"); }
  void logEvent(std::string_view, const EventData&) override {}
};

// Reports at every start that the player did not come through an advert.
class LocalAttribution : public AttributionService {
public:
  void start(Configuration configuration) override;
  void trackEvent(std::string_view, const EventData&) override {}
  void trackAdRevenue(const AdRevenue&) override {}
};

class LocalSocial : public SocialService {
public:
  bool initialized = false, autoLogAppEvents = false, collectsAdvertiserId = false;

  bool isInitialized() const override { return initialized; }
  void init(std::string_view, std::string_view) override { initialized = true; }
  void setAutoLogAppEvents(bool enabled) override { autoLogAppEvents = enabled; }
  void setAdvertiserIdCollection(bool enabled) override { collectsAdvertiserId = enabled; }
};
