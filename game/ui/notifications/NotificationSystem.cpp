/*
 * Matches notifications to listeners by event and `arg`. A notification goes straight to the
 * active listeners, and only if none takes it does it wait in `notificationList`. A listener that
 * registers later collects what waits for it. Listeners are kept in order of registration, which
 * is why the searches for the newest run backwards.
 */
#include "game/ui/notifications/NotificationSystem.hpp"

#include "engine/base/Registration.hpp"
#include "engine/base/Reversed.hpp"
#include "game/framework/core/Log.hpp"
#include "game/ui/notifications/NotificationListener.hpp"

#include <algorithm>

using Quennet::Input::ID;

COMPONENT(NotificationSystem, engine::Behaviour);

namespace {

bool isAbout(const NotificationSystem::Notification& notification, ID event, std::string_view arg) {
  return notification.notificationEvent == event && notification.arg == arg;
}

}  // namespace

void NotificationSystem::onCreate() {
  if (instance) Log::WriteError("multiple instances of NotificationSystem");
  instance = this;
}

// Returns a copy, so the callers' loops are unaffected if a listener registers or is removed
// meanwhile. References to destroyed listeners are skipped.
std::vector<engine::Ref<NotificationListener>> NotificationSystem::listenersOf(ID event, std::string_view arg) {
  std::vector<engine::Ref<NotificationListener>> found;
  for (const auto listener : notificationListeners)
    if (listener && listener->notificationEventToListen == event && listener->arg == arg) found.push_back(listener);
  return found;
}

void NotificationSystem::registerNotificationEvent(ID notificationEvent,
    bool canHaveMultipleListeners,
    std::string arg,
    std::string arg2,
    bool replaceNotificationWithSameEvent) {
  // Both texts are moved from here, so the code below must read `notification.arg` and not `arg`.
  const Notification notification{
      ++previousEventID, notificationEvent, canHaveMultipleListeners, std::move(arg), std::move(arg2)};
  bool delivered = false;
  for (const auto listener : listenersOf(notificationEvent, notification.arg)) {
    // A hidden listener may still be in the list. It does not show the notification, so it must not receive it.
    if (!listener->activeAndEnabled()) continue;
    listener->notificationReceived(notification);
    delivered = true;
    if (!canHaveMultipleListeners) break;
  }
  // One delivery is enough: a listener that registers later does not get this notification, even
  // if it allows several listeners.
  if (delivered) return;

  const auto same = std::ranges::find_if(
      notificationList, [&](const Notification& other) { return isAbout(other, notificationEvent, notification.arg); });
  // If "2" waits and "3" arrives for the same control, replacing leaves only "3", in the old
  // place. Otherwise both wait.
  if (replaceNotificationWithSameEvent && same != notificationList.end())
    *same = notification;
  else
    notificationList.push_back(notification);
}

void NotificationSystem::destroyNotificationObjectWithEvent(
    ID notificationEvent, std::string_view arg, bool removeEvent, bool canHaveMultipleEvents) {
  const auto listeners = listenersOf(notificationEvent, arg);
  // Unlike delivery, this includes listeners that are not active, so a hidden control loses its
  // badge too.
  for (const auto listener : engine::reversed(listeners)) {
    listener->removeNotificationObject();
    if (!canHaveMultipleEvents) break;
  }
  if (!removeEvent) return;
  // The index is signed, so that an empty list starts at -1 and skips the loop.
  for (auto i = std::ssize(notificationList) - 1; i >= 0; --i) {
    if (!isAbout(notificationList[i], notificationEvent, arg)) continue;
    notificationList.erase(notificationList.begin() + i);
    if (!canHaveMultipleEvents) break;
  }
}

void NotificationSystem::registerNotificationListener(NotificationListener& listener) {
  // Drops the entries of destroyed listeners, so the list does not keep growing.
  std::erase_if(notificationListeners, [](engine::Ref<NotificationListener> other) { return !other; });
  notificationListeners.push_back(&listener);
  for (auto i = std::ssize(notificationList) - 1; i >= 0; --i) {
    if (!isAbout(notificationList[i], listener.notificationEventToListen, listener.arg)) continue;
    listener.notificationReceived(notificationList[i]);
    // A notification for several listeners stays for the next one and the search goes on. One for
    // a single listener is used up and ends it.
    if (notificationList[i].canHaveMultipleListeners) continue;
    notificationList.erase(notificationList.begin() + i);
    break;
  }
}

void NotificationSystem::removeNotificationListener(const NotificationListener& listener) {
  const auto last = std::find_if(notificationListeners.rbegin(),
      notificationListeners.rend(),
      [&](engine::Ref<NotificationListener> other) { return other == &listener; });
  // A reverse iterator's `base()` points one element further: for an entry at index 2 it gives 3,
  // so `next` is needed to erase index 2.
  if (last != notificationListeners.rend()) notificationListeners.erase(std::next(last).base());
}
