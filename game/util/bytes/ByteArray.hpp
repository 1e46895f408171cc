#pragma once

#include <cstdint>
#include <cstring>
#include <initializer_list>
#include <memory>
#include <span>
#include <vector>

// The one shared byte array: buffers, packets, blobs and database rows hand the same storage around. May be none.
using Bytes = std::shared_ptr<std::vector<std::uint8_t>>;

inline Bytes makeBytes(std::size_t size = 0) { return std::make_shared<std::vector<std::uint8_t>>(size); }
inline Bytes makeBytes(std::initializer_list<std::uint8_t> bytes) {
  return std::make_shared<std::vector<std::uint8_t>>(bytes);
}
inline Bytes copyBytes(std::span<const std::uint8_t> bytes) {
  return std::make_shared<std::vector<std::uint8_t>>(bytes.begin(), bytes.end());
}

namespace Network {

// A growing buffer that only appends. Its user may write into `arr` directly.
class ByteArray {
public:
  // The storage of construction, to which Clear returns.
  Bytes arrOrig;
  // The current storage; its size is the capacity, and the first `count` bytes are written.
  Bytes arr;
  std::int32_t count = 0;

  explicit ByteArray(std::int32_t size) { reserve(size); }

  // Starts anew, empty, with storage of this size.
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
  // Exchanges the storage for one of this size, at least `count`; `arrOrig` stays.
  void expand(std::int32_t size);
  // Empty again, in the storage of construction.
  void Clear();
  // The written bytes. A full buffer hands out its own storage unless a copy is forced.
  Bytes ToArray(bool forceDeepCopy = false) const;
  // After `amount` bytes were written behind the others in `arr`.
  void DataAdded(std::int32_t amount) { count += amount; }

  std::int32_t capacity() const { return static_cast<std::int32_t>(arr->size()); }
  std::span<const std::uint8_t> written() const { return {arr->data(), static_cast<std::size_t>(count)}; }
  // `length` more bytes, which the caller fills.
  std::uint8_t* extend(std::int32_t length) {
    if (count + length > capacity()) expand((count + length) * 2);
    std::uint8_t* const start = arr->data() + count;
    count += length;
    return start;
  }
};

}  // namespace Network

using Network::ByteArray;
