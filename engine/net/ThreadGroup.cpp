#include "engine/net/ThreadGroup.hpp"

#include "engine/base/Log.hpp"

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

}  // namespace engine
