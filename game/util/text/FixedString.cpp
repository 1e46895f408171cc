/*
 * Converts between UTF-8 text and a fixed array of UTF-16 units, and compares and hashes the
 * result. Reads go through units(), which clamps the count to the array, or through checked(),
 * which refuses an index outside the used part. The member functions are defined here and not in
 * the header, so a new size needs its own explicit instantiation at the end.
 */
#include "game/util/text/FixedString.hpp"

#include "game/framework/core/Log.hpp"
#include "game/util/text/Utf16.hpp"

#include <algorithm>
#include <stdexcept>

namespace Quennet::Collections {

template <std::int32_t N> void FixedString<N>::fromText(std::string_view text) {
  const std::u16string units = toUtf16(text);
  if (units.size() > N) Log::WriteError("string too large " + std::to_string(units.size()));
  count = static_cast<std::int32_t>(std::min<std::size_t>(units.size(), N));
  // Clears the tail as well, so nothing of a longer earlier text stays behind the new one.
  v.fill(0);
  std::copy_n(units.begin(), count, v.begin());
}

template <std::int32_t N> std::string FixedString<N>::ToString() const { return toUtf8(units()); }

template <std::int32_t N> bool FixedString<N>::operator==(std::string_view text) const {
  const std::u16string other = toUtf16(text);
  // Compares with the full text, so a text that was cut does not equal its source.
  return count == static_cast<std::int32_t>(other.size()) && units() == other;
}

template <std::int32_t N> std::int32_t FixedString<N>::GetHashCode() const {
  if constexpr (N == 5) {
    std::uint32_t lanes[2] = {5381, 5381};
    std::size_t i = 0;
    // Units 0, 2 and 4 go to the first lane, 1 and 3 to the second.
    for (const char16_t unit : units()) {
      std::uint32_t& lane = lanes[i++ % 2];
      lane = lane * 33 ^ unit;
    }
    return static_cast<std::int32_t>(lanes[0] + lanes[1] * 1566083941u);
  } else {
    std::uint32_t hash = 5381;
    for (const char16_t unit : units()) hash = hash * 33 + unit;
    return static_cast<std::int32_t>(hash);
  }
}

template <std::int32_t N> std::u16string_view FixedString<N>::units() const {
  return {v.data(), static_cast<std::size_t>(std::clamp(count, 0, N))};
}

template <std::int32_t N> std::int32_t FixedString<N>::checked(std::int32_t index) const {
  if (index >= 0 && index < std::min(count, N)) return index;
  throw std::out_of_range("Index out of range " + std::to_string(index) + " max " + std::to_string(count - 1));
}

template struct FixedString<4>;
template struct FixedString<5>;
template struct FixedString<16>;

}  // namespace Quennet::Collections
