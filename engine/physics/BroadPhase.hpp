#pragma once

#include "engine/physics/Collider.hpp"
#include "engine/physics/ColliderShape.hpp"

#include <cstdint>
#include <vector>

namespace engine {

// Finds the colliders near a place quickly. A track is long and narrow, so colliders are sorted into buckets along z.
// The buckets form rings, one for each size of collider. A query looks only into the buckets around it, however long
// the track is.
class BroadPhase {
public:
  static BroadPhase& instance();

  void add(Collider& collider);
  void remove(Collider& collider);
  // The collider's shape is read again before the next query.
  void markMoved(Collider& collider);
  // Also works for a collider that no query can hit.
  ColliderShape shapeOf(const Collider& collider);

  // Calls visit(collider, shape) for each collider whose bounds overlap `bounds`, until `visit` returns false.
  template <class Visit> void visit(const Bounds& bounds, const Visit& visit) {
    refresh();
    for (const Ring& ring : rings_) {
      if (ring.colliders == 0) continue;
      std::int64_t first = ring.cellAt(bounds.min.z - ring.cellSize * 0.5);
      const std::int64_t last = ring.cellAt(bounds.max.z + ring.cellSize * 0.5);
      // One round of the ring covers all its buckets.
      if (last - first >= ring.cells) first = last - ring.cells + 1;
      for (std::int64_t cell = first; cell <= last; ++cell)
        for (const Entry& entry : buckets_[ring.bucketOf(cell)])
          if (entry.bounds.overlaps(bounds)) {
            const Proxy& proxy = proxies_[static_cast<std::size_t>(entry.proxy)];
            if (!visit(*proxy.collider, proxy.shape)) return;
          }
    }
  }

private:
  struct Entry {
    Bounds bounds;
    std::int32_t proxy;
  };
  using Bucket = std::vector<Entry>;

  struct Proxy {
    Collider* collider = nullptr;
    std::int32_t bucket = -1;  // -1 until its shape has been read
    std::int32_t index = 0;
    std::int32_t ring = 0;
    bool moved = false;
    ColliderShape shape;
  };

  // Holds colliders up to the size of a cell, each in the bucket of the cell that contains its centre. Cells that are a
  // whole ring apart share a bucket; comparing the bounds tells their colliders apart.
  struct Ring {
    double cellSize;
    std::int64_t cells;  // a power of two
    std::int32_t firstBucket;
    int colliders = 0;

    std::int64_t cellAt(double z) const;
    std::int32_t bucketOf(std::int64_t cell) const {
      return firstBucket + static_cast<std::int32_t>(cell & (cells - 1));
    }
  };

  BroadPhase();
  void refresh() {
    if (!moved_.empty()) placeMoved();
  }
  void placeMoved();
  void place(std::int32_t index);
  void takeOut(Proxy& proxy);

  std::vector<Ring> rings_;
  std::vector<Bucket> buckets_;
  std::vector<Bucket> spareBuckets_;  // the memory of buckets that became empty
  std::vector<Proxy> proxies_;
  std::vector<std::int32_t> freeProxies_;
  std::vector<std::int32_t> moved_;
};

}  // namespace engine
