#pragma once

#include "engine/base/Math.hpp"
#include "engine/physics/Layers.hpp"
#include "engine/scene/Transform.hpp"
#include "game/framework/core/GlobalTypes.hpp"
#include "game/level/objects/LaneObjectType.hpp"
#include "game/level/track/Site.hpp"
#include "game/util/Tools.hpp"

#include <cstdint>
#include <string_view>

// Values that the whole game shares: layers, sizes of the track, the player's transform. Main thread only.
namespace Gval {

// --- layers. They convert to the layer's number, or to a mask for physics queries

// Looks up the number at its first use. By then, the application has read the table of layers from the content.
class Layer {
public:
  explicit constexpr Layer(const char* name) : name_(name) {}
  // Returns -1 if the table has no such name.
  operator std::int32_t() const {
    if (number_ == unread) number_ = engine::Layers::byName(name_);
    return number_;
  }

private:
  static constexpr std::int32_t unread = -2;
  const char* name_;
  mutable std::int32_t number_ = unread;
};

class LayerMask {
public:
  explicit constexpr LayerMask(const Layer& layer) : LayerMask(layer, layer) {}
  constexpr LayerMask(const Layer& one, const Layer& other) : one_(one), other_(other) {}
  operator std::int32_t() const { return engine::Layers::mask(one_) | engine::Layers::mask(other_); }

private:
  const Layer& one_;
  const Layer& other_;
};

inline constinit const Layer layer_Default{"Default"};
inline constinit const Layer layer_Object{"Object"};
inline constinit const Layer layer_Enemy{"Enemy"};
inline constinit const Layer layer_Enemy_ignore_raycast{"Enemy_ignore_raycast"};
inline constinit const Layer layer_Terrain{"Terrain"};
inline constinit const Layer layer_MainCharacter{"MainCharacter"};
inline constinit const Layer layer_Projectile{"Projectile"};
inline constinit const Layer layer_InputLayer{"InputLayer"};
inline constinit const Layer layer_UI{"UI"};
inline constinit const Layer layer_Trigger{"Trigger"};
inline constinit const Layer layer_Obstacle{"Obstacle"};
inline constinit const Layer layer_Ramp{"Ramp"};
inline constinit const Layer layer_Collectable{"Collectable"};
inline constinit const Layer layer_AITrigger{"AITrigger"};
inline constinit const Layer layer_ObstacleTrigger{"ObstacleTrigger"};

inline constinit const LayerMask LayerMask_Default{layer_Default};
inline constinit const LayerMask LayerMask_Obstacle{layer_Obstacle};
inline constinit const LayerMask LayerMask_Ramp{layer_Ramp};
inline constinit const LayerMask LayerMask_Ground{layer_Obstacle, layer_Ramp};
inline constinit const LayerMask LayerMask_Trigger{layer_Trigger};
inline constinit const LayerMask LayerMask_ObstacleTrigger{layer_ObstacleTrigger};
inline constinit const LayerMask LayerMask_AllObstacles{layer_ObstacleTrigger, layer_Obstacle};
inline constinit const LayerMask LayerMask_Collectable{layer_Collectable};

// --- the track and what runs on it

constexpr float LanePieceLength = 6;                   // metres
constexpr float MinimumBlockGenerationDistance = 180;  // metres
constexpr float MinimumMovementSpeed = 0.001f;

// The player's character: in the menu, on the way into a race, and in the race. Null if there is none.
inline engine::Ref<engine::Transform> playerTransform;
inline engine::Ref<engine::Transform> PlayerTransform() { return playerTransform; }
inline engine::Ref<engine::Transform> SetPlayerTransform(engine::Ref<engine::Transform> transform) {
  return playerTransform = transform;
}

bool IsCollectable(LaneObjectType type);

// --- prefixes of names

constexpr std::string_view prefix_enemy = "Enemy_";
constexpr std::string_view prefix_obstacle = "Obstacle_";
constexpr std::string_view prefix_character = "Character_";

// --- directions

constexpr engine::Vector3 V3zero = engine::Vector3::zero;
constexpr engine::Vector3 V3one = engine::Vector3::one;
constexpr engine::Vector3 V3Right = engine::Vector3::right;
constexpr engine::Vector3 V3Up = engine::Vector3::up;
constexpr engine::Vector3 V3Forward = engine::Vector3::forward;
constexpr engine::Vector3 TiltRight{0, 0, -90};  // Euler degrees
constexpr engine::Vector3 TiltLeft{0, 0, 90};
constexpr engine::Quaternion quatIdentity;

// --- flags

using Tools::flagCheck;
using Tools::flagClear;
using Tools::flagContains;
using Tools::flagSet;

constexpr bool globalFlagCheck(GLOBALTYPE_FLAG value, GLOBALTYPE_FLAG flags) { return flagCheck(value, flags); }
constexpr void globalFlagSet(GLOBALTYPE_FLAG& variable, GLOBALTYPE_FLAG flags) { variable = flagSet(variable, flags); }
constexpr void globalFlagClear(GLOBALTYPE_FLAG& variable, GLOBALTYPE_FLAG flags) {
  variable = flagClear(variable, flags);
}
// Returns true if `value` has no flag that is missing in `allowed`. flagCheck takes them in the other order.
template <class Flags> constexpr bool accessoryMechanicCheck(Flags value, Flags allowed) {
  return flagCheck(allowed, value);
}
// `SiteFlags::None` allows every site.
constexpr bool isSiteAvailable(Site site, SiteFlags restrictions) {
  return restrictions == SiteFlags::None || flagContains(restrictions, Tools::intToFlag(engine::toInt(site)));
}
constexpr bool isGameModeAvailableOnSite(SiteGameModeFlags siteModes, SiteGameModeFlags wanted) {
  return flagCheck(siteModes, wanted);
}

}  // namespace Gval
