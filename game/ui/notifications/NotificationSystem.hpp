#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/ui/events/InputId.hpp"

#include <string>
#include <vector>

class NotificationListener;

// Passes notifications to the controls that show a badge for them, and keeps a notification while its control does not
// exist. A listener receives the notifications with its event and its `arg`.
class NotificationSystem : public engine::Behaviour {
public:
  struct Notification {
    std::int32_t notificationID = 0;
    Quennet::Input::ID notificationEvent{};
    bool canHaveMultipleListeners = false;
    std::string arg;   // identifies the control
    std::string arg2;  // text of the badge
  };

  static inline engine::Ref<NotificationSystem> instance;

  std::vector<Notification> notificationList;  // notifications without a listener

  void registerNotificationEvent(Quennet::Input::ID notificationEvent,
      bool canHaveMultipleListeners,
      std::string arg,
      std::string arg2,
      bool replaceNotificationWithSameEvent = false);
  // Removes the badge of the newest listener, or of all with `canHaveMultipleEvents`. With `removeEvent` also removes
  // waiting notifications, in the same way.
  void destroyNotificationObjectWithEvent(
      Quennet::Input::ID notificationEvent, std::string_view arg, bool removeEvent, bool canHaveMultipleEvents);

  // Passes waiting notifications to the listener. A listener that registers twice is listed twice.
  void registerNotificationListener(NotificationListener& listener);
  // Removes the last entry of this listener.
  void removeNotificationListener(const NotificationListener& listener);

  void onCreate() override;

private:
  std::vector<engine::Ref<NotificationListener>> listenersOf(Quennet::Input::ID event, std::string_view arg);

  std::vector<engine::Ref<NotificationListener>> notificationListeners;
  std::int32_t previousEventID = 0;
};
