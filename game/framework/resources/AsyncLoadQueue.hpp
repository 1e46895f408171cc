#pragma once

#include "game/framework/resources/AsyncLoad.hpp"

#include <unordered_map>
#include <vector>

// The loads from one archive. It starts a few of them late in every frame and finishes them early in a later one,
// strictly in the order in which they were queued; one that takes too long is started again, at most twice.
class AsyncLoadQueue {
public:
  static constexpr std::int32_t MaxSimultaneousDefault = 15;
  static constexpr std::int32_t maxPerFrame = 5;
  static constexpr std::int32_t maxLoadTimeMillis = 5000;

  explicit AsyncLoadQueue(std::string bundleName) : bundleName(std::move(bundleName)) {}
  virtual ~AsyncLoadQueue() = default;

  // The known one for this path, finished or not, else a new one at the end of the queue.
  AsyncLoadPtr GetAsyncLoad(const std::string& path, std::uint8_t cost, bool allowCache);
  // Forgets the paths; what is queued goes on.
  void ClearCache() { asyncLoadCache.clear(); }
  // Nothing waits or runs. The counts are for the report of who waits too long.
  bool AllDone(std::int32_t& listLoadsCount, std::int32_t& ongoingCount) const;

  // One step of opening the archive; an archive that cannot be opened is reported with the dialog that ends the game.
  void Startup();

  void FrameStep();       // early in the frame: finishes
  void EndOfFrameStep();  // late in the frame: starts, and looks after the running ones

  // Units of cost; the load that reaches a limit is still started.
  std::int32_t maxSimultaneous = MaxSimultaneousDefault;
  std::int32_t countOngoing = 0;

  const std::string bundleName;
  engine::ContentHash bundleHash{};
  bool cached = false;  // this version of the archive is at hand
  std::shared_ptr<engine::Archive> myBundle;

protected:
  // Sets the load's request.
  virtual void startRequest(AsyncLoad& load);
  virtual bool requestDone(const AsyncLoad& load) const { return load.request && load.request.done(); }

private:
  void start(AsyncLoad& load);
  void finish(AsyncLoad& load);
  // The cost that a load gives back by being given up.
  std::int32_t CheckAsyncLoadTimeout(AsyncLoad& load);

  std::vector<AsyncLoadPtr> listLoads;
  std::unordered_map<std::string, AsyncLoadPtr> asyncLoadCache;
  engine::ArchiveRequest myBundleRequest;
  bool loadAttempted = false;
};
