/*
 * Runs work on a separate thread and passes its end to the main thread through an atomic flag that
 * Update polls.
 */
#include "game/framework/core/ThreadedJob.hpp"

#include "engine/time/Clocks.hpp"
#include "game/framework/core/Log.hpp"

#include <exception>

ThreadedJob::~ThreadedJob() { stop(); }

void ThreadedJob::Start() {
  m_Thread = std::thread([this] {
    try {
      ThreadFunction();
    } catch (const std::exception& exception) {
      Log::WriteException(exception);
    }
    // Also set after a caught exception, so Update can still finish the job.
    m_IsDone = true;
  });
}

bool ThreadedJob::Update() {
  if (engine::Clocks::isFixed() && m_Thread.joinable()) m_Thread.join();
  if (!m_IsDone) return false;
  OnFinished();
  return true;
}

void ThreadedJob::stop() {
  Abort();
  if (m_Thread.joinable()) m_Thread.join();
}
