#pragma once

#include "engine/base/Enum.hpp"
#include "game/framework/core/Log.hpp"

#include <string>
#include <string_view>
#include <vector>

// Returns the row for `key` in a table that begins with the value 1, because `None` has no row. If there is no such
// row, logs an error and returns an empty one.
template <class Row, class Key> const Row& catalogueRow(const std::vector<Row>& rows, Key key, std::string_view what) {
  static const Row empty{};
  const auto index = static_cast<std::size_t>(engine::toInt(key)) - 1;
  if (index < rows.size()) return rows[index];
  Log::WriteError(std::string(what) + " oob " + std::to_string(engine::toInt(key)));
  return empty;
}
