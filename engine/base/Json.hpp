#pragma once

#include "engine/base/Fields.hpp"

#include <stdexcept>
#include <string>
#include <string_view>

namespace engine {

struct JsonError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Turns the texts that stand for scene objects and assets in JSON into the things themselves, and back.
class ReferenceResolver {
public:
  virtual Object* resolve(std::string_view text, const ValueInfo& field) = 0;
  virtual std::string describe(const Object* target) = 0;

protected:
  ~ReferenceResolver() = default;
};

// Members in the order of the field list, a base's first, no blanks; integers exact, enumerations as numbers, shortest
// floats, absent text "" and absent lists []. Without a resolver references are written as "" and read as none.
std::string writeJson(const void* record, const RecordInfo& info, bool pretty = false, ReferenceResolver* = nullptr);
// Leaves members alone that the text does not name and skips unknown ones; enumerations also by name, records also as
// a list of their fields' values, those with `fromText` also as a text. Bad text throws JsonError, and the record may
// be half read then.
void readJson(std::string_view text, void* record, const RecordInfo& info, ReferenceResolver* = nullptr);

template <Described T> std::string toJson(const T& record, bool pretty = false) {
  return writeJson(&record, recordInfo<T>(), pretty);
}
template <Described T> void fromJson(std::string_view text, T& record) { readJson(text, &record, recordInfo<T>()); }

}  // namespace engine
