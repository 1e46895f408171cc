/*
 * Gives cutscene signals a set of operations that either move objects to another parent or set
 * animator triggers. The moves read `target` and `childObject`, while the trigger operations look
 * up their animators at each call and store nothing.
 */
#include "game/runner/cutscenes/TimelineEvents.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"
#include "game/util/scene/AnimatorExtensions.hpp"

COMPONENT(TimelineEvents, engine::Behaviour);
OPERATION(TimelineEvents, SetParentToTarget);
OPERATION(TimelineEvents, SetParentToRoot);
OPERATION(TimelineEvents, SetObjectToTarget);
OPERATION(TimelineEvents, SetTrigger);
OPERATION(TimelineEvents, SetTriggerForChildren);
OPERATION(TimelineEvents, SetTriggerForAllAnimators);

void TimelineEvents::SetParentToTarget() { transform().setParent(target); }

void TimelineEvents::SetParentToRoot() {
  // An object without a parent is its own root and would otherwise become its own parent.
  if (transform().parent()) transform().setParent(transform().root());
}

void TimelineEvents::SetObjectToTarget() {
  // The default is stored, so later calls move this object too.
  if (!childObject) childObject = transform();
  childObject->setParent(target);
}

void TimelineEvents::SetTrigger(const std::string& trigger) {
  const auto animator = getComponent<engine::Animator>();
  // The reset comes first, because it would also clear the new trigger.
  animator->resetTriggers();
  animator->setTrigger(trigger);
}

void TimelineEvents::SetTriggerForChildren(const std::string& trigger) {
  for (const auto animator : object().getComponentsInChildren<engine::Animator>(true)) {
    animator->resetTriggers();
    animator->setTrigger(trigger);
  }
}

void TimelineEvents::SetTriggerForAllAnimators(const std::string& trigger) {
  // Starts at the root, so siblings and parents are reached too. Animators without this trigger
  // are skipped, and other triggers stay set.
  for (const auto animator : transform().root().object().getComponentsInChildren<engine::Animator>())
    if (AnimatorExtensions::ContainsTrigger(animator, trigger)) animator->setTrigger(trigger);
}
