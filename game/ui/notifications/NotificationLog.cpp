/*
 * Keeps the received notifications in order of arrival and tells the open panels about each new
 * one. An id from a running counter identifies an entry, and removal goes by that id. The test
 * functions add sample entries in the same way as real ones.
 */
#include "game/ui/notifications/NotificationLog.hpp"

#include "engine/base/Random.hpp"
#include "game/ui/screens/GUIPanelsBase.hpp"

#include <algorithm>

void NotificationLog::addNotificationToList(std::shared_ptr<Notification> notification) {
  // Overwrites an id set by the caller: the first notification gets 0, the next 1. It must happen
  // before the move below, which leaves the pointer null.
  notification->id = notificationRunningId++;
  listNotifications.push_back(std::move(notification));
  // Called after the insertion, so that panels which read the list find the new entry.
  if (GUIPanelsBase::_instance) GUIPanelsBase::_instance->UpdateAllGUIPanelsData(GUIPANELUPDATEACTION::Notification);
}

void NotificationLog::removeNotificationFromList(const Notification& notification) {
  // The id is read through each shared pointer, so the list must not contain null. A copy of the
  // notification works as well as the original.
  const auto found = std::ranges::find(listNotifications, notification.id, &Notification::id);
  // An unknown id leaves the list unchanged; erasing at `end()` would be undefined behaviour.
  if (found != listNotifications.end()) listNotifications.erase(found);
  activeNotification = nullptr;
}

void NotificationLog::TEST_addNotification_FriendRequest() {
  addNotificationToList(std::make_shared<Notification>(Notification{
      NotificationType::FriendRequest, "Friend invite", TEST_getRandomName() + " added you as a friend."}));
}

void NotificationLog::TEST_addNotification_ServerNotification() {
  addNotificationToList(std::make_shared<Notification>(
      Notification{NotificationType::ServerNotification, "Notification", "Server room is running bit hot."}));
}

std::string NotificationLog::TEST_getRandomName() {
  constexpr const char* randomNames[] = {"Bolt",
      "Comet",
      "Dash",
      "Ember",
      "Flick",
      "Gust",
      "Hopscotch",
      "Jinx",
      "Kite",
      "Loop",
      "Mango",
      "Nimble",
      "Pebble"};
  // The bound comes from the array, so a new name needs no other change.
  return randomNames[engine::Random::range(0, static_cast<int>(std::size(randomNames)))];
}
