#pragma once

#include "engine/scene/Behaviour.hpp"
#include "engine/time/RoutineHandle.hpp"

#include <cstdint>

namespace engine {
class Animator;
struct Vector3;
}  // namespace engine

// The character that stands in the menu. The menu is empty for now: it neither comes nor plays anything.
class MenuCharController : public engine::Behaviour {
public:
  engine::Ref<engine::Animator> characterTeleportSlots;  // trigger "Play"
  engine::RoutineHandle menuTemplateLoadHandle;          // runs while its templates load

  void CancelEntranceAnims() {}
  // One of ResLoad::EffectTemplates.
  void PlayMenuEffect(std::int32_t /*effectType*/, const engine::Vector3& /*position*/) {}

  FIELDS(characterTeleportSlots)
};
