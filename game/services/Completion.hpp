#pragma once

#include <atomic>
#include <mutex>
#include <utility>

namespace YModules {

// One answer of an outside service, given on any thread, for a routine that asks for it in every frame. Held in a
// shared_ptr, it also takes an answer that nobody waits for any more.
template <class T> class Completion {
public:
  // Does nothing while it holds an answer.
  void complete(T answer) {
    const std::scoped_lock lock(mutex);
    if (completed) return;
    value = std::move(answer);
    completed = true;
  }
  bool isCompleted() const { return completed; }
  // Once it is completed.
  const T& result() const { return value; }
  // Ready for the next answer.
  void reset() { completed = false; }

private:
  std::mutex mutex;
  std::atomic<bool> completed = false;
  T value{};
};

}  // namespace YModules
