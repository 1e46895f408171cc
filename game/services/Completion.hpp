#pragma once

#include <atomic>
#include <mutex>
#include <utility>

namespace YModules {

// Passes one answer of an outside service, given on any thread, to a routine that checks for it each frame. Hold it in
// a shared_ptr: a late answer then does no harm when nobody waits for it any more.
template <class T> class Completion {
public:
  // Does nothing if there is an answer already.
  void complete(T answer) {
    const std::scoped_lock lock(mutex);
    if (completed) return;
    value = std::move(answer);
    completed = true;
  }
  bool isCompleted() const { return completed; }
  // Valid only while `isCompleted` returns true.
  const T& result() const { return value; }
  // Makes room for the next answer.
  void reset() { completed = false; }

private:
  std::mutex mutex;
  std::atomic<bool> completed = false;
  T value{};
};

}  // namespace YModules
