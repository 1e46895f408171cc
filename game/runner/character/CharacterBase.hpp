#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/net/session/PlayerData.hpp"

// Says whose a character is.
class CharacterBase : public engine::Behaviour {
public:
  Quennet::NetPlay::PlayerData myPlayerData;

  FIELDS(myPlayerData)
};
