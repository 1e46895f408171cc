#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/presentation/characters/Character.hpp"

namespace engine {
class Animator;
}

namespace MabbetRozadev {

// The body of a character: its model and what it wears.
class CharacterController : public engine::Behaviour {
public:
  engine::Ref<engine::Animator> MyAnimator;
  Character currentCharacter{};
  CharacterType characterType{};  // set by whoever makes the character
  AccessoryType currentAccessoryType{};
  // An object of its own, which whoever makes the character gives to it.
  engine::Ref<engine::SceneObject> Shadow;

  FIELDS(MyAnimator)
};

}  // namespace MabbetRozadev
