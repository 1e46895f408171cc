#pragma once

#include "engine/base/Fields.hpp"

#include <cmath>
#include <cstdint>

// Left-handed space: x right, y up, z forward; metres and degrees; single precision.
namespace engine {

constexpr float pi = 3.14159265358979f;
constexpr float degreesToRadians = pi / 180.0f;
constexpr float radiansToDegrees = 180.0f / pi;

// Whether |a - b| < max(1e-6 * max(|a|, |b|), 8 * the smallest positive float).
bool approximately(float a, float b);
constexpr float clamp(float value, float low, float high) { return value < low ? low : value > high ? high : value; }
constexpr float clamp01(float value) { return clamp(value, 0.0f, 1.0f); }
// t is clamped to 0..1.
constexpr float lerp(float a, float b, float t) { return a + (b - a) * clamp01(t); }
// Stops exactly at the target.
float moveTowards(float current, float target, float maxDelta);
// Rounds to the nearest whole number, and a half to the even one, whatever the floating-point rounding mode.
float roundHalfToEven(float value);
double roundHalfToEven(double value);
// Truncates `value`. Returns the smallest int if it is out of range or not a number.
std::int32_t toInt32(double value);

struct Vector2 {
  float x = 0, y = 0;
  FIELDS(x, y)

  constexpr Vector2() = default;
  constexpr Vector2(float x_, float y_) : x(x_), y(y_) {}
  constexpr Vector2 operator+(Vector2 o) const { return {x + o.x, y + o.y}; }
  constexpr Vector2 operator-(Vector2 o) const { return {x - o.x, y - o.y}; }
  constexpr Vector2 operator-() const { return {-x, -y}; }
  constexpr Vector2 operator*(float s) const { return {x * s, y * s}; }
  constexpr Vector2 operator*(Vector2 o) const { return {x * o.x, y * o.y}; }
  constexpr Vector2 operator/(float s) const { return {x / s, y / s}; }
  constexpr Vector2& operator+=(Vector2 o) { return *this = *this + o; }
  constexpr Vector2& operator-=(Vector2 o) { return *this = *this - o; }
  constexpr Vector2& operator*=(float s) { return *this = *this * s; }
  constexpr bool operator==(const Vector2&) const = default;
  constexpr float dot(Vector2 o) const { return x * o.x + y * o.y; }
  constexpr float lengthSquared() const { return dot(*this); }
  float length() const { return std::sqrt(lengthSquared()); }
};

struct Vector3 {
  float x = 0, y = 0, z = 0;
  FIELDS(x, y, z)

  constexpr Vector3() = default;
  constexpr Vector3(float x_, float y_, float z_) : x(x_), y(y_), z(z_) {}
  constexpr Vector3(Vector2 v, float z_ = 0) : x(v.x), y(v.y), z(z_) {}
  constexpr Vector3 operator+(const Vector3& o) const { return {x + o.x, y + o.y, z + o.z}; }
  constexpr Vector3 operator-(const Vector3& o) const { return {x - o.x, y - o.y, z - o.z}; }
  constexpr Vector3 operator-() const { return {-x, -y, -z}; }
  constexpr Vector3 operator*(float s) const { return {x * s, y * s, z * s}; }
  constexpr Vector3 operator*(const Vector3& o) const { return {x * o.x, y * o.y, z * o.z}; }
  constexpr Vector3 operator/(float s) const { return {x / s, y / s, z / s}; }
  constexpr Vector3& operator+=(const Vector3& o) { return *this = *this + o; }
  constexpr Vector3& operator-=(const Vector3& o) { return *this = *this - o; }
  constexpr Vector3& operator*=(float s) { return *this = *this * s; }
  constexpr bool operator==(const Vector3&) const = default;
  constexpr float dot(const Vector3& o) const { return x * o.x + y * o.y + z * o.z; }
  constexpr Vector3 cross(const Vector3& o) const { return {y * o.z - z * o.y, z * o.x - x * o.z, x * o.y - y * o.x}; }
  constexpr float lengthSquared() const { return dot(*this); }
  float length() const { return std::sqrt(lengthSquared()); }
  // Returns the zero vector if the length is 1e-5 or less.
  Vector3 normalized() const;
  constexpr Vector2 xy() const { return {x, y}; }

  static const Vector3 zero, one, right, up, forward;
};

inline constexpr Vector3 Vector3::zero{0, 0, 0};
inline constexpr Vector3 Vector3::one{1, 1, 1};
inline constexpr Vector3 Vector3::right{1, 0, 0};
inline constexpr Vector3 Vector3::up{0, 1, 0};
inline constexpr Vector3 Vector3::forward{0, 0, 1};

constexpr Vector3 operator*(float s, const Vector3& v) { return v * s; }
constexpr Vector2 operator*(float s, Vector2 v) { return v * s; }
inline float distance(const Vector3& a, const Vector3& b) { return (a - b).length(); }
constexpr Vector3 lerp(const Vector3& a, const Vector3& b, float t) { return a + (b - a) * clamp01(t); }
constexpr Vector2 lerp(Vector2 a, Vector2 b, float t) { return a + (b - a) * clamp01(t); }
Vector3 moveTowards(const Vector3& current, const Vector3& target, float maxDelta);

struct Vector4 {
  float x = 0, y = 0, z = 0, w = 0;
  FIELDS(x, y, z, w)

