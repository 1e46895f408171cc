#pragma once

#include "engine/net/IpAddress.hpp"

#include <functional>
#include <string>
#include <vector>

namespace engine {

// Finds the addresses of a host name. Any thread.
class Resolver {
public:
  struct Answer {
    std::vector<IpAddress> addresses;  // each once, in the system's order
    std::string error;                 // the reason if there are no addresses
  };

  // Blocks for as long as the system needs, and cannot be cancelled. Call it on a detached thread that shares nothing
  // but the result.
  static Answer resolve(const std::string& host);
  // Lets a test answer in place of the system. An empty function makes the system answer again.
  static void replace(std::function<Answer(const std::string& host)> resolver);
};

}  // namespace engine
