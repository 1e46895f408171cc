#pragma once

#include <atomic>
#include <functional>
#include <list>
#include <thread>

namespace engine {

// Threads that nobody waits for while frames run. Their owner tells them to stop before this ends.
class ThreadGroup {
public:
  ~ThreadGroup() { join(); }

  // Throws std::system_error when there is no thread to be had. An exception that leaves `work` is logged.
  void start(std::function<void()> work);
  void join();
  // All threads of the program, for the report that there are no more; 0 when the system does not tell.
  static int countInProcess();

private:
  struct Member {
    std::thread thread;
    std::atomic<bool> done = false;
  };
  std::list<Member> members_;
};

}  // namespace engine
