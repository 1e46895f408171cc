#pragma once

#include "engine/scene/Behaviour.hpp"

namespace engine {
class Scheduler;
}

namespace Quennet::Skills {

// Runs the skills of items, of which there are none yet.
class SkillExecuter : public engine::Behaviour {
public:
  bool isPersistent = false;  // its skills survive scene loads
  engine::Scheduler* routineScheduler = nullptr;

  virtual void KillAllSkills() {}
};

}  // namespace Quennet::Skills

using Quennet::Skills::SkillExecuter;
