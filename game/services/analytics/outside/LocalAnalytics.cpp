/*
 * Sets up the shared set of analytics services and defines how the local ones behave. Events and
 * revenue take one path: `logRevenue` packs its arguments into an event, and `logEvent` turns that
 * into a line of JSON for the file. The two event services have different file names, so renaming
 * one file leaves the other alone.
 */
#include "game/services/analytics/outside/LocalAnalytics.hpp"

#include "engine/app/System.hpp"
#include "engine/base/JsonDocument.hpp"
#include "engine/base/Log.hpp"
#include "game/framework/config/SettingsBase.hpp"

#include <filesystem>
#include <fstream>

AnalyticsServices& AnalyticsServices::instance() {
  static AnalyticsServices services{
      .events = std::make_shared<LocalEventAnalytics>("analytics.jsonl"),
      .crossPromo = std::make_shared<LocalEventAnalytics>("cross_promo.jsonl"),
      .app = std::make_shared<LocalAppAnalytics>(),
      .attribution = std::make_shared<LocalAttribution>(),
      .social = std::make_shared<LocalSocial>(),
  };
  return services;
}

// Returns true if a full disk or the end of the program has cut the last line off.
static bool endsInsideALine(const std::filesystem::path& file) {
  std::ifstream input(file, std::ios::binary);
  // A missing or empty file has no last byte. The seek or the read then fails, `input` turns false
  // and no line break is added.
  input.seekg(-1, std::ios::end);
  const int last = input.get();
  return input && last != '\n';
}

void LocalEventAnalytics::init(std::string_view, std::string_view user) {
  if (!user.empty()) userId = user;
}

std::string LocalEventAnalytics::deviceId() const {
  return givenDeviceId.empty() ? engine::System::deviceId() : givenDeviceId;
}

void LocalEventAnalytics::logEvent(std::string_view name, const EventData& properties) {
  std::string line = R"({"event": )";
  engine::appendQuoted(line, name);
  line += R"(, "properties": )" + properties.toJson() + "}";
  // Comes before the check of the feature, so `logging` shows events even while no file is
  // written.
  if (logging) engine::logInfo(line + " of the user " + userProperties.toJson());
  if (!SettingsBase::_instance || !SettingsBase::_instance->featuresAssetBase->analytics) return;

  const std::filesystem::path file = engine::System::persistentFolder() / fileName;
  std::error_code failed;
  // If the size cannot be read, for example before the first event, `file_size` returns the
  // largest possible number. `!failed` keeps that from counting as a full file.
  if (std::filesystem::file_size(file, failed) >= largestFile && !failed)
    std::filesystem::rename(file, file.string() + ".old", failed);
  if (endsInsideALine(file)) line.insert(0, 1, '\n');
  // Logs only a warning, because an error would be reported as the next event.
  if (!(std::ofstream(file, std::ios::app) << line << std::endl)) engine::logWarning("cannot write " + file.string());
}

void LocalEventAnalytics::logRevenue(std::string_view productId, std::int32_t quantity, float price) {
  logEvent("revenue", {{"productId", std::string(productId)}, {"quantity", quantity}, {"price", price}});
}

void LocalAttribution::start(Configuration configuration) {
  Attribution organic;
  organic.network = organic.trackerName = "Organic";
  // Answers before `start` returns, so whatever the callback uses must be ready by then.
  configuration.attributionChanged(organic);
}
