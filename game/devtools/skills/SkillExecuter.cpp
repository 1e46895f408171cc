#include "game/devtools/skills/SkillExecuter.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(SkillExecuter, engine::Behaviour);
