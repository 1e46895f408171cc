#include "game/level/objects/Zipline.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/LineRenderer.hpp"
#include "engine/physics/Collider.hpp"

#include <algorithm>
#include <cmath>

COMPONENT(Zipline, LineAnchor);

namespace {

void stretchRope(engine::Transform& rope, const engine::Vector3& from, const engine::Vector3& to) {
  constexpr float pointSpacing = 8;  // metres; the line follows the curved world only at its points
  const float length = engine::distance(from, to);
  // The points are local, so that the line turns with the track. At zero position and rotation they equal the world
  // coordinates.
  rope.setPosition({});
  rope.setRotation({});
  if (const auto line = rope.getComponentInChildren<engine::LineRenderer>()) {
    line->useWorldSpace = false;
    std::vector<engine::Vector3> points(std::max(2, engine::toInt32(std::ceil(length / pointSpacing))), to);
    for (std::size_t i = 0; i + 1 < points.size(); ++i)
      points[i] = engine::moveTowards(from, to, pointSpacing * static_cast<float>(i));
    line->setPoints(std::move(points));
  }
  if (const auto box = rope.getComponentInChildren<engine::BoxCollider>()) {
    box->setSize({1, 1, 1 + length});
    box->transform().setPosition((from + to) / 2);
    box->transform().setRotation(engine::Quaternion::look(to - from));
  }
}

}  // namespace

Zipline::Kind Zipline::ropes = {"Templates/Misc/ZiplineRope",
    stretchRope,
    "Zipline start position not set!",
    "Zipline end piece has 'isStartPiece' set to true"};

void Zipline::Init() {
  ropes.startPieces.clear();
  ropes.endPieces.clear();
}
