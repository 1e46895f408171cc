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
  const std::string text = engine::Preferences::getText(key);
  if (text.empty()) return std::nullopt;
  try {
    T record;
    engine::fromJson(text, record);
    StoredCounts::limit(record, -StoredCounts::most);
    return record;
  } catch (const engine::JsonError&) {
    return std::nullopt;
  }
}

template <engine::Described T> void write(std::string_view key, const T& record) {
  engine::Preferences::setText(key, engine::toJson(record));
}

}  // namespace StoredJson
