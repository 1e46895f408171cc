#pragma once

#include "engine/base/JsonDocument.hpp"
#include "game/services/ads/outside/AdMediation.hpp"
#include "game/services/analytics/outside/LocalAnalytics.hpp"
#include "game/util/time/DateTime.hpp"
#include "tests/support/PlayedGame.hpp"

#include <gmock/gmock.h>

#include <fstream>

using Texts = std::vector<std::string>;

// An attribution service that answers only when the test does.
struct SilentAttribution : AttributionService {
  static SilentAttribution& install() {
    return static_cast<SilentAttribution&>(
        *(AnalyticsServices::instance().attribution = std::make_shared<SilentAttribution>()));
  }

  Configuration configuration;
  Texts events;

  void start(Configuration given) override { configuration = std::move(given); }
  void trackEvent(std::string_view token, const EventData&) override { events.emplace_back(token); }
  void trackAdRevenue(const AdRevenue& advert) override { events.push_back(textOf(advert.revenue) + advert.currency); }
};

// An advert service that shows nothing; the test notifies in its name.
struct ScriptedMediation final : AdMediation {
  ScriptedMediation() { substitute = this; }
  ~ScriptedMediation() { substitute = nullptr; }

  Listeners listeners;
  bool ready = true, capped = false;
  Texts shown;

  void init(std::string_view, const std::vector<std::string_view>&, Options, Listeners given) override {
    listeners = std::move(given);
    listeners.rewardedVideo->availabilityChanged(true);
  }
  void setConsent(bool) override {}
  void setMetadata(std::string_view, std::string_view) override {}
  bool isRewardedVideoAvailable() const override { return ready; }
  bool isRewardedVideoCapped(std::string_view) const override { return capped; }
  void showRewardedVideo(std::string_view placement) override { shown.emplace_back(placement); }
  void loadInterstitial() override {}
  bool isInterstitialReady() const override { return false; }
  bool isInterstitialCapped(std::string_view) const override { return false; }
  void showInterstitial(std::string_view) override {}
};

// The played game, and what its event service has been sent.
class ServedGame : public PlayedGame {
public:
  explicit ServedGame(const std::filesystem::path& data = {})
      : PlayedGame(PastTutorial, data),
        file((data.empty() ? folder : data) / "analytics.jsonl") {}

  static LocalEventAnalytics& service() {
    return static_cast<LocalEventAnalytics&>(*AnalyticsServices::instance().events);
  }
  // As it went with the last event; "absent" when it did not.
  static std::string userProperty(std::string_view name) {
    const EventValue* const value = service().userProperties.find(name);
    return value ? textOf(*value) : "absent";
  }

  // At home, with nothing waiting to be sent.
  void settle() {
    ASSERT_TRUE(director.goHome());
    seconds(1);
  }

  // The lines of the file since the last call, each as its name, a blank and its properties.
  Texts newEvents() {
    Texts events;
    std::ifstream lines(file);
    int number = 0;
    for (std::string line; std::getline(lines, line);) {
      if (++number <= linesRead) continue;
      const std::size_t properties = line.find('{', 1);
      events.push_back(
          engine::parseJson(line).find("event")->text + " " + line.substr(properties, line.size() - properties - 1));
    }
    linesRead = number;
    return events;
  }
  Texts newEventNames() {
    Texts names = newEvents();
    for (std::string& name : names) name.erase(name.find(' '));
    return names;
  }

  const std::filesystem::path file;

private:
  int linesRead = 0;
};
