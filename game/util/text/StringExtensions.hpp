#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>

// Helpers for reading texts piece by piece. Callable from any thread. A returned string_view points into the argument.
namespace stringExtensions {

inline std::int32_t CountMatch(std::string_view text, char character) {
  return static_cast<std::int32_t>(std::ranges::count(text, character));
}
inline bool ContainsChar(std::string_view text, char character) { return text.find(character) != text.npos; }

// Changes only a to z, whatever the locale.
inline std::string ToUpper(std::string_view text) {
  std::string upper(text);
  for (char& c : upper)
    if (c >= 'a' && c <= 'z') c = static_cast<char>(c - 'a' + 'A');
  return upper;
}

// Removes the white space at both ends.
inline std::string_view Trim(std::string_view text) {
  constexpr std::string_view space = " \t\r\n";
  text.remove_prefix(std::min(text.find_first_not_of(space), text.size()));
  return text.substr(0, text.find_last_not_of(space) + 1);
}

// Returns the text behind the first `clipChar`; empty if there is none.
std::string_view ClipFromStart(std::string_view text, char clipChar);
// Return the text before or behind the last `clipChar`. The search begins `offset` characters before the end, and
// leaves out the first two characters. If there is none, the first function returns an empty text, the second the whole
// text.
std::string_view ClipFromEnd(std::string_view text, char clipChar, std::size_t offset = 1);
std::string_view ReadFromEndUntil(std::string_view text, char clipChar, std::size_t offset = 1);
// Returns a text that equals the prefix unchanged.
inline std::string_view RemovePrefix(std::string_view text, std::string_view prefix) {
  return text.size() > prefix.size() && text.starts_with(prefix) ? text.substr(prefix.size()) : text;
}

// For log lines: the text in single quotes, or null for a default-constructed string_view.
std::string& AppendQuoted(std::string& builder, std::string_view text);
inline std::string ToStringQuoted(std::string_view text) {
  std::string quoted;
  return AppendQuoted(quoted, text);
}

// Calls `callback` for each part between separators. A separator at the end is not followed by an empty part.
template <class DSplitCallback> void ForEachSplit(std::string_view text, char splitChar, DSplitCallback&& callback) {
  while (!text.empty()) {
    const std::size_t end = std::min(text.find(splitChar), text.size());
    callback(text.substr(0, end));
    text.remove_prefix(std::min(end + 1, text.size()));
  }
}

}  // namespace stringExtensions
