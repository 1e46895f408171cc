#pragma once

#include <atomic>
#include <functional>
#include <list>
#include <thread>

namespace engine {

// Threads that run beside the frames. Their owner must tell them to stop before it destroys the group, which waits for
// them.
class ThreadGroup {
public:
  ~ThreadGroup() { join(); }

  // Throws std::system_error if the system has no more threads. An exception that leaves `work` is logged.
  void start(std::function<void()> work);
  void join();
  // The number of threads in the whole program, for the report that there are no more. Returns 0 if the system does not
  // tell.
  static int countInProcess();

private:
  struct Member {
    std::thread thread;
    std::atomic<bool> done = false;
  };
  std::list<Member> members_;
};

}  // namespace engine
