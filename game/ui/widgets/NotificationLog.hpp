/*
 * Holds the notifications as plain data behind shared pointers, so the active one can be the same
 * object as a list entry, and stays alive even if the list lets go of it.
 */
#pragma once

#include "engine/base/Enum.hpp"

#include <memory>
#include <string>
#include <vector>

// What the player has been told, newest last.
class NotificationLog {
public:
  ENUM_IN_CLASS(NotificationType,
      std::int32_t,
      None,
      BaseAttacked,
      ServerNotification,
      DailyEvent,
      FriendRequest,
      ClanRequest,
      ClaimResource,
      ClaimUpgrade)

  struct Notification {
    NotificationType type{};
    std::string title;
    std::string fullText;
    bool readed = false;
  };

  std::vector<std::shared_ptr<Notification>> listNotifications;
  std::shared_ptr<Notification> activeNotification;
};
