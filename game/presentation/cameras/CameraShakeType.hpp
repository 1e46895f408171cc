#pragma once

#include "engine/base/Enum.hpp"

namespace Enums {

// clang-format off
// The names are those of the signals in XFiles/Cameras.
ENUM(CameraShakeType, std::uint8_t,
     Default_Shake, Full_Collision_Shake, Side_Collision_Shake, Superhero_Landing_Shake, Superhero_Cannon_Shoot_Shake,
     Weak_Looping_Shake, Character_Power_Boom_Shake, Collision_Shake, COUNT)
// clang-format on

}  // namespace Enums

using Enums::CameraShakeType;
