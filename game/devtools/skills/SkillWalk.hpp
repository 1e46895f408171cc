#pragma once

#include "game/devtools/skills/SkillTypes.hpp"

namespace Quennet::Skills {

class SkillGroupActivation;

// Decides which skills of a group are executed in a frame, by their BaseSkill::executionMode.
namespace SkillWalk {

// Starts skills up to the first one that holds up the rest. That is all the group does in this frame.
void Start(SkillGroupActivation& group);
// One frame: executes the running skills, then starts further ones. A second call in a frame does nothing.
SkillStatus Process(SkillGroupActivation& group);

}  // namespace SkillWalk
}  // namespace Quennet::Skills
