#include "game/util/bytes/ByteArray.hpp"

namespace Network {

void ByteArray::reserve(std::int32_t size) {
  arrOrig = arr = makeBytes(size);
  count = 0;
}

void ByteArray::expand(std::int32_t size) {
  const Bytes grown = makeBytes(size);
  if (count > 0) std::memcpy(grown->data(), arr->data(), count);
  arr = grown;
}

void ByteArray::Clear() {
  count = 0;
  if (arr != arrOrig) arr = arrOrig;
}

Bytes ByteArray::ToArray(bool forceDeepCopy) const {
  return count == capacity() && !forceDeepCopy ? arr : copyBytes(written());
}

}  // namespace Network
