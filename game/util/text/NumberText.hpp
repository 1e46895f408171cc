/*
 * Pads or groups the digits that std::to_string yields.
 */
#pragma once

#include <cstdint>
#include <string>

// Formats numbers as the screens show them.
namespace NumberText {

// "07"
inline std::string twoDigits(std::int64_t number) {
  return (number >= 0 && number < 10 ? "0" : "") + std::to_string(number);
}

// "1,234,567"
inline std::string grouped(std::int64_t number) {
  std::string text = std::to_string(number);
  const std::size_t sign = number < 0;
  // 1234567 gets a comma at 4, then at 1. -123 gets none, since 4 > 1 + 3 fails.
  for (std::size_t end = text.size(); end > sign + 3;) text.insert(end -= 3, 1, ',');
  return text;
}

}  // namespace NumberText
