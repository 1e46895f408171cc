#pragma once

#include "engine/base/Json.hpp"
#include "engine/content/Preferences.hpp"
#include "game/util/maths/StoredCounts.hpp"

#include <optional>
#include <string_view>

// Records that lie in the preferences as JSON.
namespace StoredJson {

// None when nothing is stored, or nothing that can be read.
template <engine::Described T> std::optional<T> read(std::string_view key) {
  std::optional<T> record = engine::Preferences::getRecord<T>(key);
  if (record) StoredCounts::limit(*record, -StoredCounts::most);
  return record;
}

template <engine::Described T> void write(std::string_view key, const T& record) {
  engine::Preferences::setText(key, engine::toJson(record));
}

}  // namespace StoredJson
