/*
 * Files each collider as an entry in one bucket, chosen by its length along z and the z of its
 * centre. Adding or moving a collider only queues its proxy in moved_; placeMoved reads the shapes
 * and files the entries when a query or shapeOf next needs them. A proxy knows its bucket and
 * index, and the entry knows its proxy, so a change on one side must be written to the other.
 */
#include "engine/physics/BroadPhase.hpp"

#include <algorithm>
#include <cmath>
#include <utility>

namespace engine {

namespace {

constexpr double smallestCell = 4;    // metres
constexpr double ringLength = 16384;  // metres, for every ring but the last
constexpr double largestCell = 1024;  // whatever is larger lies in a ring of a single bucket
// Enough that running along a track allocates nothing.
constexpr std::size_t firstSpareBuckets = 128, usualBucketSize = 16;

// Widens bounds a little: they are single precision, and must enclose the exact shape.
Bounds widened(const Bounds& bounds) {
  // At 1000 metres the margin is 0.0001 + 0.001 = 0.0011, well above the spacing of floats there.
  const auto margin = [](float value) { return 1e-4f + std::abs(value) * 1e-6f; };
  const Vector3 low(margin(bounds.min.x), margin(bounds.min.y), margin(bounds.min.z));
  const Vector3 high(margin(bounds.max.x), margin(bounds.max.y), margin(bounds.max.z));
  return {bounds.min - low, bounds.max + high};
}

}  // namespace

BroadPhase& BroadPhase::instance() {
  // Never destroyed, because colliders may be destroyed after other static objects.
  static BroadPhase* const instance = new BroadPhase();
  return *instance;
}

BroadPhase::BroadPhase() {
  std::int32_t buckets = 0;
  const auto addRing = [&](double cellSize, std::int64_t cells) {
    rings_.push_back({cellSize, cells, buckets});
    buckets += static_cast<std::int32_t>(cells);
  };
  // Gives cells of 4, 16, 64, 256 and 1024 metres in rings of 4096, 1024, 256, 64 and 16 buckets.
  // The counts must stay powers of two, because bucketOf wraps with a bit mask.
  for (double size = smallestCell; size <= largestCell; size *= 4)
    addRing(size, static_cast<std::int64_t>(ringLength / size));
  addRing(ringLength, 1);
  buckets_.resize(static_cast<std::size_t>(buckets));
  spareBuckets_.resize(firstSpareBuckets);
  for (Bucket& bucket : spareBuckets_) bucket.reserve(usualBucketSize);
}

std::int64_t BroadPhase::Ring::cellAt(double z) const {
  const double cell = std::floor(z / cellSize);
  // Converting NaN or a huge double to an integer is undefined, hence the check and the clamp.
  return static_cast<std::int64_t>(std::isnan(cell) ? 0 : std::clamp(cell, -1e12, 1e12));
}

void BroadPhase::add(Collider& collider) {
  if (freeProxies_.empty()) {
    freeProxies_.push_back(static_cast<std::int32_t>(proxies_.size()));
    proxies_.emplace_back();
  }
  collider.proxy_ = freeProxies_.back();
  freeProxies_.pop_back();
  Proxy& proxy = proxies_[static_cast<std::size_t>(collider.proxy_)];
  proxy.collider = &collider;
  // The moved flag is left alone: a reused index may still be queued, and clearing the flag would
  // queue it twice.
  proxy.bucket = -1;
  markMoved(collider);
}

void BroadPhase::remove(Collider& collider) {
  const std::int32_t index = std::exchange(collider.proxy_, -1);
  Proxy& proxy = proxies_[static_cast<std::size_t>(index)];
  takeOut(proxy);
  proxy.collider = nullptr;
  // The index may still be in moved_. The next collider that gets the index uses that entry.
  freeProxies_.push_back(index);
}

void BroadPhase::markMoved(Collider& collider) {
  Proxy& proxy = proxies_[static_cast<std::size_t>(collider.proxy_)];
  if (std::exchange(proxy.moved, true)) return;
  moved_.push_back(collider.proxy_);
}

ColliderShape BroadPhase::shapeOf(const Collider& collider) {
  if (collider.proxy_ < 0) return collider.worldShape();
  refresh();
  return proxies_[static_cast<std::size_t>(collider.proxy_)].shape;
}

void BroadPhase::placeMoved() {
  for (const std::int32_t index : moved_) {
    Proxy& proxy = proxies_[static_cast<std::size_t>(index)];
    proxy.moved = false;
    if (proxy.collider) place(index);
  }
  moved_.clear();
}

void BroadPhase::place(std::int32_t index) {
  Proxy& proxy = proxies_[static_cast<std::size_t>(index)];
  proxy.shape = proxy.collider->worldShape();
  const Bounds bounds = widened(proxy.shape.bounds());
  const double length = static_cast<double>(bounds.max.z) - bounds.min.z;
  std::int32_t ringIndex = 0;
  // A length of 10 passes the ring of 4 and stops at 16. Queries widen their range by half a cell,
  // which suffices only if no collider is longer than its cell. The negated comparison sends a NaN
  // length to the last ring.
  while (ringIndex + 1 < static_cast<std::int32_t>(rings_.size()) &&
         !(length <= rings_[static_cast<std::size_t>(ringIndex)].cellSize))
    ++ringIndex;
  Ring& ring = rings_[static_cast<std::size_t>(ringIndex)];
  const std::int32_t bucketIndex = ring.bucketOf(ring.cellAt(proxy.shape.center.z));

  // Rings share no buckets, so the same bucket means the same ring too, and only the bounds need
  // an update.
  if (proxy.bucket == bucketIndex) {
    buckets_[static_cast<std::size_t>(bucketIndex)][static_cast<std::size_t>(proxy.index)].bounds = bounds;
    return;
  }
  takeOut(proxy);
  Bucket& bucket = buckets_[static_cast<std::size_t>(bucketIndex)];
  if (bucket.capacity() == 0 && !spareBuckets_.empty()) {
    bucket = std::move(spareBuckets_.back());
    spareBuckets_.pop_back();
  }
  proxy.bucket = bucketIndex;
  proxy.index = static_cast<std::int32_t>(bucket.size());
  proxy.ring = ringIndex;
  bucket.push_back({bounds, index});
  ++ring.colliders;
}

void BroadPhase::takeOut(Proxy& proxy) {
  if (proxy.bucket < 0) return;
  Bucket& bucket = buckets_[static_cast<std::size_t>(std::exchange(proxy.bucket, -1))];
  Entry& hole = bucket[static_cast<std::size_t>(proxy.index)];
  // The last entry fills the gap, and its proxy must learn the new index. Taking entry 0 out of
  // three moves entry 2 to place 0. If the entry is itself the last, both assignments change
  // nothing.
  hole = bucket.back();
  proxies_[static_cast<std::size_t>(hole.proxy)].index = proxy.index;
  bucket.pop_back();
  if (bucket.empty()) spareBuckets_.push_back(std::exchange(bucket, {}));
  --rings_[static_cast<std::size_t>(proxy.ring)].colliders;
}

}  // namespace engine
