#pragma once

#include "game/framework/resources/AsyncLoad.hpp"

#include <unordered_map>
#include <vector>

// The loads from one archive. Late in each frame it starts some of them, and early in a later frame it finishes them,
// strictly in the order of the queue. A load that takes too long is restarted, at most twice.
class AsyncLoadQueue {
public:
  static constexpr std::int32_t MaxSimultaneousDefault = 15;
  static constexpr std::int32_t maxPerFrame = 5;
  static constexpr std::int32_t maxLoadTimeMillis = 5000;

  explicit AsyncLoadQueue(std::string bundleName) : bundleName(std::move(bundleName)) {}
  virtual ~AsyncLoadQueue() = default;

  // Returns the existing load for this path, finished or not, or adds a new one to the queue.
  AsyncLoadPtr GetAsyncLoad(const std::string& path, std::uint8_t cost, bool allowCache);
  // Forgets which paths were requested. Loads in the queue continue.
  void ClearCache() { asyncLoadCache.clear(); }
  // True if no load is waiting or running. The parameters return the numbers, for error messages.
  bool AllDone(std::int32_t& listLoadsCount, std::int32_t& ongoingCount) const;

  // Does one step of opening the archive. If that fails, shows the dialog that ends the game.
  void Startup();

  void FrameStep();       // call it early in the frame: finishes loads
  void EndOfFrameStep();  // call it late in the frame: starts loads, and checks for those that take too long

  // The sum of the costs of running loads. A load that exceeds the limit is still started.
  std::int32_t maxSimultaneous = MaxSimultaneousDefault;
  std::int32_t countOngoing = 0;

  const std::string bundleName;
  engine::ContentHash bundleHash{};
  bool cached = false;  // this version of the archive is in the cache
  std::shared_ptr<engine::Archive> myBundle;

protected:
  // Must set `load.request`.
  virtual void startRequest(AsyncLoad& load);
  virtual bool requestDone(const AsyncLoad& load) const { return load.request && load.request.done(); }

private:
  void start(AsyncLoad& load);
  void finish(AsyncLoad& load);
  // Returns the cost of the load if it was given up, otherwise 0.
  std::int32_t CheckAsyncLoadTimeout(AsyncLoad& load);

  std::vector<AsyncLoadPtr> listLoads;
  std::unordered_map<std::string, AsyncLoadPtr> asyncLoadCache;
  engine::ArchiveRequest myBundleRequest;
  bool loadAttempted = false;
};
