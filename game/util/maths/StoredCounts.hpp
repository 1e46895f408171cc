#pragma once

#include "engine/base/Fields.hpp"

#include <cstdint>

// Limits the counts in a record from a file, because the game adds to them without checking for an overflow.
namespace StoredCounts {

// No player ever reaches this number, and the sum of a few of them does not overflow.
constexpr std::int32_t most = 500'000'000;

// Clamps every std::int32_t of the record, also in lists and nested records, to the range from `least` to `most`.
void limit(void* record, const engine::RecordInfo& info, std::int32_t least);
template <engine::Described T> void limit(T& record, std::int32_t least) {
  limit(&record, engine::recordInfo<T>(), least);
}

}  // namespace StoredCounts
