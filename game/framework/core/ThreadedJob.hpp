#pragma once

#include <atomic>
#include <thread>

// Work on a thread of its own. On the main thread, set the inputs, call Start, call Update once per frame until it
// returns true, and take the results. ThreadFunction must not throw, so errors are part of the results.
class ThreadedJob {
public:
  ThreadedJob() = default;
  ThreadedJob(const ThreadedJob&) = delete;
  virtual ~ThreadedJob();

  virtual void Start();
  // Asks the work to end early. It ends when it next checks `aborted`.
  virtual void Abort() { aborted = true; }
  // Returns true when the work is done, after calling OnFinished; do not call it again afterwards. With frames of a
  // fixed length it waits for the thread, so that the same inputs give the same frames.
  virtual bool Update();
  bool IsDone() const { return m_IsDone; }

protected:
  // Runs on the thread of the job.
  virtual void ThreadFunction() {}
  virtual void OnFinished() {}
  // Every subclass must call this first in its destructor, because the thread uses its members.
  void stop();

  std::atomic<bool> aborted = false;

private:
  std::atomic<bool> m_IsDone = false;
  std::thread m_Thread;
};
