#pragma once

#include "engine/scene/Behaviour.hpp"

#include <cstdint>

// Asks for the player's age and for consent. Main::CloseConsentScreen ends it.
class AgeGate : public engine::Behaviour {
public:
  ENUM_IN_CLASS(ViewType, std::int32_t, Age, UserData)

  void Show(ViewType viewType);
};
