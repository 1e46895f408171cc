#pragma once

#include "engine/content/Archive.hpp"
#include "engine/scene/Ref.hpp"
#include "engine/time/Routine.hpp"

#include <cstdint>
#include <limits>
#include <memory>
#include <string>

namespace engine {
class Transform;
}

// The background load of one asset from an archive. All who request the same path share it. See AsyncLoadQueue.
class AsyncLoad {
public:
  enum class State : std::uint8_t { Queued, Running, Finished };

  AsyncLoad(std::string path, std::uint8_t cost) : path(std::move(path)), cost(cost) {}

  const std::string path;                           // path in the archive
  engine::AssetLoad request;                        // valid while the load is running
  engine::Asset<engine::AssetObject> asset;         // null until the load has finished, and if there is no such asset
  const engine::ClassInfo* typeOverride = nullptr;  // requested class; null: the class that fits the file
  State started = State::Queued;
  const std::uint8_t cost;      // counts towards the limits of the queue
  bool canTimeout = false;      // if set, a load that takes too long is given up instead of restarted
  std::uint8_t retryCount = 0;  // number of restarts
  bool allowNullAsset = false;  // if set, a missing asset is not an error
  // Milliseconds since the start of the load. When the load has finished, the number of the frame in which it did.
  std::int32_t frameDone = 0;
  static constexpr std::int32_t unwatched = std::numeric_limits<std::int32_t>::max();

  bool isDone() const { return started == State::Finished; }
  // The root of a loaded template. It is valid as long as this load exists, and at least until the next level loads.
  engine::Ref<engine::Transform> transform() const;
  // Returns null if the asset has another type.
  template <class T> engine::Asset<T> get() const { return engine::assetCast<T>(asset); }
};

using AsyncLoadPtr = std::shared_ptr<AsyncLoad>;

// Use it as `co_await loaded(load)`. It does not wait if the load has finished already or is null.
engine::Routine loaded(AsyncLoadPtr load);
