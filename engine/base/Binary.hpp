#pragma once

#include "engine/base/Fields.hpp"
#include "engine/base/Json.hpp"

#include <cstdint>
#include <span>
#include <vector>

namespace engine {

// `writeBinary` stores a record's fields as compact little-endian bytes; the packer stores meshes, pictures and sounds
// this way. `readBinary` accepts only bytes that were written with the same list of fields. For all others it throws
// std::runtime_error, and the record may be half read then.
std::vector<std::uint8_t> writeBinary(const void* record, const RecordInfo& info, ReferenceResolver* = nullptr);
void readBinary(
    std::span<const std::uint8_t> bytes, void* record, const RecordInfo& info, ReferenceResolver* = nullptr);

}  // namespace engine
