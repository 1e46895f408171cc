#pragma once

#include "engine/base/Fields.hpp"

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

namespace Quennet::Collections {

// Up to N UTF-16 units, stored in place, for configuration records. Content writes it as an ordinary text. A text that
// is too long is logged and cut.
template <std::int32_t N> struct FixedString {
  static constexpr std::int32_t MaxCount = N;
  std::int32_t count = 0;
  std::array<char16_t, N> v{};
  FIELDS(count, v)

  FixedString() = default;
  FixedString(std::string_view text) { fromText(text); }
  FixedString(const char* text) { fromText(text); }
  void fromText(std::string_view text);

  std::string ToString() const;
  operator std::string() const { return ToString(); }
  std::int32_t Length() const { return count; }
  // Throw std::out_of_range for a bad `index`.
  char16_t& operator[](std::int32_t index) { return v[checked(index)]; }
  char16_t operator[](std::int32_t index) const { return v[checked(index)]; }

  bool operator==(std::string_view text) const;
  bool operator==(const char* text) const { return *this == std::string_view(text); }
  bool operator==(const FixedString& other) const { return count == other.count && units() == other.units(); }
  std::int32_t GetHashCode() const;

private:
  std::u16string_view units() const;
  std::int32_t checked(std::int32_t index) const;
};

using String_4 = FixedString<4>;
using String_5 = FixedString<5>;
using String_16 = FixedString<16>;

// An element of a list of texts.
template <class Text> struct FixedStringElement {
  Text value;
  FIELDS(value)

  void fromText(std::string_view text) { value.fromText(text); }
};

using String_4_Array = FixedStringElement<String_4>;
using String_5_Array = FixedStringElement<String_5>;
using String_16_Array = FixedStringElement<String_16>;

}  // namespace Quennet::Collections

using Quennet::Collections::String_16;
using Quennet::Collections::String_16_Array;
using Quennet::Collections::String_4;
using Quennet::Collections::String_4_Array;
using Quennet::Collections::String_5;
using Quennet::Collections::String_5_Array;
