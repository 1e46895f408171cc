#pragma once

#include "engine/base/Enum.hpp"
#include "engine/base/Math.hpp"
#include "engine/scene/Ref.hpp"
#include "game/framework/core/GlobalTypes.hpp"

#include <memory>
#include <string>
#include <vector>

namespace engine {
class Transform;
}

// The notifications that the player has received, the newest last.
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
    std::string arg1;
    float val1 = 0, val2 = 0;
    std::int32_t id = 0;
    engine::Ref<engine::Transform> instance;
    engine::Vector3 pos;
    GLOBALTYPE globalType{}, productType{};
  };

  std::vector<std::shared_ptr<Notification>> listNotifications;
  std::shared_ptr<Notification> activeNotification;
  std::vector<std::shared_ptr<Notification>> unClaimedItems;

  // Sets the id of the notification, and informs all open screens.
  void addNotificationToList(std::shared_ptr<Notification> notification);
  // Removes the first notification with the same id, and sets `activeNotification` to null.
  void removeNotificationFromList(const Notification& notification);

  // --- for developers

  void TEST_addNotification_FriendRequest();
  void TEST_addNotification_ServerNotification();
  static std::string TEST_getRandomName();

private:
  std::int32_t notificationRunningId = 0;
};
