#pragma once

#include "engine/physics/Collider.hpp"
#include "engine/physics/ColliderShape.hpp"

#include <cstdint>
#include <vector>

namespace engine {

// Knows every collider that can be hit. A track is long and narrow, so colliders lie in rings of buckets along z, one
// ring for each size of collider; a question looks only into the buckets around it, however long the track is.
class BroadPhase {
public:
  static BroadPhase& instance();

  void add(Collider& collider);
  void remove(Collider& collider);
  // Its shape is read again before the next question.
  void markMoved(Collider& collider);
  const ColliderShape& shapeOf(const Collider& collider);

  // Calls visit(collider, shape) for each whose bounds meet these until it returns false.
  template <class Visit> void visit(const Bounds& bounds, const Visit& visit) {
    refresh();
    for (const Ring& ring : rings_) {
      if (ring.colliders == 0) continue;
      std::int64_t first = ring.cellAt(bounds.min.z - ring.cellSize * 0.5);
      const std::int64_t last = ring.cellAt(bounds.max.z + ring.cellSize * 0.5);
      // Once around is everything.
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
    std::int32_t bucket = -1;  // none until its shape has been read
    std::int32_t index = 0;
    std::int32_t ring = 0;
    bool moved = false;
    ColliderShape shape;
  };

  // Colliders up to the size of a cell, each in the bucket of the cell around its centre. Cells that lie a whole ring
  // apart share a bucket, which costs little and spares a search.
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
