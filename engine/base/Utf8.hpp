#pragma once

#include <string>
#include <string_view>

namespace engine {

// Takes one character off the front of a text that is not empty. What cannot be decoded becomes U+FFFD.
char32_t takeCharacter(std::string_view& text);
// So does what is no character.
void appendUtf8(std::string& text, char32_t character);

}  // namespace engine
