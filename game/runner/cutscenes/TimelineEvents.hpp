#pragma once

#include "engine/scene/Behaviour.hpp"

#include <string>

// The actions that the signals of a cutscene can start on its objects. A moved object keeps its world position.
class TimelineEvents : public engine::Behaviour {
public:
  engine::Ref<engine::Transform> target;
  engine::Ref<engine::Transform> childObject;  // null: this object itself

  void SetParentToTarget();
  void SetParentToRoot();
  void SetObjectToTarget();
  // These two also reset all other triggers.
  void SetTrigger(const std::string& trigger);
  void SetTriggerForChildren(const std::string& trigger);
  // Sets the trigger on every animator of the whole object tree that has it.
  void SetTriggerForAllAnimators(const std::string& trigger);

  FIELDS(target, childObject)
};
