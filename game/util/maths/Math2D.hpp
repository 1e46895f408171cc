#pragma once

#include "engine/base/Math.hpp"

#include <cstdint>

// Plane geometry; angles in radians unless said otherwise.
namespace Math2D {

// These turn counter-clockwise about the origin.
void rotate(double& x, double& y, double angle);
void rotatef(float& x, float& y, float angle);
engine::Vector3 rotated(double x, double y, double angle);
engine::Vector3 rotatedf(float x, float y, float angle);

// The angle at `reference` between the directions to `p1` and `p2`, in degrees. Neither may be equal to `reference`.
float angleBetweenPoints(engine::Vector2 reference, engine::Vector2 p1, engine::Vector2 p2);
constexpr bool isBetween(float x0, float x, float x1) { return x0 <= x && x <= x1; }
// The corners must be in counter-clockwise order. A larger `minInside` also excludes points near the edges.
bool PointInsideTriangle(
    engine::Vector2 a, engine::Vector2 b, engine::Vector2 c, engine::Vector2 point, float minInside);

// The distance of a point from a line through the origin. The line is given by its angle, or by the sine `sx` and the
// cosine `sy` of the angle.
float PointDistanceFromAngledLine(float angle, float px, float py);
float PointDistanceFromLine(float sx, float sy, float px, float py);

// Stores a number with two decimals in 16 bits. Clamps a number that is out of range.
std::int16_t FloatToShort(float value);
constexpr float ShortToFloat(std::int16_t value) { return static_cast<float>(value) / 100; }

}  // namespace Math2D
