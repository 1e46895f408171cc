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

// The replies that the session waits for. Any thread.
class CustomTimeoutList {
public:
  using Reason = CustomTimeout::Reason;

  void setCustomTimeout(float time, Reason reason);
  void clearCustomTimeout(Reason reason);
  // Those of this reason get their whole time again; false when there is none.
  bool restart(Reason reason);
  // Takes out what has expired with these seconds; true when there was one.
  bool checkForTimeouts(float elapsed);
  void Clear();

  // How often the configurations did not come in time.
  std::atomic<std::int32_t> requestClientConfigsDisconnections = 0;

private:
  std::mutex mutex;
  std::vector<CustomTimeout> customTimeoutList;
};

}  // namespace Network
