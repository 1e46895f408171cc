#pragma once

#include "engine/scene/Behaviour.hpp"

#include <string>

// What the signals of a cutscene can do to its objects. Whatever is moved keeps its place in the world.
class TimelineEvents : public engine::Behaviour {
public:
  engine::Ref<engine::Transform> target;
  engine::Ref<engine::Transform> childObject;  // none: the own one

  void SetParentToTarget();
  void SetParentToRoot();
  void SetObjectToTarget();
  // These two reset all other triggers.
  void SetTrigger(const std::string& trigger);
  void SetTriggerForChildren(const std::string& trigger);
  // In the whole tree, wherever it is known.
  void SetTriggerForAllAnimators(const std::string& trigger);

  FIELDS(target, childObject)
};
