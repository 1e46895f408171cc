#pragma once

// Returns true for the characters that a name may have: letters, numbers, punctuation and currency signs of the basic
// plane. Returns false for blanks, marks, symbols and emojis.
bool isPlainCharacter(char32_t character);
