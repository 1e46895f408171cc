#pragma once

#include <string>

// Texts of any kind one after the other; + takes no string_view.
template <class... Texts> std::string joined(const Texts&... texts) {
  std::string text;
  (text.append(texts), ...);
  return text;
}
