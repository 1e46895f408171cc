#pragma once

#include "engine/base/Fields.hpp"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Small values by key. In memory at once; on disk at the end of a frame that changed them, at flush, pause and quit.
// The file is replaced as a whole, so what one frame has set is kept or lost together.
//
// The file before the last save stays beside it as `preferences.json.previous` and stands in for a damaged one. What is
// damaged is kept as `preferences.json.kept-1`, -2 and so on.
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
  // What was set since is not on disk: the last write failed, or the file could not be read at the start. In the second
  // case nothing is written until the program ends, for the file may be whole.
  static bool writingFailed();

  // The record that the text of this key holds as JSON. One that is damaged is taken from the previous file. None when
  // nothing is stored or neither can be read.
  template <Described T> static std::optional<T> getRecord(std::string_view key);
  // Takes the value from the previous file, if that has one.
  static void restore(std::string_view key);
  // Empties a text that nobody can read, after a copy of the whole file has been kept.
  static void giveUp(std::string_view key);
  // True once after a text was given up, or the whole file because there was no previous one.
  static bool takeLossNotice();

  // For the application. What could not be written is tried again with the next change, not in every frame.
  static void endFrame();

private:
  // `fresh` gives a new record for each attempt.
  static bool readRecord(std::string_view key, const RecordInfo& info, const std::function<void*()>& fresh);
};

template <Described T> std::optional<T> Preferences::getRecord(std::string_view key) {
  std::optional<T> record;
  if (!readRecord(key, recordInfo<T>(), [&record] { return &record.emplace(); })) record.reset();
  return record;
}

}  // namespace engine
