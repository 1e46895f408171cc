#include "game/framework/core/ThreadedJob.hpp"

#include "engine/time/Clocks.hpp"
#include "game/framework/core/Log.hpp"

#include <exception>

ThreadedJob::~ThreadedJob() { stop(); }

void ThreadedJob::Start() {
  thread = std::thread([this] {
    try {
      ThreadFunction();
    } catch (const std::exception& exception) {
      Log::WriteException(exception);
    }
    done = true;
  });
}

bool ThreadedJob::Update() {
  if (engine::Clocks::isFixed() && thread.joinable()) thread.join();
  if (!done) return false;
  OnFinished();
  return true;
}

void ThreadedJob::stop() {
  Abort();
  if (thread.joinable()) thread.join();
}
