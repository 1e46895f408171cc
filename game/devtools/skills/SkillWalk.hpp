#pragma once

#include "game/devtools/skills/SkillTypes.hpp"

namespace Quennet::Skills {

class SkillGroupActivation;

// Decides which skills of a group are executed in a frame, by their BaseSkill::executionMode.
namespace SkillWalk {

// Starts skills up to the first one that makes the others wait. The group does nothing more in this frame.
void Start(SkillGroupActivation& group);
// Runs one frame: executes the running skills, then starts more. A second call in the same frame does nothing.
SkillStatus Process(SkillGroupActivation& group);

}  // namespace SkillWalk
}  // namespace Quennet::Skills
