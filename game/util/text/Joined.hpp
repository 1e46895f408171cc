#pragma once

#include <string>

// Joins texts of any type. Operator + does not accept a string_view.
template <class... Texts> std::string joined(const Texts&... texts) {
  std::string text;
  (text.append(texts), ...);
  return text;
}
