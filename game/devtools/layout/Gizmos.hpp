/*
 * Holds drawing settings as public fields with defaults. None of the components has a method, so
 * whatever reads the fields does all the drawing.
 */
#pragma once

#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"

namespace engine {
// Declared only, to spare users of this header the mesh header; the .cpp file includes it.
class Mesh;
}

// Components that tell an authoring tool what to draw at an object. The game draws nothing for them.
namespace Quennet::Base {

class CircleGizmo : public engine::Behaviour {
public:
  engine::Color drawColor;
  float radius = 0;
  FIELDS(drawColor, radius)
};

class MeshGizmo : public engine::Behaviour {
public:
  engine::Color drawColor;
  engine::Asset<engine::Mesh> mesh;
  FIELDS(drawColor, mesh)
};

class MeshNormalGizmo : public engine::Behaviour {
public:
  // Independent switches, all off by default.
  bool normals = false, tangents = false, triangles = false, triangleIndexes = false, uvs = false;
  float lineLength = 0.01f;
  std::int32_t shownTriangleIndex = -1;  // -1: all
  std::int32_t indexFontSize = 12;
  FIELDS(normals, tangents, triangles, triangleIndexes, uvs, lineLength, shownTriangleIndex, indexFontSize)
};

class PhysicsTestGizmo : public engine::Behaviour {
public:
  // All bits are set, so that no layer is masked out.
  std::int32_t layerMask = -1;
  bool hitTriggers = true;
  float rayLength = 100;
  float hitCrossLength = 0.5f;
  FIELDS(layerMask, hitTriggers, rayLength, hitCrossLength)
};

}  // namespace Quennet::Base
