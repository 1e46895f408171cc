#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/ui/events/InputId.hpp"

#include <string>
#include <vector>

class NotificationListener;

// Brings notifications to the controls that wear a badge for them, and keeps those whose control is missing. A
// listener and a notification match by their event and their `arg`.
class NotificationSystem : public engine::Behaviour {
public:
  struct Notification {
    std::int32_t notificationID = 0;
    Quennet::Input::ID notificationEvent{};
    bool canHaveMultipleListeners = false;
    std::string arg;   // which control
    std::string arg2;  // what it shows
  };

  static inline engine::Ref<NotificationSystem> instance;

  std::vector<Notification> notificationList;  // that wait

  void registerNotificationEvent(Quennet::Input::ID notificationEvent,
      bool canHaveMultipleListeners,
      std::string arg,
      std::string arg2,
      bool replaceNotificationWithSameEvent = false);
  // Takes the badge from the newest listener, or from all; with `removeEvent` likewise what waits.
  void destroyNotificationObjectWithEvent(
      Quennet::Input::ID notificationEvent, std::string_view arg, bool removeEvent, bool canHaveMultipleEvents);

  // It gets what waits for it. One that registers twice is listed twice.
  void registerNotificationListener(NotificationListener& listener);
  // Its last entry.
  void removeNotificationListener(const NotificationListener& listener);

  void onCreate() override;

private:
  std::vector<engine::Ref<NotificationListener>> listenersOf(Quennet::Input::ID event, std::string_view arg);

  std::vector<engine::Ref<NotificationListener>> notificationListeners;
  std::int32_t previousEventID = 0;
};
