#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/level/objects/LaneObjectType.hpp"

// On the collider of a pick-up, a child of its root.
class Collectable : public engine::Behaviour {
public:
  LaneObjectType type{};

  // To the player, and the pick-up vanishes; nothing happens while the player has no skills.
  void GiveReward();

  FIELDS(type)
};

// Marks the root of a pick-up.
class CollectableHolder : public engine::Behaviour {
public:
  LaneObjectType type{};

  FIELDS(type)
};
