#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/net/session/PlayerData.hpp"

// Stores the player to whom a character belongs.
class CharacterBase : public engine::Behaviour {
public:
  Quennet::NetPlay::PlayerData myPlayerData;

  FIELDS(myPlayerData)
};
