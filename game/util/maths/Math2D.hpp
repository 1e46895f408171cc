#pragma once

#include "engine/base/Math.hpp"

#include <cstdint>

// Plane geometry; angles in radians unless said otherwise.
namespace Math2D {

// Counter-clockwise about the origin.
void rotate(double& x, double& y, double angle);
void rotatef(float& x, float& y, float angle);
engine::Vector3 rotated(double x, double y, double angle);
engine::Vector3 rotatedf(float x, float y, float angle);

// In degrees, between the ways from `reference` to the others; none of them may lie on it.
float angleBetweenPoints(engine::Vector2 reference, engine::Vector2 p1, engine::Vector2 p2);
constexpr bool isBetween(float x0, float x, float x1) { return x0 <= x && x <= x1; }
// Corners in counter-clockwise order; a larger `minInside` keeps away from the edges.
bool PointInsideTriangle(
    engine::Vector2 a, engine::Vector2 b, engine::Vector2 c, engine::Vector2 point, float minInside);

// From a line through the origin, given by its angle or by the sine and cosine of it.
float PointDistanceFromAngledLine(float angle, float px, float py);
float PointDistanceFromLine(float sx, float sy, float px, float py);

// A number with two decimals in 16 bits; what is too large or too small becomes the nearest.
std::int16_t FloatToShort(float value);
constexpr float ShortToFloat(std::int16_t value) { return static_cast<float>(value) / 100; }

}  // namespace Math2D
