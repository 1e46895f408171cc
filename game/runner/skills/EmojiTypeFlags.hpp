#pragma once

#include "engine/base/Enum.hpp"

// The kinds of emojis that the audience shows, as bits.
ENUM(EmojiTypeFlags, std::int32_t, None, Like = 2, Fire = 4, Cool = 8, Heart = 16, Clap = 32, Any = -1)
