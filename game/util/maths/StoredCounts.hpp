#pragma once

#include "engine/base/Fields.hpp"

#include <cstdint>

// The counts in a record that comes from a file. The game goes on counting from them without looking.
namespace StoredCounts {

// No play comes near it, and a few of them can still be added up.
constexpr std::int32_t most = 500'000'000;

// Brings every std::int32_t of the record, also in its lists and inner records, between `least` and `most`.
void limit(void* record, const engine::RecordInfo& info, std::int32_t least);
template <engine::Described T> void limit(T& record, std::int32_t least) {
  limit(&record, engine::recordInfo<T>(), least);
}

}  // namespace StoredCounts
