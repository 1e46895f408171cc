#pragma once

#include <cstdint>
#include <string>

namespace engine {

// Two digits, in lower case.
inline void appendHex(std::string& to, std::uint8_t byte) {
  constexpr char digits[] = "0123456789abcdef";
  to += digits[byte >> 4];
  to += digits[byte & 15];
}

}  // namespace engine
