#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/level/objects/LaneObjectType.hpp"

// Part of the collider of a pick-up, which is a child of the pick-up's root.
class Collectable : public engine::Behaviour {
public:
  LaneObjectType type{};

  // Gives the reward to the player and removes the pick-up. Does nothing while the player has no skills.
  void GiveReward();

  FIELDS(type)
};

// Marks the root of a pick-up.
class CollectableHolder : public engine::Behaviour {
public:
  LaneObjectType type{};

  FIELDS(type)
};
