#pragma once

#include "engine/scene/Behaviour.hpp"

#include <cstdint>

class MainCharacterController;

namespace engine {
class Animator;
struct Vector3;
}  // namespace engine

// The character that stands in the menu and cannot keep still. The next run takes it along.
class MenuCharController : public engine::Behaviour {
public:
  // Where it stands; the trigger "Play" takes it away.
  engine::Ref<engine::Animator> characterTeleportSlots;
  engine::RoutineHandle menuTemplateLoadHandle;   // runs while its templates load
  engine::Ref<engine::Transform> playerInstance;  // the character

  // The runner of the last race if there is one, else a new one.
  void LoadMenuCharacter();
  void ResetCharacters(bool playEntrance);
  void CancelEntranceAnims() {}
  // One of ResLoad::EffectTemplates.
  void PlayMenuEffect(std::int32_t effectType, const engine::Vector3& position);

  void onStart() override;

  FIELDS(minFidgetAnimTime, maxFidgetAnimTime, characterTeleportSlots)

private:
  engine::Routine fidget();

  float minFidgetAnimTime = 1;  // seconds of rest
  float maxFidgetAnimTime = 5;
  engine::Ref<MainCharacterController> fidgetModel;
};
