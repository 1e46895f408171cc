#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>

// Helpers for reading texts piece by piece; any thread. Slices point into the text that they were cut from.
namespace stringExtensions {

inline std::int32_t CountMatch(std::string_view text, char character) {
  return static_cast<std::int32_t>(std::ranges::count(text, character));
}
inline bool ContainsChar(std::string_view text, char character) { return text.find(character) != text.npos; }

// Only a to z change, whatever the locale.
inline std::string ToUpper(std::string_view text) {
  std::string upper(text);
  for (char& c : upper)
    if (c >= 'a' && c <= 'z') c = static_cast<char>(c - 'a' + 'A');
  return upper;
}

// Without the white space at both ends.
inline std::string_view Trim(std::string_view text) {
  constexpr std::string_view space = " \t\r\n";
  text.remove_prefix(std::min(text.find_first_not_of(space), text.size()));
  return text.substr(0, text.find_last_not_of(space) + 1);
}

// What follows the first `clipChar`; empty without one.
std::string_view ClipFromStart(std::string_view text, char clipChar);
// What precedes or follows the last `clipChar`, which is looked for from `offset` characters before the end down to the
// third character. Without one the first gives an empty text, the second all of it.
std::string_view ClipFromEnd(std::string_view text, char clipChar, std::size_t offset = 1);
std::string_view ReadFromEndUntil(std::string_view text, char clipChar, std::size_t offset = 1);
// A text that is nothing but the prefix keeps it.
inline std::string_view RemovePrefix(std::string_view text, std::string_view prefix) {
  return text.size() > prefix.size() && text.starts_with(prefix) ? text.substr(prefix.size()) : text;
}

// For log lines: 'text', or null for a text that is none (a default-made one).
std::string& AppendQuoted(std::string& builder, std::string_view text);
inline std::string ToStringQuoted(std::string_view text) {
  std::string quoted;
  return AppendQuoted(quoted, text);
}

// Calls back with each segment between separators. A separator at the end has no empty segment behind it.
template <class DSplitCallback> void ForEachSplit(std::string_view text, char splitChar, DSplitCallback&& callback) {
  while (!text.empty()) {
    const std::size_t end = std::min(text.find(splitChar), text.size());
    callback(text.substr(0, end));
    text.remove_prefix(std::min(end + 1, text.size()));
  }
}

}  // namespace stringExtensions
