/*
 * Opens one archive in steps and passes its assets through a queue. A request is appended as
 * Queued, EndOfFrameStep turns it into Running, and FrameStep or a timeout makes it Finished.
 * countOngoing holds the summed costs of running loads and decides whether more may start. The
 * archive must be open before the default startRequest runs, because that uses myBundle unchecked.
 */
#include "game/framework/resources/AsyncLoadQueue.hpp"

#include "engine/app/Application.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"

AsyncLoadPtr AsyncLoadQueue::GetAsyncLoad(const std::string& path, std::uint8_t cost, bool allowCache) {
  // A known path returns the existing load even if allowCache is false; the flag only decides
  // whether a new load is remembered.
  if (const auto known = asyncLoadCache.find(path); known != asyncLoadCache.end()) return known->second;
  const auto load = std::make_shared<AsyncLoad>(path, cost);
  listLoads.push_back(load);
  if (allowCache) asyncLoadCache[path] = load;
  return load;
}

bool AsyncLoadQueue::AllDone(std::int32_t& listLoadsCount, std::int32_t& ongoingCount) const {
  listLoadsCount = static_cast<std::int32_t>(listLoads.size());
  ongoingCount = countOngoing;
  return listLoads.empty() && countOngoing == 0;
}

// The first request for a new version only copies the archive to the cache. A second one opens it from there.
void AsyncLoadQueue::Startup() {
  if (myBundle) return;
  if (myBundleRequest) {
    if (!myBundleRequest.done()) return;
    myBundle = myBundleRequest.archive();
    myBundleRequest = {};
    if (!myBundle) {
      Log::WriteError("Failed to load assetBundle " + bundleName);
      MainBase::instance->ShowStorageFailed();
    } else if (!cached) {
      myBundle.reset();
      cached = true;
      // Lets the next call open the archive again, this time from the cache. After a failure the
      // flag stays set, so there is no second attempt.
      loadAttempted = false;
    }
  } else if (!loadAttempted) {
    loadAttempted = true;
    myBundleRequest = engine::Archive::openAsync(engine::System::packagedDataFolder() / bundleName, &bundleHash);
  }
}

// --- the frame

void AsyncLoadQueue::FrameStep() {
  for (const AsyncLoadPtr& load : listLoads) {
    if (load->isDone()) continue;
    // The first unfinished load holds back all later ones, even if their requests are done. The
    // list is therefore emptied only once everything in it has finished.
    if (load->started == AsyncLoad::State::Queued || !requestDone(*load)) return;
    finish(*load);
  }
  listLoads.clear();
  countOngoing = 0;
}

void AsyncLoadQueue::finish(AsyncLoad& load) {
  // This must precede the change of frameDone below, which until then holds milliseconds or the
  // unwatched mark.
  if (load.retryCount > 0 || load.frameDone == AsyncLoad::unwatched) MainBase::instance->StuckAsyncLoadFinished();
  const float progress = load.request.progress();
  load.asset = load.request.asset();
  load.request = {};
  load.started = AsyncLoad::State::Finished;
  load.frameDone = Log::FrameCount;
  countOngoing -= load.cost;
  if (!load.asset && !load.allowNullAsset)
    Log::WriteError("Asset is null " + load.path + " progress " + std::to_string(progress) + " retry " +
                    std::to_string(load.retryCount));
}

void AsyncLoadQueue::EndOfFrameStep() {
  // Decided once for the whole pass, so cost freed by a timeout below lets new loads start only in
  // a later frame.
  const bool full = countOngoing >= static_cast<std::int32_t>(listLoads.size()) || countOngoing >= maxSimultaneous;
  std::int32_t startedNow = 0;
  for (const AsyncLoadPtr& load : listLoads) {
    if (load->started == AsyncLoad::State::Running) {
      countOngoing -= CheckAsyncLoadTimeout(*load);
    } else if (load->started == AsyncLoad::State::Queued && !full) {
      start(*load);
      startedNow += load->cost;
      // With costs of 2, the sums are 2, 4 and 6, so the third load reaches the limit of 5 and is
      // the last one started in this pass.
      if (countOngoing >= maxSimultaneous || startedNow >= maxPerFrame) return;
    }
  }
}

void AsyncLoadQueue::start(AsyncLoad& load) {
  load.started = AsyncLoad::State::Running;
  startRequest(load);
  countOngoing += load.cost;
}

void AsyncLoadQueue::startRequest(AsyncLoad& load) {
  const engine::ClassInfo& type = load.typeOverride ? *load.typeOverride : engine::classInfo<engine::AssetObject>();
  load.request = myBundle->loadAsync(load.path, type);
}

std::int32_t AsyncLoadQueue::CheckAsyncLoadTimeout(AsyncLoad& load) {
  if (load.frameDone == AsyncLoad::unwatched) return 0;
  load.frameDone += MainBase::unscaledDeltaTimeMillis;
  if (load.frameDone < maxLoadTimeMillis) return 0;

  const std::string progress = load.request ? std::to_string(load.request.progress()) : "NaN";
  if (load.canTimeout) {
    Log::WriteError("AsyncLoad timeout " + load.path + " progress " + progress);
    load.request = {};
    load.started = AsyncLoad::State::Finished;
    load.frameDone = Log::FrameCount;
    return load.cost;
  }
  Log::WriteError(
      "AsyncLoad stuck " + load.path + " progress " + progress + " retry " + std::to_string(load.retryCount));
  if (load.retryCount == 0) MainBase::instance->AsyncLoadStuck();
  if (load.retryCount < 2 && load.request) {
    startRequest(load);
    load.frameDone = 0;
    ++load.retryCount;
  } else {
    // After two restarts, or without a request to restart, the load is no longer timed but may
    // still finish.
    load.frameDone = AsyncLoad::unwatched;
  }
  return 0;
}
