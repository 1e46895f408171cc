#pragma once

#include "engine/base/Fields.hpp"

#include <stdexcept>
#include <string>
#include <string_view>

namespace engine {

struct JsonError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Finds the scene object or asset that a text in JSON stands for, and the text for an object.
class ReferenceResolver {
public:
  virtual Object* resolve(std::string_view text, const ValueInfo& field) = 0;
  virtual std::string describe(const Object* target) = 0;

protected:
  ~ReferenceResolver() = default;
};

// Writes the fields in the order of their list, those of the base first. Integers are exact, enumerations are numbers,
// floats have as few digits as necessary, empty texts are "" and empty lists []. Without a resolver, references are
// written as "" and read as null.
std::string writeJson(const void* record, const RecordInfo& info, bool pretty = false, ReferenceResolver* = nullptr);
// Fields that the text does not name keep their values, and unknown members are skipped. An enumeration may be given by
// name, a record as a list of its fields' values, and a record with `fromText` as a text. Bad text throws JsonError,
// and the record may be half read then.
void readJson(std::string_view text, void* record, const RecordInfo& info, ReferenceResolver* = nullptr);

template <Described T> std::string toJson(const T& record, bool pretty = false) {
  return writeJson(&record, recordInfo<T>(), pretty);
}
template <Described T> void fromJson(std::string_view text, T& record) { readJson(text, &record, recordInfo<T>()); }

}  // namespace engine
