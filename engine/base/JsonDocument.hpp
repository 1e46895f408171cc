#pragma once

#include "engine/base/Json.hpp"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

// One value of a parsed JSON text with everything inside it, for texts that no single record describes.
struct JsonValue {
  enum class Kind : std::uint8_t { Null, Bool, Number, Text, List, Object };

  Kind kind = Kind::Null;
  int line = 0;
  std::string name;  // of a member of an object
  std::string text;  // the content of a Text; a number or bool as it was written
  std::vector<JsonValue> items;

  // Returns the last member with this name, or null.
  const JsonValue* find(std::string_view member) const;
  // Throws JsonError with the line number before `message`.
  [[noreturn]] void fail(std::string_view message) const;
};

JsonValue parseJson(std::string_view text);
// Writes each value on the line on which it was read, so that the line numbers in later error messages stay right.
std::string writeJson(const JsonValue& value);
void appendQuoted(std::string& to, std::string_view text);

struct JsonReading {
  ReferenceResolver* references = nullptr;
  bool strict = false;  // unknown members are errors
};
void readJson(const JsonValue& from, void* to, const ValueInfo& info, const JsonReading& reading);
// Reads the members of an object into a record, beginning with the member at index `first`.
void readJson(
    const JsonValue& from, void* record, const RecordInfo& info, const JsonReading& reading, std::size_t first = 0);

template <class T> T readJsonAs(const JsonValue& from, const JsonReading& reading = {}) {
  T value{};
  readJson(from, &value, valueInfo<T>(), reading);
  return value;
}

}  // namespace engine
