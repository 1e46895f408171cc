/*
 * Turns the text of spreadsheet cells into numbers, truth values, word lists and ranges. The
 * strict readers end in `refuse`, which throws, while the lenient ones fall back to 0 or an empty
 * range.
 */
#include "game/meta/tables/TableRows.hpp"

#include "engine/base/LowerCase.hpp"
#include "game/util/Tools.hpp"
#include "game/util/text/StringExtensions.hpp"

namespace TableRows {

void Cells::refuse(std::string_view text) {
  throw std::invalid_argument("Malformed cell " + stringExtensions::ToStringQuoted(text));
}

std::int32_t Cells::strictInteger(std::string_view text) {
  if (const auto number = Tools::parseInt(text)) return *number;
  refuse(text);
}

std::int32_t Cells::integerOrZero(std::size_t column) const { return Tools::parseInt(text(column)).value_or(0); }

bool Cells::boolean(std::size_t column) const {
  // Case doesn't matter, so "TRUE" passes, but an empty or missing cell is refused.
  const std::string word = engine::lowerCase(text(column));
  if (word != "true" && word != "false") refuse(text(column));
  return word == "true";
}

std::vector<std::string> Cells::words(std::size_t column) const {
  std::string cell = text(column);
  // Commas become blanks so that one split handles both. "a, b" then has two blanks in a row,
  // hence the test for empty words.
  std::ranges::replace(cell, ',', ' ');
  std::vector<std::string> found;
  stringExtensions::ForEachSplit(cell, ' ', [&](std::string_view word) {
    if (!word.empty()) found.emplace_back(word);
  });
  return found;
}

Cells::Range Cells::range(std::size_t column) const {
  const std::vector<std::string> ends = words(column);
  if (ends.size() < 2) return {};
  // "9,3" gives {3, 9}. A word that is no number counts as 0.
  const std::int32_t a = Tools::parseInt(ends[0]).value_or(0);
  const std::int32_t b = Tools::parseInt(ends[1]).value_or(0);
  return {std::min(a, b), std::max(a, b)};
}

}  // namespace TableRows
