#pragma once

#include <string>
#include <string_view>

namespace engine {

// Removes the first character from `text`, which must not be empty, and returns it. Bytes that are no valid UTF-8 give
// U+FFFD.
char32_t takeCharacter(std::string_view& text);
// Appends a character as UTF-8. A number that is no Unicode character is written as U+FFFD.
void appendUtf8(std::string& text, char32_t character);

}  // namespace engine
