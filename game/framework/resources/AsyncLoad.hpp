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

// One asset that is being loaded from an archive, shared by all who have asked for it. See AsyncLoadQueue.
class AsyncLoad {
public:
  enum class State : std::uint8_t { Queued, Running, Finished };

  AsyncLoad(std::string path, std::uint8_t cost) : path(std::move(path)), cost(cost) {}

  const std::string path;                           // in the archive
  engine::AssetLoad request;                        // while it runs
  engine::Asset<engine::AssetObject> asset;         // none until it has finished, or when there is nothing
  const engine::ClassInfo* typeOverride = nullptr;  // what is asked for; none: whatever the file becomes
  State started = State::Queued;
  const std::uint8_t cost;      // what it takes of the queue's limits
  bool canTimeout = false;      // given up when it takes too long, instead of started again
  std::uint8_t retryCount = 0;  // how often it was started again
  bool allowNullAsset = false;  // not worth an error
  // Milliseconds since it was started; once it has finished, the number of that frame.
  std::int32_t frameDone = 0;
  static constexpr std::int32_t unwatched = std::numeric_limits<std::int32_t>::max();

  bool isDone() const { return started == State::Finished; }
  // The root of a loaded template: good as long as this load is kept, and at least until the next level loads.
  engine::Ref<engine::Transform> transform() const;
  // None when it is of another type.
  template <class T> engine::Asset<T> get() const { return engine::assetCast<T>(asset); }
};

using AsyncLoadPtr = std::shared_ptr<AsyncLoad>;

// `co_await loaded(load)`: costs no frame when it has finished already, or is none.
engine::Routine loaded(AsyncLoadPtr load);
