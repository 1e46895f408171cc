#include "engine/net/ThreadGroup.hpp"

#include "engine/base/Log.hpp"

#include <sys/stat.h>

namespace engine {

void ThreadGroup::start(std::function<void()> work) {
  members_.remove_if([](Member& member) {
    if (member.done) member.thread.join();
    return !member.thread.joinable();
  });
  Member& member = members_.emplace_back();
  member.thread = std::thread([&done = member.done, work = std::move(work)]() mutable {
    try {
      work();
    } catch (...) {
      logCurrentException("a thread");
    }
    work = {};
    done = true;
  });
}

void ThreadGroup::join() {
  for (Member& member : members_)
    if (member.thread.joinable()) member.thread.join();
  members_.clear();
}

int ThreadGroup::countInProcess() {
  // The folder has a subfolder for each thread, besides "." and "..", and its link count tells how many. Listing the
  // folder would need a descriptor, and those may have run out as well.
  struct stat tasks {};
  return stat("/proc/self/task", &tasks) == 0 ? static_cast<int>(tasks.st_nlink) - 2 : 0;
}

}  // namespace engine
