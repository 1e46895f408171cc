/*
 * Turns notifications from NotificationSystem into a badge on a control. The listener registers
 * while it is enabled, and waiting notifications may arrive during that call. `showedNotification`
 * and `notificationObject` together hold what is shown, and both are cleared when the badge is
 * removed.
 */
#include "game/ui/notifications/NotificationListener.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Sprite.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/RectTransform.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/util/Tools.hpp"
#include "game/util/scene/SceneTools.hpp"

using ResourceNames::LoadedImages;

COMPONENT(NotificationListener, engine::Behaviour);
OPERATION(NotificationListener, parentObjectClicked);

void NotificationListener::onCreate() {
  if (!targetObject) targetObject = getComponent<engine::RectTransform>();
}

void NotificationListener::onEnable() {
  if (NotificationSystem::instance) NotificationSystem::instance->registerNotificationListener(*this);
}

void NotificationListener::onDisable() {
  if (NotificationSystem::instance) NotificationSystem::instance->removeNotificationListener(*this);
  // Without this option the badge and `showedNotification` outlast the disabling.
  if (destroyNotificationWhenDisabled) removeNotificationObject();
}

void NotificationListener::notificationReceived(const Notification& notification) {
  if (!activeAndEnabled()) return;
  // Only the two texts are compared, not the id: a second event with the count "3" leaves the
  // badge "3" as it is.
  if (showedNotification && showedNotification->arg == notification.arg &&
      showedNotification->arg2 == notification.arg2)
    return;
  // Must come before `showBadge`, which may clear it again when the count is 0.
  showedNotification = notification;
  showBadge(notification.arg2);
  if (notificationAlwaysOnOverLayCanvas && notificationObject) Log::WriteError("TODO: Resolve 'OverlayCanvas'");
}

void NotificationListener::showBadge(const std::string& text) {
  // The old badge exists until the end of the frame, so `parentObjectClicked` still finds it if the count is 0.
  engine::destroy(notificationObject);
  const LoadedImages image = notificationImage == LoadedImages::None ? LoadedImages::GreenIndicator : notificationImage;
  if (notificationType == NOTIFICATION_TYPE::EXCLAMATION_MARK) return addBadge(image, "");
  if (notificationType != NOTIFICATION_TYPE::AVAILABLE_COUNT) return;
  if (text == "!") return addBadge(LoadedImages::YellowIndicator, text);
  const std::optional<std::int32_t> count = Tools::parseInt(text);
  // An empty optional compares less than any number. So "3" gives a badge, "0" or "-1" counts as a
  // click on the control, and text that is no number adds nothing.
  if (count > 0)
    addBadge(image, text);
  else if (count)
    parentObjectClicked();
}

void NotificationListener::addBadge(LoadedImages image, const std::string& label) {
  notificationObject = Tools::addNotificationObject(
      "GUI/NotificationObject", targetObject, engine::Alignment::TopRight, ResLoad::GetLoadedImage(image));
  // An exclamation mark comes with an empty label, so it keeps its own scale and text.
  if (!notificationObject || label.empty()) return;
  engine::Transform& badge = notificationObject->transform();
  badge.setLocalScale(badge.localScale() + notificationScaleDiff);
  // The first child of the badge object must carry the Label.
  badge.child(0)->getComponent<engine::Label>()->setText(label);
}

// The badge is kept, so the same notification still counts as shown while it is hidden.
void NotificationListener::hideNotification() {
  if (notificationObject) notificationObject->setActive(false);
}

void NotificationListener::setNotificationVisible() {
  if (notificationObject) notificationObject->setActive(true);
}

void NotificationListener::parentObjectClicked() {
  if (destroyNotificationOnClick && notificationObject) removeNotificationObject();
}

void NotificationListener::removeNotificationObject() {
  engine::destroy(std::exchange(notificationObject, {}));
  // Without the reset, `notificationReceived` would take the next identical notification for a
  // repeat and show no badge.
  showedNotification.reset();
}
