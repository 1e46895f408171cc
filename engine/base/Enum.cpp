/*
 * Pairs the names cut from an enumeration's source text with the values its EnumItems recorded
 * while being constructed. The items must be constructed in list order and their values taken
 * before another table is begun on the same thread. Look-ups then search two sorted lists of
 * indices, which leave the entries in written order.
 */
#include "engine/base/Enum.hpp"

#include <algorithm>
#include <charconv>
#include <numeric>
#include <utility>

namespace engine {

namespace {

// One list per thread, so tables built at the same time on different threads do not mix their
// values.
thread_local std::vector<std::int64_t> recorded;

std::string_view trimmed(std::string_view text) {
  const auto first = text.find_first_not_of(" \t\r\n\\");
  if (first == std::string_view::npos) return {};
  return text.substr(first, text.find_last_not_of(" \t\r\n\\") - first + 1);
}

// Cuts "A, B = f(1, 2), C" into the names A, B and C. A comma inside brackets does not end an item.
std::vector<std::string_view> namesOf(std::string_view list) {
  std::vector<std::string_view> names;
  int depth = 0;
  std::size_t start = 0;
  for (std::size_t i = 0; i <= list.size(); ++i) {
    // One step past the end counts as a comma, which closes the last item.
    const char c = i < list.size() ? list[i] : ',';
    if (c == '(' || c == '{') ++depth;
    if (c == ')' || c == '}') --depth;
    if (c != ',' || depth != 0) continue;
    const auto item = list.substr(start, i - start);
    names.push_back(trimmed(item.substr(0, item.find('='))));
    start = i + 1;
  }
  return names;
}

}  // namespace

// `None, Red = 3, Green` records 0, 3, 4.
EnumItem::EnumItem() : EnumItem(recorded.empty() ? 0 : recorded.back() + 1) {}
EnumItem::EnumItem(std::int64_t value) : value_(value) { recorded.push_back(value); }
// Runs for `B = A`, where A is an earlier item. It must record a value too, or all later values
// would shift against their names.
EnumItem::EnumItem(const EnumItem& other) : EnumItem(other.value_) {}
// Leaves the list empty, so the next enumeration starts at 0 again.
std::vector<std::int64_t> EnumItem::takeRecorded() { return std::exchange(recorded, {}); }

// The entries keep views into `list`, so both texts must outlive the table; ENUM passes string
// literals.
EnumTable::EnumTable(const char* typeName, const char* list, std::vector<std::int64_t> values) : typeName_(typeName) {
  const auto names = namesOf(list);
  for (std::size_t i = 0; i < names.size() && i < values.size(); ++i) entries_.push_back({names[i], values[i]});
  byValue_.resize(entries_.size());
  std::iota(byValue_.begin(), byValue_.end(), 0u);
  byName_ = byValue_;
  // Stable, so among names with equal values the first written stays in front, where the
  // `lower_bound` in `nameOf` lands.
  std::stable_sort(
      byValue_.begin(), byValue_.end(), [this](auto a, auto b) { return entries_[a].value < entries_[b].value; });
  std::sort(byName_.begin(), byName_.end(), [this](auto a, auto b) { return entries_[a].name < entries_[b].name; });
}

std::string EnumTable::nameOf(std::int64_t value) const {
  const auto found = std::lower_bound(byValue_.begin(), byValue_.end(), value, [this](auto index, auto wanted) {
    return entries_[index].value < wanted;
  });
  if (found != byValue_.end() && entries_[*found].value == value) return std::string(entries_[*found].name);
  return std::to_string(value);
}

std::optional<std::int64_t> EnumTable::parse(std::string_view text) const {
  const auto found = std::lower_bound(
      byName_.begin(), byName_.end(), text, [this](auto index, auto wanted) { return entries_[index].name < wanted; });
  if (found != byName_.end() && entries_[*found].name == text) return entries_[*found].value;
  std::int64_t number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The number must use up the whole text, so "12x" gives nullopt. It need not belong to a named
  // entry.
  if (error == std::errc() && end == text.data() + text.size() && !text.empty()) return number;
  return std::nullopt;
}

}  // namespace engine
