#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/level/track/Lane.hpp"

#include <cstdint>
#include <vector>

// clang-format off
ENUM(LaneType, std::uint8_t,
     Solid, HoleStarting, Hole, HoleEnding, Turn_Right, Turn_Left, Turn_From_Right, Turn_From_Left, Stunt)
// clang-format on

// Describes a template of a floor part or terrain to the level, which needs this to place it.
class LaneAsset : public engine::Behaviour {
public:
  ::LaneType LaneType{};
  bool LaneDependent = false;
  LANE Lane{};
  std::uint8_t used = 0;
  engine::Ref<engine::Transform> VisibilityBlocker;
  engine::Ref<engine::Transform> Shadow;  // its first child holds the mesh of the shadow
  bool CannotOptimizeInstantiate = false;
  std::vector<engine::Ref<engine::Transform>> Renderers;  // the renderers whose meshes make up the piece
  bool FetchRenderers = false;

  FIELDS(LaneType,
      LaneDependent,
      Lane,
      used,
      VisibilityBlocker,
      Shadow,
      CannotOptimizeInstantiate,
      Renderers,
      FetchRenderers)
};