  constexpr Vector4() = default;
  constexpr Vector4(float x_, float y_, float z_, float w_) : x(x_), y(y_), z(z_), w(w_) {}
  constexpr Vector4(const Vector3& v, float w_) : x(v.x), y(v.y), z(v.z), w(w_) {}
  constexpr bool operator==(const Vector4&) const = default;
  constexpr Vector3 xyz() const { return {x, y, z}; }
};

// Red, green, blue and alpha from 0 to 1; in content also "#rrggbb" or "#rrggbbaa".
struct Color {
  float r = 1, g = 1, b = 1, a = 1;
  FIELDS(r, g, b, a)

  constexpr Color() = default;
  constexpr Color(float r_, float g_, float b_, float a_ = 1) : r(r_), g(g_), b(b_), a(a_) {}
  constexpr bool operator==(const Color&) const = default;
  constexpr Color withAlpha(float alpha) const { return {r, g, b, alpha}; }

  static const Color white, black, clear;
};

inline constexpr Color Color::white{1, 1, 1, 1};
inline constexpr Color Color::black{0, 0, 0, 1};
inline constexpr Color Color::clear{0, 0, 0, 0};

constexpr Color operator*(const Color& a, const Color& b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }
constexpr Color lerp(const Color& a, const Color& b, float t) {
  return {lerp(a.r, b.r, t), lerp(a.g, b.g, t), lerp(a.b, b.b, t), lerp(a.a, b.a, t)};
}

// A rotation. Euler degrees turn about z, then x, then y and read back in 0..360; a positive turn about y takes +z to
// +x, one about x turns forward down.
struct Quaternion {
  float x = 0, y = 0, z = 0, w = 1;
  FIELDS(x, y, z, w)

  constexpr Quaternion() = default;
  constexpr Quaternion(float x_, float y_, float z_, float w_) : x(x_), y(y_), z(z_), w(w_) {}
  constexpr bool operator==(const Quaternion&) const = default;

  static Quaternion euler(const Vector3& degrees);
  static Quaternion euler(float x, float y, float z) { return euler(Vector3(x, y, z)); }
  static Quaternion aroundAxis(const Vector3& axis, float degrees);
  // Looks along `forward`, with `up` as close to upwards as possible. A zero `forward` gives no rotation.
  static Quaternion look(const Vector3& forward, const Vector3& up = Vector3::up);

  Vector3 toEuler() const;
  // `a * b` rotates by b first, then by a.
  Quaternion operator*(const Quaternion& o) const;
  Vector3 operator*(const Vector3& v) const;
  constexpr Quaternion inverse() const { return {-x, -y, -z, w}; }
  Quaternion normalized() const;
};

// Interpolates along the shorter way and normalises the result. `t` is clamped to 0..1.
Quaternion lerp(const Quaternion& a, const Quaternion& b, float t);
float angleBetween(const Quaternion& a, const Quaternion& b);

// Column-major, columns x, y, z and translation: m[column * 4 + row].
struct Matrix4 {
  float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};
  FIELDS(m)

  static Matrix4 placement(const Vector3& position, const Quaternion& rotation, const Vector3& scale);
  static Matrix4 perspective(float verticalFieldOfViewDegrees, float aspect, float near, float far);
  static Matrix4 orthographic(float left, float right, float bottom, float top, float near, float far);

  Matrix4 operator*(const Matrix4& o) const;
  bool operator==(const Matrix4&) const = default;
  Vector3 point(const Vector3& p) const;
  Vector3 direction(const Vector3& d) const;
  Vector4 operator*(const Vector4& v) const;
  Matrix4 inverse() const;
  // Negative if the matrix mirrors.
  float determinant() const;
  Vector3 translation() const { return {m[12], m[13], m[14]}; }
};

struct Rect {
  float x = 0, y = 0, width = 0, height = 0;
  FIELDS(x, y, width, height)

  constexpr Rect() = default;
  constexpr Rect(float x_, float y_, float width_, float height_) : x(x_), y(y_), width(width_), height(height_) {}
  constexpr bool operator==(const Rect&) const = default;
  constexpr float right() const { return x + width; }
  constexpr float top() const { return y + height; }
  constexpr Vector2 center() const { return {x + width * 0.5f, y + height * 0.5f}; }
  constexpr Vector2 size() const { return {width, height}; }
  constexpr bool contains(Vector2 p) const { return p.x >= x && p.x < right() && p.y >= y && p.y < top(); }
};

// An axis-aligned box in the world.
struct Bounds {
  Vector3 min, max;
  FIELDS(min, max)

  constexpr Bounds() = default;
  constexpr Bounds(const Vector3& min_, const Vector3& max_) : min(min_), max(max_) {}
  constexpr bool operator==(const Bounds&) const = default;
  constexpr Vector3 center() const { return (min + max) * 0.5f; }
  constexpr Vector3 size() const { return max - min; }
  constexpr bool overlaps(const Bounds& o) const {
    return min.x <= o.max.x && o.min.x <= max.x && min.y <= o.max.y && o.min.y <= max.y && min.z <= o.max.z &&
           o.min.z <= max.z;
  }
  constexpr bool contains(const Vector3& p) const {
    return p.x >= min.x && p.x <= max.x && p.y >= min.y && p.y <= max.y && p.z >= min.z && p.z <= max.z;
  }
  void include(const Vector3& p);
};

}  // namespace engine
