#pragma once

#include "engine/base/Fields.hpp"
#include "engine/base/Json.hpp"

#include <cstdint>
#include <span>
#include <vector>

namespace engine {

// A record's field list as compact little-endian bytes: what the packer stores of meshes, pictures and sounds. They
// read back only into the same list of fields; anything else throws std::runtime_error, and the record may be half read
// then.
std::vector<std::uint8_t> writeBinary(const void* record, const RecordInfo& info, ReferenceResolver* = nullptr);
void readBinary(
    std::span<const std::uint8_t> bytes, void* record, const RecordInfo& info, ReferenceResolver* = nullptr);

}  // namespace engine
