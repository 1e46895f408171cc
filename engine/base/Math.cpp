/*
 * Does the heavier arithmetic behind the vectors, quaternions, matrices and boxes; no function
 * keeps state between calls. Rotations are built as quaternions from Euler angles, an axis or a
 * viewing direction, are combined by multiplication, and enter a matrix through `placement`. Both
 * products let the right factor act first. Several functions return a fixed fallback, such as the
 * zero vector or no rotation, where a length or determinant is too small to divide by.
 */
#include "engine/base/Math.hpp"

#include <algorithm>
#include <limits>

namespace engine {

// The second bound lets two zeros pass the strict comparison. Near 1000 the tolerance is about
// 0.001. Equal infinities do not pass, because their difference is not a number.
bool approximately(float a, float b) {
  return std::abs(a - b) <
         std::max(1e-6f * std::max(std::abs(a), std::abs(b)), 8 * std::numeric_limits<float>::denorm_min());
}

// From 2 to 5 with a step of 2 this gives 4, then exactly 5. `copysign` ignores the sign of
// `maxDelta`, so a negative step also moves towards the target.
float moveTowards(float current, float target, float maxDelta) {
  const float way = target - current;
  return std::abs(way) <= maxDelta ? target : current + std::copysign(maxDelta, way);
}

// 2.5 gives 2 and 3.5 gives 4; for -2.5, `down` is -3, which is odd, so the result is -2.
// `copysign` keeps the sign of a zero result: -0.3 gives -0.
double roundHalfToEven(double value) {
  const double down = std::floor(value);
  const double rest = value - down;
  if (rest < 0.5) return std::copysign(down, value);
  if (rest > 0.5) return std::copysign(down + 1, value);
  return std::copysign(std::fmod(down, 2) == 0 ? down : down + 1, value);
}
float roundHalfToEven(float value) { return static_cast<float>(roundHalfToEven(static_cast<double>(value))); }

// The bounds are exclusive because the cast truncates: -2147483648.5 still fits. The test must
// come before the cast, which is undefined out of range; NaN fails both comparisons.
std::int32_t toInt32(double value) {
  return value > -2147483649.0 && value < 2147483648.0 ? static_cast<std::int32_t>(value) : INT32_MIN;
}

Vector3 Vector3::normalized() const {
  const float size = length();
  return size > 1e-5f ? *this / size : Vector3();
}

// Testing for zero size as well avoids a division by zero when `maxDelta` is negative. Otherwise,
// unlike the scalar version, a negative step moves away from the target.
Vector3 moveTowards(const Vector3& current, const Vector3& target, float maxDelta) {
  const Vector3 way = target - current;
  const float size = way.length();
  return size <= maxDelta || size == 0 ? target : current + way * (maxDelta / size);
}

// A quaternion holds half the angle: 90 degrees about y is about (0, 0.707, 0, 0.707). An axis too
// short to normalise gives no rotation.
Quaternion Quaternion::aroundAxis(const Vector3& axis, float degrees) {
  const float half = degrees * degreesToRadians * 0.5f;
  const Vector3 v = axis.normalized() * std::sin(half);
  return v == Vector3() ? Quaternion() : Quaternion(v.x, v.y, v.z, std::cos(half));
}

Quaternion Quaternion::euler(const Vector3& degrees) {
  const Vector3 half = degrees * (degreesToRadians * 0.5f);
  const float sx = std::sin(half.x), cx = std::cos(half.x), sy = std::sin(half.y), cy = std::cos(half.y),
              sz = std::sin(half.z), cz = std::cos(half.z);
  // The order of the factors makes z act first and y last. `toEuler` undoes exactly this order, so
  // the two must change together.
  return Quaternion(0, sy, 0, cy) * Quaternion(sx, 0, 0, cx) * Quaternion(0, 0, sz, cz);
}

// Every term is scaled by `size` instead of normalising first, and the scale cancels in each
// `atan2`. `sinX` and `cosX` are those of the turn about x. As `cosX` is not negative, x stays
// within 90 degrees of level: `euler(100, 0, 0)` reads back as about (80, 180, 180).
Vector3 Quaternion::toEuler() const {
  const double qx = x, qy = y, qz = z, qw = w, size = qx * qx + qy * qy + qz * qz + qw * qw;
  const auto turn = [](double radians) {
    const double degrees = radians * (180 / 3.14159265358979323846);
    // -90 becomes 270, but a tiny negative angle from rounding becomes 0 rather than almost 360.
    return static_cast<float>(degrees > -1e-4 ? std::max(degrees, 0.0) : degrees + 360);
  };
  // The forward direction is (forwardX, -sinX, forwardZ).
  const double forwardX = 2 * (qw * qy + qx * qz), forwardZ = size - 2 * (qx * qx + qy * qy);
  const double sinX = 2 * (qw * qx - qy * qz), cosX = std::hypot(forwardX, forwardZ);
  // For example, `euler(90, 30, 10)` reads back as about (90, 20, 0), which is the same rotation.
  if (cosX < 1e-6 * size)  // looking straight up or down, y and z turn about the same axis: all of it is reported as y
    return {sinX < 0 ? 270.0f : 90.0f, turn(2 * std::atan2(qy, qw)), 0};
  return {turn(std::atan2(sinX, cosX)),
      turn(std::atan2(forwardX, forwardZ)),
      turn(std::atan2(2 * (qw * qz + qx * qy), size - 2 * (qx * qx + qz * qz)))};
}

Quaternion Quaternion::look(const Vector3& forward, const Vector3& up) {
  const Vector3 z = forward.normalized();
  if (z == Vector3()) return {};
  Vector3 x = up.cross(z).normalized();
  if (x == Vector3()) {  // `forward` is parallel to `up`: the shortest rotation from straight ahead
    // The cross product is zero if `forward` points straight ahead or straight back. Any
    // perpendicular axis then serves for the turn of 0 or 180 degrees. The clamp keeps rounding
    // from pushing `acos` out of its domain.
    const Vector3 axis = Vector3::forward.cross(z);
    return aroundAxis(axis == Vector3() ? Vector3::up : axis, std::acos(clamp(z.z, -1, 1)) * radiansToDegrees);
  }
  const Vector3 y = z.cross(x);
  // Converts the axes x, y and z to a quaternion. Its largest component is computed first, for accuracy.
  const float trace = x.x + y.y + z.z;
  // Here `s` is 4w, since trace + 1 equals 4w². Looking straight back gives a trace of -1 and so w
  // = 0, which cannot be a divisor; the branches below divide by four times x, y or z instead.
  // That case takes the y branch with s = 4 and yields (0, 1, 0, 0).
  if (trace > 0) {
    const float s = std::sqrt(trace + 1) * 2;
    return Quaternion((y.z - z.y) / s, (z.x - x.z) / s, (x.y - y.x) / s, s / 4).normalized();
  }
  if (x.x > y.y && x.x > z.z) {
    const float s = std::sqrt(1 + x.x - y.y - z.z) * 2;
    return Quaternion(s / 4, (y.x + x.y) / s, (z.x + x.z) / s, (y.z - z.y) / s).normalized();
  }
  if (y.y > z.z) {
    const float s = std::sqrt(1 + y.y - x.x - z.z) * 2;
    return Quaternion((y.x + x.y) / s, s / 4, (z.y + y.z) / s, (z.x - x.z) / s).normalized();
  }
  const float s = std::sqrt(1 + z.z - x.x - y.y) * 2;
  return Quaternion((z.x + x.z) / s, (z.y + y.z) / s, s / 4, (x.y - y.x) / s).normalized();
}

Quaternion Quaternion::operator*(const Quaternion& o) const {
  return {w * o.x + x * o.w + y * o.z - z * o.y,
      w * o.y + y * o.w + z * o.x - x * o.z,
      w * o.z + z * o.w + x * o.y - y * o.x,
      w * o.w - x * o.x - y * o.y - z * o.z};
}

// A shorter form of q * v * inverse(q), valid only for a unit quaternion. With 90 degrees about y
// and v = +z, `t` is (1.414, 0, 0), and the sum is (0, 0, 1) + (1, 0, 0) + (0, 0, -1) = +x.
Vector3 Quaternion::operator*(const Vector3& v) const {
  const Vector3 axis(x, y, z);
  const Vector3 t = axis.cross(v) * 2;
  return v + t * w + axis.cross(t);
}

Quaternion Quaternion::normalized() const {
  const float size = std::sqrt(x * x + y * y + z * z + w * w);
  return size > 1e-10f ? Quaternion(x / size, y / size, z / size, w / size) : Quaternion();
}

Quaternion lerp(const Quaternion& a, const Quaternion& b, float t) {
  t = clamp01(t);
  // q and -q are the same rotation. Flipping `b` when the dot product is negative takes the
  // shorter way and keeps the two from cancelling out.
  const float sign = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w < 0 ? -1 : 1;
  // The weights are linear, so the turning speed is not quite even: a quarter of the way from 0 to
  // 90 degrees gives about 21.6, not 22.5.
  const auto mix = [t, sign](float from, float to) { return from * (1 - t) + to * (sign * t); };
  return Quaternion(mix(a.x, b.x), mix(a.y, b.y), mix(a.z, b.z), mix(a.w, b.w)).normalized();
}

float angleBetween(const Quaternion& a, const Quaternion& b) {
  const Quaternion way = a.inverse() * b;
  // `abs` keeps the result within 0 to 180: turns of 10 and 350 degrees about y differ by 20.
  // `atan2` stays accurate for small angles, where `acos` would not.
  return 2 * std::atan2(Vector3(way.x, way.y, way.z).length(), std::abs(way.w)) * radiansToDegrees;
}

// Scales first, then rotates, then moves. Each scale factor multiplies one whole column. `q` must
// have unit length, or the matrix scales as well.
Matrix4 Matrix4::placement(const Vector3& position, const Quaternion& q, const Vector3& scale) {
  const float xx = q.x * q.x, yy = q.y * q.y, zz = q.z * q.z, xy = q.x * q.y, xz = q.x * q.z, yz = q.y * q.z,
              wx = q.w * q.x, wy = q.w * q.y, wz = q.w * q.z;
  return {{(1 - 2 * (yy + zz)) * scale.x,
      2 * (xy + wz) * scale.x,
      2 * (xz - wy) * scale.x,
      0,
      2 * (xy - wz) * scale.y,
      (1 - 2 * (xx + zz)) * scale.y,
      2 * (yz + wx) * scale.y,
      0,
      2 * (xz + wy) * scale.z,
      2 * (yz - wx) * scale.z,
      (1 - 2 * (xx + yy)) * scale.z,
      0,
      position.x,
      position.y,
      position.z,
      1}};
}

// The eye looks along +z; depth runs from -1 at `near` to 1 at `far`.
Matrix4 Matrix4::perspective(float verticalFieldOfViewDegrees, float aspect, float near, float far) {
  const float f = 1 / std::tan(verticalFieldOfViewDegrees * degreesToRadians * 0.5f);
  // The 1 in the third column copies the eye's z to w, and dividing by w gives the perspective.
  // With near 1 and far 3, z = 1 gives (2 - 3) / 1 = -1 and z = 3 gives (6 - 3) / 3 = 1.
  return {
      {f / aspect, 0, 0, 0, 0, f, 0, 0, 0, 0, (far + near) / (far - near), 1, 0, 0, -2 * far * near / (far - near), 0}};
}

Matrix4 Matrix4::orthographic(float left, float right, float bottom, float top, float near, float far) {
  // The sides of each pair must differ, as each difference is a divisor. w stays 1, so `point` is
  // enough to apply this matrix.
  const float w = right - left, h = top - bottom, d = far - near;
  return {
      {2 / w, 0, 0, 0, 0, 2 / h, 0, 0, 0, 0, 2 / d, 0, -(right + left) / w, -(top + bottom) / h, -(far + near) / d, 1}};
}

Matrix4 Matrix4::operator*(const Matrix4& o) const {
  Matrix4 result;
  for (int column = 0; column < 4; ++column)
    for (int row = 0; row < 4; ++row)
      result.m[column * 4 + row] = m[row] * o.m[column * 4] + m[4 + row] * o.m[column * 4 + 1] +
                                   m[8 + row] * o.m[column * 4 + 2] + m[12 + row] * o.m[column * 4 + 3];
  return result;
}

// Ignores the fourth row, so it suits placements but not `perspective`, which needs the product
// with a `Vector4`.
Vector3 Matrix4::point(const Vector3& p) const { return direction(p) + translation(); }

Vector3 Matrix4::direction(const Vector3& d) const {
  return {m[0] * d.x + m[4] * d.y + m[8] * d.z,
      m[1] * d.x + m[5] * d.y + m[9] * d.z,
      m[2] * d.x + m[6] * d.y + m[10] * d.z};
}

Vector4 Matrix4::operator*(const Vector4& v) const {
  return {m[0] * v.x + m[4] * v.y + m[8] * v.z + m[12] * v.w,
      m[1] * v.x + m[5] * v.y + m[9] * v.z + m[13] * v.w,
      m[2] * v.x + m[6] * v.y + m[10] * v.z + m[14] * v.w,
      m[3] * v.x + m[7] * v.y + m[11] * v.z + m[15] * v.w};
}

namespace {

// The determinants of the 2 x 2 blocks in the first and in the last two columns.
struct Minors {
  double a[6], b[6];

