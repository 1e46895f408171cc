#include "game/services/analytics/module/TrackEventCacheDataQueue.hpp"

#include "engine/base/JsonDocument.hpp"

namespace YModules::Analytics {

namespace {

// Earlier versions wrote the four lists without "m_".
void renameOldLists(engine::JsonValue& value) {
  if (value.name.starts_with("eventData") || value.name.starts_with("userData")) value.name.insert(0, "m_");
  for (engine::JsonValue& item : value.items) renameOldLists(item);
}

}  // namespace

TrackEventCacheDataQueue TrackEventCacheDataQueue::Load() {
  const std::string text = engine::Preferences::getText(EVENTS_TO_TRACK_KEY);
  if (text.empty()) return {};
  try {
    engine::JsonValue stored = engine::parseJson(text);
    renameOldLists(stored);
    return engine::readJsonAs<TrackEventCacheDataQueue>(stored);
  } catch (const engine::JsonError&) {
    AnalyticsDebug.LogError("Saved data is corrupted, creating new Queue");
    return {};
  }
}

void TrackEventCacheDataQueue::Save() const {
  StoredJson::write(EVENTS_TO_TRACK_KEY, *this);
  engine::Preferences::flush();
}

void TrackEventCacheDataQueue::Enqueue(
    std::string_view name, const EventData& eventData, const EventData& userData, ETrackingEndpoint endPoint) {
  TrackEventCacheData& event = m_data.emplace_back();
  event.eventName = name;
  eventData.toTexts(event.m_eventDataKeys, event.m_eventDataValues, STRING_NULL_VALUE);
  userData.toTexts(event.m_userDataKeys, event.m_userDataValues, STRING_NULL_VALUE);
  event.endPoint = endPoint;
}

TrackEventCacheData TrackEventCacheDataQueue::Dequeue() {
  TrackEventCacheData oldest = std::move(m_data.front());
  m_data.erase(m_data.begin());
  return oldest;
}

}  // namespace YModules::Analytics
