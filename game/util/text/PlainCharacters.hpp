#pragma once

// Letters, numbers, punctuation and currency signs of the basic plane: what a name may consist of. Not blanks, marks,
// symbols or emojis.
bool isPlainCharacter(char32_t character);
