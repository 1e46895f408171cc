#pragma once

#include "game/services/analytics/module/AScriptableTracker.hpp"

#include <string>
#include <vector>

namespace YModules::Analytics {

// An event that waits, with the user's data of its moment. All its values have become texts.
struct TrackEventCacheData {
  std::string eventName;
  std::vector<std::string> m_eventDataKeys, m_eventDataValues, m_userDataKeys, m_userDataValues;
  ETrackingEndpoint endPoint{};
  FIELDS(eventName, m_eventDataKeys, m_eventDataValues, m_userDataKeys, m_userDataValues, endPoint)

  EventData GetEventData() const { return EventData::fromTexts(m_eventDataKeys, m_eventDataValues, STRING_NULL_VALUE); }
  EventData GetUserData() const { return EventData::fromTexts(m_userDataKeys, m_userDataValues, STRING_NULL_VALUE); }
};

// The events that outlive the program until they can be sent.
class TrackEventCacheDataQueue {
public:
  static constexpr std::string_view EVENTS_TO_TRACK_KEY = "Analytics_Events_To_Track";

  // An empty one in place of a damaged one, which is logged.
  static TrackEventCacheDataQueue Load();
  // On the disk when it returns.
  void Save() const;

  std::size_t Count() const { return m_data.size(); }
  void Enqueue(
      std::string_view name, const EventData& eventData, const EventData& userData, ETrackingEndpoint endPoint);
  // The oldest; there must be one.
  TrackEventCacheData Dequeue();

  FIELDS(m_data)

private:
  std::vector<TrackEventCacheData> m_data;
};

}  // namespace YModules::Analytics