  explicit Minors(const float* m) {
    // Pair i and pair 5 - i together cover all four rows. `determinant` and `inverse` rely on this
    // order.
    constexpr int rows[6][2] = {{0, 1}, {0, 2}, {0, 3}, {1, 2}, {1, 3}, {2, 3}};
    for (int i = 0; i < 6; ++i) {
      const auto [r, s] = rows[i];
      // The product of two floats is exact in double, so only the subtraction rounds.
      a[i] = double(m[r]) * m[4 + s] - double(m[s]) * m[4 + r];
      b[i] = double(m[8 + r]) * m[12 + s] - double(m[8 + s]) * m[12 + r];
    }
  }
  double determinant() const {
    return a[0] * b[5] - a[1] * b[4] + a[2] * b[3] + a[3] * b[2] - a[4] * b[1] + a[5] * b[0];
  }
};

}  // namespace

float Matrix4::determinant() const { return static_cast<float>(Minors(m).determinant()); }

// A matrix that flattens space has no inverse; the result then moves every point to the origin.
Matrix4 Matrix4::inverse() const {
  const Minors minors(m);
  const double* a = minors.a;
  const double* b = minors.b;
  const double determinant = minors.determinant();
  // Only an exact zero counts as flat; a nearly flat matrix is still inverted and gets very large
  // entries.
  if (determinant == 0 || !std::isfinite(determinant)) return {{0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1}};
  const double f = 1 / determinant;
  const auto entry = [f](double value) { return static_cast<float>(value * f); };
  // Each entry is a cofactor, already in transposed position, divided by the determinant. This
  // holds for projections as well as placements.
  return {{entry(m[5] * b[5] - m[6] * b[4] + m[7] * b[3]),
      entry(-m[1] * b[5] + m[2] * b[4] - m[3] * b[3]),
      entry(m[13] * a[5] - m[14] * a[4] + m[15] * a[3]),
      entry(-m[9] * a[5] + m[10] * a[4] - m[11] * a[3]),
      entry(-m[4] * b[5] + m[6] * b[2] - m[7] * b[1]),
      entry(m[0] * b[5] - m[2] * b[2] + m[3] * b[1]),
      entry(-m[12] * a[5] + m[14] * a[2] - m[15] * a[1]),
      entry(m[8] * a[5] - m[10] * a[2] + m[11] * a[1]),
      entry(m[4] * b[4] - m[5] * b[2] + m[7] * b[0]),
      entry(-m[0] * b[4] + m[1] * b[2] - m[3] * b[0]),
      entry(m[12] * a[4] - m[13] * a[2] + m[15] * a[0]),
      entry(-m[8] * a[4] + m[9] * a[2] - m[11] * a[0]),
      entry(-m[4] * b[3] + m[5] * b[1] - m[6] * b[0]),
      entry(m[0] * b[3] - m[1] * b[1] + m[2] * b[0]),
      entry(-m[12] * a[3] + m[13] * a[1] - m[14] * a[0]),
      entry(m[8] * a[3] - m[9] * a[1] + m[10] * a[0])}};
}

// A default `Bounds` is the single point at the origin, not an empty box, so start from `Bounds(p,
// p)` with the first point. A NaN coordinate changes nothing.
void Bounds::include(const Vector3& p) {
  min = {std::min(min.x, p.x), std::min(min.y, p.y), std::min(min.z, p.z)};
  max = {std::max(max.x, p.x), std::max(max.y, p.y), std::max(max.z, p.z)};
}

}  // namespace engine
