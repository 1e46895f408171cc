#pragma once

#include "engine/base/Json.hpp"
#include "engine/content/Preferences.hpp"
#include "game/util/maths/StoredCounts.hpp"

#include <optional>
#include <string_view>

// Keeps records as JSON in the preferences.
namespace StoredJson {

// Returns nullopt if nothing is stored or the text cannot be read.
template <engine::Described T> std::optional<T> read(std::string_view key) {
  std::optional<T> record = engine::Preferences::getRecord<T>(key);
  if (record) StoredCounts::limit(*record, -StoredCounts::most);
  return record;
}

template <engine::Described T> void write(std::string_view key, const T& record) {
  engine::Preferences::setText(key, engine::toJson(record));
}

}  // namespace StoredJson
