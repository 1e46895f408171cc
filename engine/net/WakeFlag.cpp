/*
 * Pairs an atomic flag, for quick checks, with an eventfd that poll can wait on; set raises both
 * and reset clears both.
 */
#include "engine/net/WakeFlag.hpp"

#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>
#include <system_error>

namespace engine {

WakeFlag::WakeFlag() : descriptor_(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)) {
  if (descriptor_ < 0) throw std::system_error(errno, std::generic_category(), "eventfd");
}

WakeFlag::~WakeFlag() { close(descriptor_); }

void WakeFlag::set() {
  isSet_ = true;
  eventfd_write(descriptor_, 1);
}

void WakeFlag::reset() {
  eventfd_t count;
  // Drained before the flag is cleared, so that a set in between leaves the descriptor readable.
  eventfd_read(descriptor_, &count);
  isSet_ = false;
}

bool WakeFlag::wait(int milliseconds) const {
  pollfd own{descriptor_, POLLIN};
  return isSet() || (milliseconds > 0 && poll(&own, 1, milliseconds) > 0);
}

}  // namespace engine
