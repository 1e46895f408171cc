#pragma once

#include "engine/base/Enum.hpp"
#include "game/framework/core/Log.hpp"

#include <algorithm>
#include <cstdint>
#include <iterator>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// Helpers to search the tables of the meta game, and to make their rows from the cells of a spreadsheet.
namespace TableRows {

// Returns the first row for which `fits` is true. If there is none, logs `warning`, unless that is empty, and returns
// an empty row.
template <class Row, class Fits> Row first(const std::vector<Row>& rows, Fits fits, std::string_view warning = {}) {
  const auto found = std::ranges::find_if(rows, fits);
  if (found != rows.end()) return *found;
  if (!warning.empty()) Log::WriteWarning(warning);
  return {};
}

// Returns all rows for which `fits` is true, in the table's order.
template <class Row, class Fits> std::vector<Row> all(const std::vector<Row>& rows, Fits fits) {
  std::vector<Row> found;
  std::ranges::copy_if(rows, std::back_inserter(found), fits);
  return found;
}

// Returns a predicate for the rows whose `field` equals `value`. `value` must outlive the search.
template <class Row, class Field, class Value> auto where(Field Row::*field, const Value& value) {
  return [field, &value](const Row& row) { return row.*field == value; };
}

// The cells of one row. `integer`, `boolean`, `name` and `strictInteger` throw std::invalid_argument for a malformed
// cell. A missing cell counts as empty.
class Cells {
public:
  explicit Cells(const std::vector<std::string>& cells) : cells(cells) {}

  std::string text(std::size_t column) const { return column < cells.size() ? cells[column] : std::string(); }
  std::int32_t integer(std::size_t column) const { return strictInteger(text(column)); }
  std::int32_t integerOrZero(std::size_t column) const;
  bool boolean(std::size_t column) const;
  template <class Enumeration> Enumeration name(std::size_t column) const {
    if (const auto value = engine::parse<Enumeration>(text(column))) return *value;
    refuse(text(column));
  }
  // The words of the cell, which are separated by commas or blanks.
  std::vector<std::string> words(std::size_t column) const;

  struct Range {
    std::int32_t min = 0, max = 0;
  };
  // Takes two numbers in either order. Both ends are 0 if the cell has fewer than two words.
  Range range(std::size_t column) const;

  static std::int32_t strictInteger(std::string_view text);
  [[noreturn]] static void refuse(std::string_view text);

private:
  const std::vector<std::string>& cells;
};

}  // namespace TableRows
