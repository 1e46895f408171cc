#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

// {"map1", 4}, {"map2", 0} …
using LabelledCounts = std::vector<std::pair<std::string, std::int32_t>>;
// A parameter of an event or a property of the user; null unless given.
using EventValue =
    std::variant<std::monostate, bool, std::int32_t, std::int64_t, float, double, std::string, LabelledCounts>;

inline bool isNull(const EventValue& value) { return std::holds_alternative<std::monostate>(value); }
// The same in every country: "True", "0.25", "[[\"map1\",4]]".
std::string textOf(const EventValue& value, std::string_view ifNull = "");

// Named values, in the order in which their names first came.
class EventData {
public:
  using Entry = std::pair<std::string, EventValue>;

  EventData() = default;
  EventData(std::initializer_list<Entry> values) : entries(values) {}

  void set(std::string_view key, EventValue value);
  void setAll(const EventData& other);
  // False when the key is there; its value stays then.
  bool add(std::string_view key, EventValue value);
  // None when the key is not there.
  const EventValue* find(std::string_view key) const;
  void clear() { entries.clear(); }

  bool empty() const { return entries.empty(); }
  std::size_t size() const { return entries.size(); }
  auto begin() const { return entries.begin(); }
  auto end() const { return entries.end(); }

  // One object, on one line.
  std::string toJson() const;
  // As it is stored: all values are texts. Read back, `nullText` and a missing value are null, all others stay texts.
  void toTexts(std::vector<std::string>& keys, std::vector<std::string>& values, std::string_view nullText) const;
  static EventData fromTexts(
      const std::vector<std::string>& keys, const std::vector<std::string>& values, std::string_view nullText);

private:
  std::vector<Entry> entries;
};

// Stands for null where values are stored or sent as texts.
inline constexpr std::string_view STRING_NULL_VALUE = "__ANALYTICS_MODULE_NULL_VALUE";
