#pragma once

#include "game/services/analytics/module/AScriptableTracker.hpp"

#include <string>
#include <vector>

namespace YModules::Analytics {

// A waiting event, with the user data of the time when it was tracked. All values are stored as texts.
struct TrackEventCacheData {
  std::string eventName;
  std::vector<std::string> m_eventDataKeys, m_eventDataValues, m_userDataKeys, m_userDataValues;
  ETrackingEndpoint endPoint{};
  FIELDS(eventName, m_eventDataKeys, m_eventDataValues, m_userDataKeys, m_userDataValues, endPoint)

  EventData GetEventData() const { return EventData::fromTexts(m_eventDataKeys, m_eventDataValues, STRING_NULL_VALUE); }
  EventData GetUserData() const { return EventData::fromTexts(m_userDataKeys, m_userDataValues, STRING_NULL_VALUE); }
};

// The events that cannot be sent yet. They are stored, so that they survive the end of the program.
class TrackEventCacheDataQueue {
public:
  static constexpr std::string_view EVENTS_TO_TRACK_KEY = "Analytics_Events_To_Track";

  // Returns an empty queue and logs an error if the stored one is damaged.
  static TrackEventCacheDataQueue Load();
  // Writes the queue to the disk before it returns.
  void Save() const;

  std::size_t Count() const { return m_data.size(); }
  void Enqueue(
      std::string_view name, const EventData& eventData, const EventData& userData, ETrackingEndpoint endPoint);
  // Removes and returns the oldest event. The queue must not be empty.
  TrackEventCacheData Dequeue();

  FIELDS(m_data)

private:
  std::vector<TrackEventCacheData> m_data;
};

}  // namespace YModules::Analytics
