#pragma once

#include "engine/base/Fields.hpp"
#include "game/services/ModuleLog.hpp"
#include "game/services/analytics/EventData.hpp"
#include "game/services/analytics/StoredJson.hpp"

#include <string>
#include <string_view>

namespace YModules::Analytics {

// Data about the user that goes to the event service with every event. It is stored in the preferences as JSON.
struct AUserData {
  std::string playerPrefsKey;
  FIELDS(playerPrefsKey)

  virtual ~AUserData() = default;
  // Fills a new record.
  virtual void InitializeUserData() {}
  virtual bool IsValid() const { return true; }
  virtual void Populate(EventData& /*userData*/) const {}
  // The heading for the log. If it is not empty, `debugText` lists the values, too.
  virtual std::string_view title() const { return {}; }
};

using EmptyUserData = AUserData;

// For the log: the title and a line for each value, then the record as JSON.
template <class T> std::string debugText(const T& record) {
  if (record.title().empty()) return engine::toJson(record);
  EventData values;
  record.Populate(values);
  std::string text = "[" + std::string(record.title()) + "]\n";
  for (const auto& [key, value] : values) text += key + ":" + textOf(value) + "\n";
  return text + engine::toJson(record);
}

namespace UserDataLoader {

template <class T> void Save(const T& record) { StoredJson::write(record.playerPrefsKey, record); }

template <class T> T CreateNew(std::string_view playerPrefsKey) {
  T record;
  record.InitializeUserData();
  record.playerPrefsKey = playerPrefsKey;
  Save(record);
  AnalyticsDebug.Log("Creating new user ({0})\n{1}", {playerPrefsKey, debugText(record)});
  return record;
}

// Logs a stored record that is damaged or invalid, and replaces it with a new one.
template <class T> T Load(std::string_view playerPrefsKey) {
  std::optional<T> stored = StoredJson::read<T>(playerPrefsKey);
  if (stored && stored->IsValid()) {
    stored->playerPrefsKey = playerPrefsKey;
    return *stored;
  }
  if (stored)
    AnalyticsDebug.LogError("Old user, but data is not valid!\nuserData: {0}", {debugText(*stored)});
  else if (!engine::Preferences::getText(playerPrefsKey).empty())
    AnalyticsDebug.LogError("Old user, but serialization failed!");
  return CreateNew<T>(playerPrefsKey);
}

}  // namespace UserDataLoader

}  // namespace YModules::Analytics
