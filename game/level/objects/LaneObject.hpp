#pragma once

#include "engine/scene/Behaviour.hpp"

// On every obstacle, collectable, ramp and prop of a block: hits find it from their collider upwards.
class LaneObject : public engine::Behaviour {};
