/*
 * Keeps countdowns, each with a reason, behind one mutex. A caller sets one when it starts to wait
 * and clears it when the answer comes; `checkForTimeouts` lowers them by the elapsed time and
 * removes those that ran out.
 */
#include "game/net/session/CustomTimeoutList.hpp"

#include "game/framework/core/Log.hpp"
#include "game/util/text/ValueText.hpp"

namespace Network {

void CustomTimeoutList::setCustomTimeout(float time, Reason reason) {
  if (time <= 0 || reason <= Reason::None || reason >= Reason::MAX)
    return Log::WriteError("bad input " + toText(time) + " reason " + engine::nameOf(reason));
  const std::scoped_lock lock(mutex);
  // An entry with the same reason is not replaced; clearing and restarting act on all entries of a
  // reason.
  customTimeoutList.push_back({time, time, reason});
}

void CustomTimeoutList::clearCustomTimeout(Reason reason) {
  const std::scoped_lock lock(mutex);
  std::erase_if(customTimeoutList, [reason](const CustomTimeout& timeout) { return timeout.reason == reason; });
}

bool CustomTimeoutList::restart(Reason reason) {
  const std::scoped_lock lock(mutex);
  bool found = false;
  for (CustomTimeout& timeout : customTimeoutList) {
    if (timeout.reason != reason) continue;
    timeout.timeLeft = timeout.originalTime;
    found = true;
  }
  return found;
}

bool CustomTimeoutList::checkForTimeouts(float elapsed) {
  const std::scoped_lock lock(mutex);
  for (CustomTimeout& timeout : customTimeoutList) {
    timeout.timeLeft -= elapsed;
    // Must count before the erase below removes the entry.
    if (timeout.timeLeft <= 0 && timeout.reason == Reason::RequestClientConfigs) ++requestClientConfigsDisconnections;
  }
  // A countdown of 5 checked with 2 each time goes 3, 1, -1, so the third call returns true.
  return std::erase_if(customTimeoutList, [](const CustomTimeout& timeout) { return timeout.timeLeft <= 0; }) > 0;
}

void CustomTimeoutList::Clear() {
  const std::scoped_lock lock(mutex);
  customTimeoutList.clear();
}

}  // namespace Network
