#pragma once

#include <atomic>
#include <thread>

// Work on a thread of its own, asked for its end from the main thread: set the inputs, Start, call Update once a frame
// until it is true, take the results. Errors are results, too: ThreadFunction must not throw.
class ThreadedJob {
public:
  ThreadedJob() = default;
  ThreadedJob(const ThreadedJob&) = delete;
  virtual ~ThreadedJob();

  virtual void Start();
  // Asks the work to end early; it does so when it next looks at `aborted`.
  virtual void Abort() { aborted = true; }
  // True once the work is done, after OnFinished; then stop asking. With frames of a fixed length it waits for the end,
  // so that the same inputs give the same frames.
  virtual bool Update();
  bool IsDone() const { return m_IsDone; }

protected:
  // On the thread of the job.
  virtual void ThreadFunction() {}
  virtual void OnFinished() {}
  // Every subclass calls this first in its destructor: the work uses its members.
  void stop();

  std::atomic<bool> aborted = false;

private:
  std::atomic<bool> m_IsDone = false;
  std::thread m_Thread;
};
