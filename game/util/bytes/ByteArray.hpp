#pragma once

#include <cstdint>
#include <cstring>
#include <initializer_list>
#include <memory>
#include <span>
#include <vector>

// A shared byte array. Buffers, packets, save data and database rows pass the same storage around. May be null.
using Bytes = std::shared_ptr<std::vector<std::uint8_t>>;

inline Bytes makeBytes(std::size_t size = 0) { return std::make_shared<std::vector<std::uint8_t>>(size); }
inline Bytes makeBytes(std::initializer_list<std::uint8_t> bytes) {
  return std::make_shared<std::vector<std::uint8_t>>(bytes);
}
inline Bytes copyBytes(std::span<const std::uint8_t> bytes) {
  return std::make_shared<std::vector<std::uint8_t>>(bytes.begin(), bytes.end());
}

namespace Network {

// A growing buffer to which bytes are appended. Users may also write into `arr` directly.
class ByteArray {
public:
  // The storage from the construction. `Clear` goes back to it.
  Bytes arrOrig;
  // The current storage; its size is the capacity, and the first `count` bytes are written.
  Bytes arr;
  std::int32_t count = 0;

  explicit ByteArray(std::int32_t size) { reserve(size); }

  // Empties the buffer and gives it new storage of `size` bytes.
  void reserve(std::int32_t size);
  void Add(std::uint8_t byte) {
    if (count + 1 > capacity()) expand((count + 1) * 4);
    (*arr)[count++] = byte;
  }
  void AddRange(std::span<const std::uint8_t> bytes) {
    if (!bytes.empty()) std::memcpy(extend(static_cast<std::int32_t>(bytes.size())), bytes.data(), bytes.size());
  }
  void AddRange(std::span<const std::uint8_t> bytes, std::int32_t offset, std::int32_t length) {
    AddRange(bytes.subspan(offset, length));
  }
  void AddBytes(std::uint8_t value, std::int32_t amount) { std::memset(extend(amount), value, amount); }
  // Replaces the storage with one of `size` bytes, which must be at least `count`. `arrOrig` stays as it is.
  void expand(std::int32_t size);
  // Empties the buffer and goes back to `arrOrig`.
  void Clear();
  // Returns the written bytes. A buffer that is exactly full returns its own storage, unless `forceDeepCopy` is true.
  Bytes ToArray(bool forceDeepCopy = false) const;
  // Call this after writing `amount` bytes into `arr`, behind the first `count`.
  void DataAdded(std::int32_t amount) { count += amount; }

  std::int32_t capacity() const { return static_cast<std::int32_t>(arr->size()); }
  std::span<const std::uint8_t> written() const { return {arr->data(), static_cast<std::size_t>(count)}; }
  // Appends `length` bytes and returns a pointer to them. The caller must fill them.
  std::uint8_t* extend(std::int32_t length) {
    if (count + length > capacity()) expand((count + length) * 2);
    std::uint8_t* const start = arr->data() + count;
    count += length;
    return start;
  }
};

}  // namespace Network

using Network::ByteArray;
