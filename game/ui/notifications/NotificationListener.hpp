#pragma once

#include "engine/base/Math.hpp"
#include "game/framework/resources/ResourceNames.hpp"
#include "game/ui/notifications/NotificationSystem.hpp"

#include <optional>

namespace engine {
class RectTransform;
}

namespace Quennet::Base {

// Only the mark and the count have a badge.
// clang-format off
ENUM(NOTIFICATION_TYPE, std::int32_t, NONE, EXCLAMATION_MARK, AVAILABLE_COUNT, POINT_TO_CLICK, POINT_ONLY, HIGHLIGHT_ONLY)
// clang-format on

}  // namespace Quennet::Base

using Quennet::Base::NOTIFICATION_TYPE;

// Gives a control a badge at its upper right corner when a notification for it is raised.
class NotificationListener : public engine::Behaviour {
public:
  using Notification = NotificationSystem::Notification;

  bool tutorialRelated = false;
  Quennet::Input::ID notificationEventToListen{};
  NOTIFICATION_TYPE notificationType{};
  ResourceNames::LoadedImages notificationImage{};  // none: green
  engine::Vector3 notificationScaleDiff;            // added to the scale of a count
  std::string arg;
  engine::Ref<engine::RectTransform> targetObject;  // wears the badge; none: its own
  bool destroyNotificationOnClick = false;
  bool destroyNotificationWhenDisabled = false;
  bool notificationAlwaysOnOverLayCanvas = false;
  // clang-format off
  FIELDS(tutorialRelated, notificationEventToListen, notificationType, notificationImage, notificationScaleDiff, arg,
      targetObject, destroyNotificationOnClick, destroyNotificationWhenDisabled, notificationAlwaysOnOverLayCanvas)
  // clang-format on

  std::optional<Notification> showedNotification;
  engine::Ref<engine::SceneObject> notificationObject;  // the badge

  // A repeat changes nothing.
  void notificationReceived(const Notification& notification);
  bool handleAndRemoveNotification(const Notification&) { return true; }
  void hideNotification();
  void setNotificationVisible();
  // For the control's click.
  void parentObjectClicked();
  void removeNotificationObject();

  void onCreate() override;
  void onEnable() override;
  void onStart() override { onEnable(); }  // the system may have been made after it
  void onDisable() override;

private:
  void showBadge(const std::string& text);
  void addBadge(ResourceNames::LoadedImages image, const std::string& label);
};
