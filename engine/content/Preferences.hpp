#pragma once

#include "engine/base/Fields.hpp"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Stores small values by key. A change counts in memory at once. It is written to disk at the end of the frame, and by
// flush. The whole file is replaced, so the changes of one frame are kept or lost together.
//
// The file before the last save stays beside it as `preferences.json.previous`, and replaces a damaged one. Damaged
// files are kept as `preferences.json.kept-1`, -2 and so on.
class Preferences {
public:
  static std::int32_t getInt(std::string_view key, std::int32_t missing = 0);
  static void setInt(std::string_view key, std::int32_t value);
  static float getFloat(std::string_view key, float missing = 0);
  static void setFloat(std::string_view key, float value);
  static std::string getText(std::string_view key, std::string_view missing = {});
  static void setText(std::string_view key, std::string_view value);
  static bool has(std::string_view key);
  static bool isEmpty();
  static void remove(std::string_view key);
  static void clear();
  // Writes the changes now. Returns false if the file could not be written; the old file is undamaged then.
  static bool flush();
  // Whether changes are missing on disk: the last write failed, or a file could not be read at the start. In the second
  // case nothing is written until the program ends, because the file may be undamaged.
  static bool writingFailed();

  // Returns the record that the text of this key holds as JSON. If the text is damaged, it is restored from the
  // previous file. Returns nullopt if nothing is stored, or neither text can be read.
  template <Described T> static std::optional<T> getRecord(std::string_view key);
  // Replaces the value by that of the previous file, if there is one.
  static void restore(std::string_view key);
  // Empties a text that cannot be read, after keeping a copy of the whole file.
  static void giveUp(std::string_view key);
  // Returns true once after a text was given up, or after the whole file was lost because there was no undamaged
  // previous one. Returns false while writing fails, because the damaged file is still in its place then.
  static bool takeLossNotice();

  // Called by the application. After a failure it tries again with the next change, not in every frame.
  static void endFrame();

private:
  // `fresh` returns a new record for each attempt to read.
  static bool readRecord(std::string_view key, const RecordInfo& info, const std::function<void*()>& fresh);
};

template <Described T> std::optional<T> Preferences::getRecord(std::string_view key) {
  std::optional<T> record;
  if (!readRecord(key, recordInfo<T>(), [&record] { return &record.emplace(); })) record.reset();
  return record;
}

}  // namespace engine
