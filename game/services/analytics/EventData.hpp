#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

// Counts with labels, such as {"map1", 4}, {"map2", 0}.
using LabelledCounts = std::vector<std::pair<std::string, std::int32_t>>;
// The value of an event's parameter or of a user property; `std::monostate` stands for null.
using EventValue =
    std::variant<std::monostate, bool, std::int32_t, std::int64_t, float, double, std::string, LabelledCounts>;

inline bool isNull(const EventValue& value) { return std::holds_alternative<std::monostate>(value); }
// Returns the value as text, the same in every language: "True", "0.25", "[[\"map1\",4]]". Returns `ifNull` for null.
std::string textOf(const EventValue& value, std::string_view ifNull = "");

// Values with names, in the order in which the names were first set.
class EventData {
public:
  using Entry = std::pair<std::string, EventValue>;

  EventData() = default;
  EventData(std::initializer_list<Entry> values) : entries(values) {}

  void set(std::string_view key, EventValue value);
  void setAll(const EventData& other);
  // Returns false and changes nothing if the key exists.
  bool add(std::string_view key, EventValue value);
  // Returns null if the key does not exist.
  const EventValue* find(std::string_view key) const;
  void clear() { entries.clear(); }

  bool empty() const { return entries.empty(); }
  std::size_t size() const { return entries.size(); }
  auto begin() const { return entries.begin(); }
  auto end() const { return entries.end(); }

  // Returns one JSON object on a single line.
  std::string toJson() const;
  // Convert to the stored form, in which all values are texts, and back. `fromTexts` turns `nullText` and missing
  // values into null; all others stay texts.
  void toTexts(std::vector<std::string>& keys, std::vector<std::string>& values, std::string_view nullText) const;
  static EventData fromTexts(
      const std::vector<std::string>& keys, const std::vector<std::string>& values, std::string_view nullText);

private:
  std::vector<Entry> entries;
};

// Stands for null where values are stored or sent as texts.
inline constexpr std::string_view STRING_NULL_VALUE = "__ANALYTICS_MODULE_NULL_VALUE";
