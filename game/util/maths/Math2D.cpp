/*
 * Rotates points in the plane and measures angles, distances and triangles. The rotation functions
 * all end in the template `turn`, once for double and once for float.
 */
#include "game/util/maths/Math2D.hpp"

#include <cmath>
#include <tuple>
#include <utility>

using engine::Vector2;
using engine::Vector3;

namespace Math2D {

// Returns both results together, because each needs the old x and y; writing x first would spoil
// y.
template <class Number> static std::pair<Number, Number> turn(Number x, Number y, Number angle) {
  const Number cosine = std::cos(angle);
  const Number sine = std::sin(angle);
  return {x * cosine - y * sine, x * sine + y * cosine};
}

void rotate(double& x, double& y, double angle) { std::tie(x, y) = turn(x, y, angle); }
void rotatef(float& x, float& y, float angle) { std::tie(x, y) = turn(x, y, angle); }

Vector3 rotated(double x, double y, double angle) {
  rotate(x, y, angle);
  return {static_cast<float>(x), static_cast<float>(y), 0};
}

Vector3 rotatedf(float x, float y, float angle) {
  rotatef(x, y, angle);
  return {x, y, 0};
}

float angleBetweenPoints(Vector2 reference, Vector2 p1, Vector2 p2) {
  const float a = (reference - p1).length();
  const float b = (reference - p2).length();
  const float c = (p1 - p2).length();
  // The law of cosines: sides 3 and 4 with 5 opposite give acos(0), which is 90 degrees.
  return std::acos((a * a + b * b - c * c) / (2 * a * b)) * engine::radiansToDegrees;
}

static float cross(Vector2 u, Vector2 v) { return u.x * v.y - u.y * v.x; }

// Each cross product is the edge length times the distance from that edge. On an edge of length 4,
// a `minInside` of 2 demands a distance of 0.5.
bool PointInsideTriangle(Vector2 a, Vector2 b, Vector2 c, Vector2 point, float minInside) {
  return cross(b - a, point - a) >= minInside && cross(c - b, point - b) >= minInside &&
         cross(a - c, point - c) >= minInside;
}

float PointDistanceFromAngledLine(float angle, float px, float py) {
  return PointDistanceFromLine(std::sin(angle), std::cos(angle), px, py);
}

// The division allows `sx` and `sy` of any common scale: 3 and 4 with the point (5, 0) give 15 / 5
// = 3.
float PointDistanceFromLine(float sx, float sy, float px, float py) {
  return std::abs(sx * px - sy * py) / std::hypot(sx, sy);
}

// The clamp must precede the cast: 400 becomes 40000, is limited to 32767 and reads back as
// 327.67, where the bare cast would wrap to a negative number.
std::int16_t FloatToShort(float value) {
  return static_cast<std::int16_t>(
      engine::toInt32(engine::clamp(engine::roundHalfToEven(value * 100), INT16_MIN, INT16_MAX)));
}

}  // namespace Math2D
