/*
 * Cuts texts at a separator and quotes them for logs. The two functions that search from the end
 * share findFromEnd, so they agree on the place of the cut.
 */
#include "game/util/text/StringExtensions.hpp"

namespace stringExtensions {

// Returns the position of the last `clipChar`, or npos.
static std::size_t findFromEnd(std::string_view text, char clipChar, std::size_t offset) {
  // Without this test the unsigned subtraction below would wrap around.
  if (text.size() < offset) return text.npos;
  // In "ab/c/", an offset of 1 finds the slash at 4, an offset of 2 the one at 2.
  const std::size_t found = text.rfind(clipChar, text.size() - offset);
  return found != text.npos && found >= 2 ? found : text.npos;
}

std::string_view ClipFromStart(std::string_view text, char clipChar) {
  const std::size_t found = text.find(clipChar);
  return found == text.npos ? std::string_view() : text.substr(found + 1);
}

std::string_view ClipFromEnd(std::string_view text, char clipChar, std::size_t offset) {
  const std::size_t found = findFromEnd(text, clipChar, offset);
  return found == text.npos ? std::string_view() : text.substr(0, found);
}

std::string_view ReadFromEndUntil(std::string_view text, char clipChar, std::size_t offset) {
  const std::size_t found = findFromEnd(text, clipChar, offset);
  return found == text.npos ? text : text.substr(found + 1);
}

std::string& AppendQuoted(std::string& builder, std::string_view text) {
  if (!text.data()) return builder.append("null");
  return builder.append("'").append(text).append("'");
}

}  // namespace stringExtensions
