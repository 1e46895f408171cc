#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

// Small values by key. In memory at once; on disk at the end of a frame that changed them, at flush, pause and quit.
// The file is replaced as a whole, so what one frame has set is kept or lost together.
class Preferences {
public:
  static std::int32_t getInt(std::string_view key, std::int32_t missing = 0);
  static void setInt(std::string_view key, std::int32_t value);
  static float getFloat(std::string_view key, float missing = 0);
  static void setFloat(std::string_view key, float value);
  static std::string getText(std::string_view key, std::string_view missing = {});
  static void setText(std::string_view key, std::string_view value);
  static bool has(std::string_view key);
  static void remove(std::string_view key);
  static void clear();
  // False when the file could not be written; the old one is whole then.
  static bool flush();
  // The last attempt to write them failed.
  static bool writingFailed();

  // For the application. What could not be written is tried again with the next change, not in every frame.
  static void endFrame();
};

}  // namespace engine
