#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/ui/notifications/NotificationLog.hpp"

// The icon of a notification. It flies to a target, shrinks or grows, and is then destroyed.
class NotificationItem : public engine::Behaviour {
public:
  ENUM_IN_CLASS(NOTIFICATIONITEMSHOWTYPE, std::int32_t, NONE, MOVEITEM, ENLARGEMOVEITEM)

  std::shared_ptr<NotificationLog::Notification> myNotification;

  void show(NOTIFICATIONITEMSHOWTYPE showType, const engine::Transform& target);

  void onFrame() override;

private:
  engine::Vector3 targetPosition;
  float dist = 10;  // the speed that it approaches
  float speed = 0;
  engine::Vector3 targetScale = engine::Vector3::one;
  NOTIFICATIONITEMSHOWTYPE myNotificationShowType{};
  bool arrived = false;
};
