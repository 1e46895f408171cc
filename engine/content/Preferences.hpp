#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

// Small values by key. In memory at once; on disk at flush, pause and quit, where the file is replaced as a whole.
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
};

}  // namespace engine
