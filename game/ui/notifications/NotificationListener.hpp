#pragma once

#include "engine/base/Math.hpp"
#include "game/framework/resources/ResourceNames.hpp"
#include "game/ui/notifications/NotificationSystem.hpp"

#include <optional>

namespace engine {
class RectTransform;
}

namespace Quennet::Base {

// Only EXCLAMATION_MARK and AVAILABLE_COUNT have a badge.
// clang-format off
ENUM(NOTIFICATION_TYPE, std::int32_t, NONE, EXCLAMATION_MARK, AVAILABLE_COUNT, POINT_TO_CLICK, POINT_ONLY, HIGHLIGHT_ONLY)
// clang-format on

}  // namespace Quennet::Base

using Quennet::Base::NOTIFICATION_TYPE;

// Shows a badge at the upper right corner of a control while there is a notification for it.
class NotificationListener : public engine::Behaviour {
public:
  using Notification = NotificationSystem::Notification;

  bool tutorialRelated = false;
  Quennet::Input::ID notificationEventToListen{};
  NOTIFICATION_TYPE notificationType{};
  ResourceNames::LoadedImages notificationImage{};  // None: green
  engine::Vector3 notificationScaleDiff;            // added to the scale of a badge with text
  std::string arg;
  engine::Ref<engine::RectTransform> targetObject;  // gets the badge; null: this object
  bool destroyNotificationOnClick = false;
  bool destroyNotificationWhenDisabled = false;
  bool notificationAlwaysOnOverLayCanvas = false;
  // clang-format off
  FIELDS(tutorialRelated, notificationEventToListen, notificationType, notificationImage, notificationScaleDiff, arg,
      targetObject, destroyNotificationOnClick, destroyNotificationWhenDisabled, notificationAlwaysOnOverLayCanvas)
  // clang-format on

  std::optional<Notification> showedNotification;
  engine::Ref<engine::SceneObject> notificationObject;  // the badge

  // Does nothing if the same notification is shown already.
  void notificationReceived(const Notification& notification);
  bool handleAndRemoveNotification(const Notification&) { return true; }
  void hideNotification();
  void setNotificationVisible();
  // Call this when the control is clicked.
  void parentObjectClicked();
  void removeNotificationObject();

  void onCreate() override;
  void onEnable() override;
  void onStart() override { onEnable(); }  // NotificationSystem may have been created after onEnable
  void onDisable() override;

private:
  void showBadge(const std::string& text);
  void addBadge(ResourceNames::LoadedImages image, const std::string& label);
};
