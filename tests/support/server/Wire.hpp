/*
 * Builds byte strings from numbers, texts and nested fields, and takes them apart again with
 * Reader. Numbers go highest byte first, and the packet builders put their fields together from
 * the small writers and wrap them with `frame`. Reader consumes its view from the front, so fields
 * must be read in the order in which they were written.
 */
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

// Writes and reads packets without the game's code, which would hide a mistake that it makes in both directions. All
// bytes are std::string.
namespace wire {

// Keeps the lowest `size` bytes in two's complement: 258 in 2 bytes is 01 02, and -1 is FF FF.
inline std::string number(std::int64_t value, int size) {
  std::string bytes;
  while (size-- > 0) bytes += static_cast<char>(value >> 8 * size);
  return bytes;
}
inline std::string i8(std::int64_t value) { return number(value, 1); }
inline std::string i16(std::int64_t value) { return number(value, 2); }
inline std::string i32(std::int64_t value) { return number(value, 4); }
inline std::string i64(std::int64_t value) { return number(value, 8); }
inline std::string sized16(const std::string& bytes) { return i16(std::ssize(bytes)) + bytes; }
inline std::string sized32(const std::string& bytes) { return i32(std::ssize(bytes)) + bytes; }
// Puts the low byte first, unlike the numbers, and suits ASCII only.
inline std::string utf16(std::string_view ascii) {
  std::string bytes;
  for (const char c : ascii) bytes += {c, '\0'};
  return bytes;
}
// Converts hexadecimal digits such as "00ff 7f" to bytes.
inline std::string hex(std::string digits) {
  std::erase(digits, ' ');
  std::string bytes;
  for (std::size_t i = 0; i < digits.size(); i += 2)
    bytes += static_cast<char>(std::stoi(digits.substr(i, 2), nullptr, 16));
  return bytes;
}
inline std::string of(std::span<const std::uint8_t> bytes) { return {bytes.begin(), bytes.end()}; }
inline std::span<const std::uint8_t> span(const std::string& bytes) {
  return {reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size()};
}

// The length counts itself and the id, so an empty payload gives 6.
inline std::string frame(int id, const std::string& payload) {
  return i32(std::ssize(payload) + 6) + i16(id) + payload;
}
inline std::string login(int action, std::int64_t puzzleId = 0, std::int64_t userId = 0, std::string_view pass = {}) {
  return frame(4, i8(action) + i64(puzzleId) + i64(userId) + i64(0) + i64(0) + sized16(utf16(pass)));
}
inline std::string info(int type, std::int64_t value) { return frame(9, i16(type) + i64(value)); }
inline std::string chunk(std::int64_t remaining, const std::string& bytes) {
  return frame(25, i32(remaining) + sized32(bytes));
}

// Does not own the bytes, which must outlive it.
struct Reader {
  std::string_view rest;

  // Returns less if less is left. A negative size becomes huge and takes everything.
  std::string take(std::int64_t size) {
    const std::string bytes(rest.substr(0, static_cast<std::size_t>(size)));
    rest.remove_prefix(bytes.size());
    return bytes;
  }
  std::int64_t number(int size) {
    std::uint64_t bits = 0;
    for (const unsigned char byte : take(size)) bits = bits << 8 | byte;
    // Shifting up and back extends the sign: FF FE in 2 bytes gives -2. The size must be from 1 to
    // 8.
    return static_cast<std::int64_t>(bits << (64 - 8 * size)) >> (64 - 8 * size);
  }
  std::string sized(int lengthSize) { return take(number(lengthSize)); }
  std::string ascii() {
    std::string text = sized(2);
    std::erase(text, '\0');
    return text;
  }
};

}  // namespace wire
