/*
 * Moves a notification icon towards a target a little each frame, shrinking or growing it, and
 * destroys it on arrival. `show` must be called first, since `onFrame` does nothing while the type
 * is NONE.
 */
#include "game/ui/notifications/NotificationItem.hpp"

#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Time.hpp"

COMPONENT(NotificationItem, engine::Behaviour);

void NotificationItem::show(NOTIFICATIONITEMSHOWTYPE showType, const engine::Transform& target) {
  myNotificationShowType = showType;
  targetPosition = target.position();
  // The approach rate grows with the distance: 200 units give 10, or 16 for an icon that grows.
  dist = engine::distance(transform().position(), targetPosition) *
         (showType == NOTIFICATIONITEMSHOWTYPE::ENLARGEMOVEITEM ? 0.08f : 0.05f);
  targetScale = transform().localScale() * 3;
}

void NotificationItem::onFrame() {
  if (myNotificationShowType == NOTIFICATIONITEMSHOWTYPE::NONE) return;
  const bool grows = myNotificationShowType == NOTIFICATIONITEMSHOWTYPE::ENLARGEMOVEITEM;
  const float seconds = engine::Time::frameTime();
  engine::Transform& icon = transform();
  // The rate itself rises from 0 towards `dist`, so the icon starts gently.
  speed = engine::lerp(speed, dist, seconds * 6);
  icon.setPosition(engine::lerp(icon.position(), targetPosition, seconds * speed));
  icon.setLocalScale(grows ? engine::lerp(icon.localScale(), targetScale, seconds * 5)
                           : engine::lerp(icon.localScale(), engine::Vector3(), seconds * speed * 0.85f));
  // A growing icon lives 4 seconds longer and keeps passing here; `arrived` keeps it from being
  // destroyed again each frame.
  if (arrived || engine::distance(icon.position(), targetPosition) >= 1) return;
  arrived = true;
  engine::destroy(&object(), grows ? 4.0f : 0.0f);
}
