/*
 * Walks a record by its field descriptions and clamps counts in place. `limit` visits the fields,
 * and `limitValue` calls it again for nested records and itself for list elements.
 */
#include "game/util/maths/StoredCounts.hpp"

#include <algorithm>

namespace StoredCounts {

static void limitValue(void* at, const engine::ValueInfo& info, std::int32_t least) {
  using enum engine::ValueKind;
  if (info.kind == Integer && info.isSigned && info.size == sizeof(std::int32_t)) {
    std::int32_t& count = *static_cast<std::int32_t*>(at);
    // `least` must not exceed `most`, which std::clamp requires. Integers of another size or
    // without a sign keep their value.
    count = std::clamp(count, least, most);
  } else if (info.kind == Record) {
    limit(at, info.record(), least);
  } else if (info.kind == List) {
    for (std::size_t i = 0; i < info.listSize(at); ++i)
      limitValue(static_cast<char*>(info.listData(at)) + i * info.element->size, *info.element, least);
  }
}

void limit(void* record, const engine::RecordInfo& info, std::int32_t least) {
  for (const engine::FieldInfo& field : info.fields)
    limitValue(static_cast<char*>(record) + field.offset, *field.value, least);
}

}  // namespace StoredCounts
