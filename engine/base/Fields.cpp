/*
 * Answers questions about described fields and turns the text of a FIELDS list into FieldInfo
 * entries.
 */
#include "engine/base/Fields.hpp"

#include <algorithm>

namespace engine {

bool ValueInfo::isPlain() const {
  // Both tests are needed: `plain` covers the whole C++ type, including members missing from its
  // field list, and the record covers the listed fields.
  if (kind == ValueKind::Record) return plain && record().plain;
  if (kind == ValueKind::Array) return element->isPlain();
  return plain;
}

const FieldInfo* RecordInfo::find(std::string_view name) const {
  const auto found =
      std::find_if(fields.begin(), fields.end(), [name](const auto& field) { return field.name == name; });
  return found == fields.end() ? nullptr : &*found;
}

// The text is split at each comma, in step with `values` and `offsets`: "location, speed_" gives
// `location` and `speed`. The names are views into `names`, which must outlive the record.
void FieldCollector::append(
    const char* names, const ValueInfo* const* values, const std::uint32_t* offsets, std::size_t count) {
  std::string_view rest = names;
  for (std::size_t i = 0; i < count; ++i) {
    const auto comma = rest.find(',');
    auto name = rest.substr(0, comma);
    name.remove_prefix(name.find_first_not_of(" \t\r\n"));
    name = name.substr(0, name.find_last_not_of(" \t\r\n_") + 1);
    record_.fields.push_back({name, offsets[i], values[i]});
    record_.plain = record_.plain && values[i]->isPlain();
    if (comma != std::string_view::npos) rest.remove_prefix(comma + 1);
  }
}

}  // namespace engine
