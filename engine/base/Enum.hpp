#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace engine {

// The names and numbers of one enumeration, in the order in which they were written.
class EnumTable {
public:
  struct Entry {
    std::string_view name;
    std::int64_t value;
  };

  EnumTable(const char* typeName, const char* list, std::vector<std::int64_t> values);

  std::string_view typeName() const { return typeName_; }
  const std::vector<Entry>& entries() const { return entries_; }

  // Returns the name of `value`, the first one if there are several, or the number as text if it has no name.
  std::string nameOf(std::int64_t value) const;
  // Returns the value of the name `text`, which must match exactly. Also accepts a whole number as text; anything else
  // gives nullopt.
  std::optional<std::int64_t> parse(std::string_view text) const;

private:
  std::string_view typeName_;
  std::vector<Entry> entries_;
  std::vector<std::uint32_t> byValue_;
  std::vector<std::uint32_t> byName_;
};

// Lets the compiler work out the values of an enumeration: ENUM declares one EnumItem for each name in its list. A
// plain name takes the number after the one before it, `Name = 3` takes 3.
class EnumItem {
public:
  EnumItem();
  EnumItem(std::int64_t value);
  EnumItem(const EnumItem& other);
  operator std::int64_t() const { return value_; }

  static std::vector<std::int64_t> takeRecorded();

private:
  std::int64_t value_;
};

template <class E> const EnumTable& enumTable() { return enumTableOf(E{}); }

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires(E e) {
  enumTableOf(e);
};

template <NamedEnum E> std::string nameOf(E value) { return enumTable<E>().nameOf(static_cast<std::int64_t>(value)); }

template <NamedEnum E> std::optional<E> parse(std::string_view text) {
  const auto value = enumTable<E>().parse(text);
  return value ? std::optional<E>(static_cast<E>(*value)) : std::nullopt;
}

// The number of an enumerator, for instance as the index into a table.
template <class E>
requires std::is_enum_v<E>
constexpr auto toInt(E value) { return static_cast<std::underlying_type_t<E>>(value); }

}  // namespace engine

// `enumTableOf` is a template, so that a file which only uses the enumeration does not compile the table of its names.
#define ENGINE_ENUM(Storage, Name, Underlying, ...)                                                       \
  enum class Name : Underlying { __VA_ARGS__ };                                                           \
  template <class EngineItem = ::engine::EnumItem> Storage const ::engine::EnumTable& enumTableOf(Name) { \
    static const ::engine::EnumTable table = [] {                                                         \
      [[maybe_unused]] EngineItem __VA_ARGS__;                                                            \
      return ::engine::EnumTable(#Name, #__VA_ARGS__, EngineItem::takeRecorded());                        \
    }();                                                                                                  \
    return table;                                                                                         \
  }

// ENUM(Colour, std::uint8_t, None, Red = 3, Green) declares the enumeration, and makes engine::nameOf(value) and
// engine::parse<Colour>(text) work for it. Inside a class use ENUM_IN_CLASS.
#define ENUM(Name, Underlying, ...) ENGINE_ENUM(inline, Name, Underlying, __VA_ARGS__)
#define ENUM_IN_CLASS(Name, Underlying, ...) ENGINE_ENUM(friend, Name, Underlying, __VA_ARGS__)
