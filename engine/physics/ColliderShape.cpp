#include "engine/physics/ColliderShape.hpp"

#include <algorithm>
#include <limits>

namespace engine {

namespace {

constexpr double infinity = std::numeric_limits<double>::infinity();
constexpr double touching = 1e-9;  // metres

// The distance up to which hits count: slightly longer, so that rounding does not lose a face at which the cast ends.
double reach(double distance) { return distance * (1 + touching) + touching; }

// Returns the normal of the face of a box that was hit. On an edge it is the nearer face, and if both are equally near
// the one that faces the movement. A face from which the movement leads away is ruled out.
Vector3d faceNormal(const Vector3d& separation, const Vector3d& movement) {
  constexpr double leaving = -0.01;  // about half a degree away from a face still counts as along it
  int best = 0;
  double bestScore = -infinity;
  for (int i = 0; i < 3; ++i) {
    const double facing = separation[i] > 0 ? -movement[i] : movement[i];
    const double score = std::abs(separation[i]) + 1e-6 * separation.length() * facing;
    if (separation[i] != 0 && facing > leaving && score > bestScore) bestScore = score, best = i;
  }
  Vector3d normal;
  normal[best] = separation[best] > 0 ? 1 : -1;
  return normal;
}

bool castRayAtBox(
    const Vector3d& origin, const Vector3d& direction, double distance, const ColliderShape& target, ShapeHit& hit) {
  const Vector3d start = target.toLocal(origin - target.center);
  const Vector3d step = target.toLocal(direction);
  double enter = -infinity, leave = infinity;
  int face = 0;
  bool inside = true;
  for (int i = 0; i < 3; ++i) {
    const bool within = std::abs(start[i]) <= target.half[i];
    inside = inside && within;
    if (step[i] == 0) {
      if (!within) return false;
      continue;
    }
    const double side = step[i] > 0 ? target.half[i] : -target.half[i];
    const double near = (-side - start[i]) / step[i];
    if (near > enter) enter = near, face = i;
    leave = std::min(leave, (side - start[i]) / step[i]);
  }
  if (inside || enter > leave || enter < 0 || enter > reach(distance)) return false;
  hit.distance = enter;
  hit.point = origin + direction * enter;
  hit.normal = target.axes[face] * (step[face] > 0 ? -1.0 : 1.0);
  return true;
}

// Returns the vector from a box around the origin to the nearest point of the line center ± half. `along` is the place
// of that point on the line, from -1 to 1.
Vector3d separation(const Vector3d& box, const Vector3d& center, const Vector3d& half, double& along) {
  const auto outside = [&](double s) {
    const Vector3d point = center + half * s;
    return point - Vector3d(std::clamp(point.x, -box.x, box.x),
                       std::clamp(point.y, -box.y, box.y),
                       std::clamp(point.z, -box.z, box.z));
  };
  along = 0;
  if (half.dot(half) == 0) return outside(0);

  // The derivative of the squared distance rises along the line, and is linear between the places where the line
  // crosses a plane of the box. The nearest point is where it is zero. Beside a parallel face it is zero over a whole
  // section; the middle of that section is used.
  const auto zeroOfSlope = [&](double level) {
    double low = -1, high = 1;
    double lowSlope = half.dot(outside(low)), highSlope = half.dot(outside(high));
    if (lowSlope >= level) return low;
    if (highSlope <= level) return high;
    for (int i = 0; i < 6; ++i) {
      const double plane = i < 3 ? box[i] : -box[i - 3];
      const double crossing = (plane - center[i % 3]) / half[i % 3];
      if (!(crossing > low && crossing < high)) continue;
      const double slope = half.dot(outside(crossing));
      if (slope < level)
        low = crossing, lowSlope = slope;
      else
        high = crossing, highSlope = slope;
    }
    return low + (high - low) * ((level - lowSlope) / (highSlope - lowSlope));
  };
  along = (zeroOfSlope(-1e-12) + zeroOfSlope(1e-12)) * 0.5;
  return outside(along);
}

// A contact of any shape with a line or point, each of them rounded by its radius.
struct RoundedContact {
  double distance;
  double along;         // place on the line, from -1 to 1
  Vector3d separation;  // from the box to the line, in the box's axes
};

// Finds how far `line` must move until it touches `box`. The distance of two convex shapes is a convex function of the
// way, so Newton's method approaches the contact from one side and never passes it.
bool approach(const ColliderShape& box,
    const ColliderShape& line,
    const Vector3d& direction,
    double distance,
    RoundedContact& contact,
    bool& overlapsAtStart) {
  const Vector3d start = box.toLocal(line.center - box.center);
  const Vector3d half = box.toLocal(line.axes[0] * line.half.x);
  const Vector3d step = box.toLocal(direction);
  const double radius = box.radius + line.radius;

  double way = 0;
  for (int round = 0; round < 50; ++round) {
    const Vector3d gap = separation(box.half, start + step * way, half, contact.along);
    const double length = gap.length();
    if (round == 0 && (length < radius || length == 0)) {
      overlapsAtStart = true;
      contact.distance = 0;
      return true;
    }
    // A length of 0 here is a rounding error. The last separation still tells the side of the contact.
    if (length > 0) contact.separation = gap;
    const double slope = length > 0 ? gap.dot(step) / length : -1;
    if (slope >= 0) return false;
    if (length - radius > touching) {
      way += (length - radius) / -slope;
      if (way > reach(distance)) return false;
      continue;
    }
    // If the distance does not become smaller after the touch, the shapes slide past each other.
    double ignored;
    if (separation(box.half, start + step * (way + 1e-3), half, ignored).length() >= radius && radius > 0) return false;
    break;
  }
  contact.distance = way;
  return true;
}

bool sweepRounded(const ColliderShape& moving,
    const Vector3d& direction,
    double distance,
    const ColliderShape& target,
    ShapeHit& hit) {
  RoundedContact contact{};
  if (!moving.isBox) {
    if (!approach(target, moving, direction, distance, contact, hit.overlapsAtStart)) return false;
    hit.distance = contact.distance;
    if (hit.overlapsAtStart) return true;
    const Vector3d away = contact.separation * (1 / contact.separation.length());
    const Vector3d line =
        moving.center + direction * contact.distance + moving.axes[0] * (moving.half.x * contact.along);
    hit.normal = target.toWorld(target.isBox ? faceNormal(away, target.toLocal(direction)) : away);
    hit.point = line - target.toWorld(away) * moving.radius;
    return true;
  }
  if (!approach(moving, target, -direction, distance, contact, hit.overlapsAtStart)) return false;
  hit.distance = contact.distance;
  if (hit.overlapsAtStart) return true;
  hit.normal = moving.toWorld(contact.separation * (-1 / contact.separation.length()));
  hit.point = target.center + target.axes[0] * (target.half.x * contact.along) + hit.normal * target.radius;
  return true;
}

// Separating axes: two boxes are apart as long as their projections on one of 15 axes are.
bool sweepBoxes(const ColliderShape& moving,
    const Vector3d& direction,
    double distance,
    const ColliderShape& target,
    ShapeHit& hit) {
  const Vector3d between = moving.center - target.center;
  double enter = -infinity, leave = infinity;
  Vector3d enterAxis;
  bool overlaps = true;
  const auto meets = [&](const Vector3d& axis) {
    double reachOfBoth = 0;
    for (int i = 0; i < 3; ++i)
      reachOfBoth +=
          std::abs(axis.dot(moving.axes[i])) * moving.half[i] + std::abs(axis.dot(target.axes[i])) * target.half[i];
    const double offset = axis.dot(between);
    const double speed = axis.dot(direction);
    const bool apart = std::abs(offset) >= reachOfBoth;
    overlaps = overlaps && !apart;
    if (std::abs(speed) < 1e-12) return !apart;
    const double near = (-std::copysign(reachOfBoth, speed) - offset) / speed;
    const double far = (std::copysign(reachOfBoth, speed) - offset) / speed;
    if (near > enter + touching) {
      enter = near;
      enterAxis = axis * (speed > 0 ? -1.0 : 1.0);
    }
    leave = std::min(leave, far);
    return enter < leave && leave > 0;
  };

  for (const Vector3d& axis : target.axes)
    if (!meets(axis)) return false;
  for (const Vector3d& axis : moving.axes)
    if (!meets(axis)) return false;
  for (const Vector3d& a : target.axes)
    for (const Vector3d& b : moving.axes) {
      const Vector3d axis = a.cross(b);
      const double length = axis.length();
      if (length > 1e-6 && !meets(axis * (1 / length))) return false;
    }

  hit.overlapsAtStart = overlaps;
  hit.distance = overlaps ? 0 : std::max(enter, 0.0);
  if (overlaps) return true;
  if (hit.distance > reach(distance)) return false;
  hit.normal = target.toWorld(faceNormal(target.toLocal(enterAxis), target.toLocal(direction)));
  // Moves a point to and fro between the two shapes until it lies where they touch. For boxes that are not rotated, it
  // is there at once.
  ColliderShape arrived = moving;
  arrived.center = moving.center + direction * hit.distance;
  hit.point = target.closestPoint(arrived.center);
  for (int i = 0; i < 64; ++i) {
    const Vector3d opposite = arrived.closestPoint(hit.point);
    if ((opposite - hit.point).length() < 1e-3) break;
    hit.point = target.closestPoint(opposite);
  }
  return true;
}

}  // namespace

ColliderShape ColliderShape::sphere(const Vector3d& center, double radius) {
  ColliderShape shape;
  shape.center = center;
  shape.radius = radius;
  return shape;
}

ColliderShape ColliderShape::box(const Vector3d& center, const Vector3d& half) {
  ColliderShape shape;
  shape.center = center;
  shape.half = half;
  shape.isBox = true;
  return shape;
}

ColliderShape ColliderShape::capsule(const Vector3d& end1, const Vector3d& end2, double radius) {
  ColliderShape shape = sphere((end1 + end2) * 0.5, radius);
  const Vector3d line = end2 - end1;
  const double length = line.length();
  if (length == 0) return shape;
  shape.half.x = length * 0.5;
  shape.axes[0] = line * (1 / length);
  const Vector3d& along = shape.axes[0];
  const Vector3d side = std::abs(along.x) < 0.5 ? Vector3d(1, 0, 0) : Vector3d(0, 1, 0);
  const Vector3d across = along.cross(side);
  shape.axes[1] = across * (1 / across.length());
  shape.axes[2] = along.cross(shape.axes[1]);
  return shape;
}

Bounds ColliderShape::bounds() const {
  Vector3d reach;
  for (int i = 0; i < 3; ++i)
    reach[i] = std::abs(axes[0][i]) * half.x + std::abs(axes[1][i]) * half.y + std::abs(axes[2][i]) * half.z + radius;
  return {(center - reach).single(), (center + reach).single()};
}

Vector3d ColliderShape::closestPoint(const Vector3d& point) const {
  const Vector3d local = toLocal(point - center);
  const Vector3d inner(
      std::clamp(local.x, -half.x, half.x), std::clamp(local.y, -half.y, half.y), std::clamp(local.z, -half.z, half.z));
  const Vector3d out = local - inner;
  const double length = out.length();
  if (length <= radius) return point;
  return center + toWorld(inner + out * (radius / length));
}

bool castRay(
    const Vector3d& origin, const Vector3d& direction, double distance, const ColliderShape& target, ShapeHit& hit) {
  if (target.isBox) return castRayAtBox(origin, direction, distance, target, hit);
  return sweepShape(ColliderShape::sphere(origin, 0), direction, distance, target, hit) && !hit.overlapsAtStart;
}

bool sweepShape(const ColliderShape& moving,
    const Vector3d& direction,
    double distance,
    const ColliderShape& target,
    ShapeHit& hit) {
  hit.overlapsAtStart = false;
  return moving.isBox && target.isBox ? sweepBoxes(moving, direction, distance, target, hit)
                                      : sweepRounded(moving, direction, distance, target, hit);
}

bool overlap(const ColliderShape& a, const ColliderShape& b) {
  ShapeHit hit;
  return sweepShape(a, {0, 0, 1}, 0, b, hit) && hit.overlapsAtStart;
}

}  // namespace engine
