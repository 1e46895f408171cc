/*
 * Keeps named values in a vector and converts them to JSON or to plain texts. `textOf` picks a
 * format by the type that a value holds; `toTexts` uses it for storage, while `toJson` writes
 * strings, flags and non-finite numbers in its own way. Reading back with `fromTexts` restores
 * names and nulls, but not the other types.
 */
#include "game/services/analytics/EventData.hpp"

#include "engine/base/JsonDocument.hpp"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace {

struct ValueAsText {
  std::string_view ifNull;

  std::string operator()(std::monostate) const { return std::string(ifNull); }
  std::string operator()(bool value) const { return value ? "True" : "False"; }
  std::string operator()(const std::string& text) const { return text; }
  // The labels are quoted, so the result is also valid JSON and `appendAsJson` can insert it
  // unchanged: {"map1", 4}, {"map2", 0} gives [["map1",4],["map2",0]].
  std::string operator()(const LabelledCounts& counts) const {
    std::string text = "[";
    for (const auto& [label, count] : counts) {
      text += text.size() > 1 ? ",[" : "[";
      engine::appendQuoted(text, label);
      text += "," + std::to_string(count) + "]";
    }
    return text + "]";
  }
  // Takes the four number types, since the overloads above win for their own types.
  // `std::to_chars` ignores the locale and writes the shortest text that reads back as the same
  // number, which fits into 32 characters.
  std::string operator()(auto number) const {
    char text[32];
    return {text, std::to_chars(text, text + sizeof text, number).ptr};
  }
};

template <class Number> bool isNoNumber(const EventValue& value) {
  return std::holds_alternative<Number>(value) && !std::isfinite(std::get<Number>(value));
}

// JSON knows neither infinity nor NaN, so these become null. Flags are in lower case here, unlike
// in `textOf`.
void appendAsJson(std::string& json, const EventValue& value) {
  if (const auto* const text = std::get_if<std::string>(&value))
    engine::appendQuoted(json, *text);
  else if (const auto* const flag = std::get_if<bool>(&value))
    json += *flag ? "true" : "false";
  else
    json += isNoNumber<float>(value) || isNoNumber<double>(value) ? "null" : textOf(value, "null");
}

}  // namespace

std::string textOf(const EventValue& value, std::string_view ifNull) { return std::visit(ValueAsText{ifNull}, value); }

// A known name keeps its place: setting a, b and then a again leaves a first. Lists given to the
// constructor are not checked for repeated names.
void EventData::set(std::string_view key, EventValue value) {
  if (const auto entry = std::ranges::find(entries, key, &Entry::first); entry != entries.end())
    entry->second = std::move(value);
  else
    entries.emplace_back(key, std::move(value));
}

void EventData::setAll(const EventData& other) {
  for (const auto& [key, value] : other) set(key, value);
}

bool EventData::add(std::string_view key, EventValue value) {
  if (find(key)) return false;
  entries.emplace_back(key, std::move(value));
  return true;
}

// The pointer is valid only until the entries change, as the vector may move them.
const EventValue* EventData::find(std::string_view key) const {
  const auto entry = std::ranges::find(entries, key, &Entry::first);
  return entry == entries.end() ? nullptr : &entry->second;
}

std::string EventData::toJson() const {
  std::string json = "{";
  for (const auto& [key, value] : entries) {
    if (json.size() > 1) json += ", ";
    engine::appendQuoted(json, key);
    appendAsJson(json += ": ", value);
  }
  return json + "}";
}

void EventData::toTexts(
    std::vector<std::string>& keys, std::vector<std::string>& values, std::string_view nullText) const {
  keys.clear();
  values.clear();
  for (const auto& [key, value] : entries) {
    keys.push_back(key);
    values.push_back(textOf(value, nullText));
  }
}

EventData EventData::fromTexts(
    const std::vector<std::string>& keys, const std::vector<std::string>& values, std::string_view nullText) {
  EventData data;
  for (std::size_t i = 0; i < keys.size(); ++i)
    data.set(keys[i], i < values.size() && values[i] != nullText ? EventValue(values[i]) : EventValue());
  return data;
}
