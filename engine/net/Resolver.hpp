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
    std::string error;                 // when there are none
  };

  // Blocks for as long as the system likes and cannot be broken off: call it on a detached thread that shares nothing
  // but its result.
  static Answer resolve(const std::string& host);
  // A test answers in place of the system; an empty function gives the work back.
  static void replace(std::function<Answer(const std::string& host)> resolver);
};

}  // namespace engine
