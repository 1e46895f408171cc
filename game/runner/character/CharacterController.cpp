#include "game/runner/character/CharacterController.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Registration.hpp"

namespace MabbetRozadev {

COMPONENT(CharacterController, engine::Behaviour);

}  // namespace MabbetRozadev
