#pragma once

#include "engine/base/Json.hpp"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

// One value of a parsed JSON text with all below it, for texts that no single record describes.
struct JsonValue {
  enum class Kind : std::uint8_t { Null, Bool, Number, Text, List, Object };

  Kind kind = Kind::Null;
  int line = 0;
  std::string name;  // as a member of an object
  std::string text;  // Text; numbers and bools as they are written
  std::vector<JsonValue> items;

  // The last member of this name; none when there is none.
  const JsonValue* find(std::string_view member) const;
  // JsonError with the line in front.
  [[noreturn]] void fail(std::string_view message) const;
};

JsonValue parseJson(std::string_view text);
// Each value on the line on which it stood, so that later messages still name the right one.
std::string writeJson(const JsonValue& value);
void appendQuoted(std::string& to, std::string_view text);

struct JsonReading {
  ReferenceResolver* references = nullptr;
  bool strict = false;  // unknown members are errors
};
void readJson(const JsonValue& from, void* to, const ValueInfo& info, const JsonReading& reading);
// Begins with the object's member `first`.
void readJson(
    const JsonValue& from, void* record, const RecordInfo& info, const JsonReading& reading, std::size_t first = 0);

template <class T> T readJsonAs(const JsonValue& from, const JsonReading& reading = {}) {
  T value{};
  readJson(from, &value, valueInfo<T>(), reading);
  return value;
}

}  // namespace engine
