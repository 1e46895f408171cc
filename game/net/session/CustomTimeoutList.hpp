#pragma once

#include "engine/base/Enum.hpp"

#include <atomic>
#include <cstdint>
#include <mutex>
#include <vector>

namespace Network {

struct CustomTimeout {
  // clang-format off
  ENUM_IN_CLASS(Reason, std::int32_t,
                None, WaitNetworkVersionReply, RequestPuzzle, TryLogin, TryRegister, RequestClientConfigs, PromoCode, MAX)
  // clang-format on

  float originalTime = 0;  // seconds
  float timeLeft = 0;
  Reason reason{};
};

// The time limits of the replies that the session waits for. Callable from any thread.
class CustomTimeoutList {
public:
  using Reason = CustomTimeout::Reason;

  void setCustomTimeout(float time, Reason reason);
  void clearCustomTimeout(Reason reason);
  // Gives all timeouts of this `reason` their whole time again. Returns false if there are none.
  bool restart(Reason reason);
  // Lets `elapsed` seconds pass and removes the expired timeouts. Returns true if there were any.
  bool checkForTimeouts(float elapsed);
  void Clear();

  // The number of times that the configurations did not arrive in time.
  std::atomic<std::int32_t> requestClientConfigsDisconnections = 0;

private:
  std::mutex mutex;
  std::vector<CustomTimeout> customTimeoutList;
};

}  // namespace Network
