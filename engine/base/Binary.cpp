/*
 * Stores a record as plain bytes, guided by the description of its fields, and fills a record from
 * them again. The bytes start with a checksum of the field list and contain no names or types
 * after it. `Writer` and `Reader` must therefore visit the same fields in the same order and agree
 * on what is copied as a block; a change to one needs the same change in the other.
 */
#include "engine/base/Binary.hpp"

#include "engine/base/Hash.hpp"

#include <bit>
#include <cstring>
#include <stdexcept>

// Numbers are copied as they lie in memory, so the byte order of the machine is the byte order of
// the stored record.
static_assert(std::endian::native == std::endian::little);

namespace engine {

namespace {

[[noreturn]] void refuse() { throw std::runtime_error("The stored record is damaged or of another version."); }

// Whether a value can be copied as raw bytes: it holds only numbers and enumerations, without padding between them.
bool isSolid(const ValueInfo& value) {
  switch (value.kind) {
    case ValueKind::Bool: return false;  // in memory a bool may only be 0 or 1, so it is read by itself
    case ValueKind::Integer:
    case ValueKind::Float:
    case ValueKind::Enumeration: return true;
    case ValueKind::Array: return isSolid(*value.element);
    case ValueKind::Record: {
      std::uint32_t end = 0;
      for (const FieldInfo& field : value.record().fields) {
        // A gap before a field shows as an offset beyond the end so far: after one byte at 0, a
        // 4-byte number at 4 doesn't match 1.
        if (field.offset != end || !isSolid(*field.value)) return false;
        end += field.value->size;
      }
      // Finds padding after the last field: a 4-byte number and one byte end at 5, but the record
      // takes 8.
      return end == value.size;
    }
    default: return false;
  }
}

// A checksum of the names, kinds and sizes of a record's fields. It tells whether stored bytes fit the present field
// list.
std::uint32_t signature(const RecordInfo& info, int depth = 0) {
  std::uint32_t sum = 17;
  // The multiplication makes the order count, so two fields that swap places change the sum.
  const auto mix = [&sum](std::uint32_t value) { sum = (sum ^ value) * 16777619u; };
  for (const FieldInfo& field : info.fields) {
    mix(static_cast<std::uint32_t>(hash(field.name)));
    const ValueInfo* value = field.value;
    // Goes through nested arrays and lists to the innermost element. An array of 3 mixes in its
    // kind plus 48, so a new length alone changes the sum.
    for (; value->element; value = value->element) mix(static_cast<std::uint32_t>(value->kind) + value->count * 16u);
    mix(static_cast<std::uint32_t>(value->kind));
    // The size in memory matters only for values copied as raw bytes. That of a string, for
    // example, says nothing about its stored form.
    mix(isSolid(*value) ? value->size : 0);
    // A record can contain a list of its own type, and without a limit this would never end.
    if (value->kind == ValueKind::Record && depth < 4) mix(signature(value->record(), depth + 1));
  }
  return sum;
}

class Writer {
public:
  explicit Writer(ReferenceResolver* references) : references_(references) {}
  std::vector<std::uint8_t> bytes;

  void number(std::uint32_t value) { raw(&value, sizeof value); }
  void raw(const void* from, std::size_t size) {
    const auto* const begin = static_cast<const std::uint8_t*>(from);
    bytes.insert(bytes.end(), begin, begin + size);
  }
  void record(const char* at, const RecordInfo& info) {
    for (const FieldInfo& field : info.fields) value(at + field.offset, *field.value);
  }
  void values(const char* at, const ValueInfo& element, std::size_t count) {
    // Copies a whole block at once: 3 elements of 12 bytes become 36 bytes. `Reader::values` makes
    // the same choice.
    if (isSolid(element)) return raw(at, element.size * count);
    for (std::size_t i = 0; i < count; ++i) value(at + i * element.size, element);
  }

private:
  void text(std::string_view text) {
    // The length goes first because nothing marks the end: "abc" takes 4 + 3 bytes.
    number(static_cast<std::uint32_t>(text.size()));
    raw(text.data(), text.size());
  }
  void value(const char* at, const ValueInfo& info) {
    switch (info.kind) {
      case ValueKind::Text: return text(*reinterpret_cast<const std::string*>(at));
      case ValueKind::Record: return record(at, info.record());
      case ValueKind::Array: return values(at, *info.element, info.count);
      case ValueKind::List: {
        const std::size_t size = info.listSize(at);
        number(static_cast<std::uint32_t>(size));
        return values(static_cast<const char*>(info.listData(const_cast<char*>(at))), *info.element, size);
      }
      case ValueKind::Reference:
      case ValueKind::Asset: {
        const Object* const target = info.getTarget(at);
        // Without a target or a resolver an empty text is stored, which is read back as no target.
        return text(references_ && target ? references_->describe(target) : std::string());
      }
      default: return raw(at, info.size);
    }
  }

  ReferenceResolver* references_;
};

class Reader {
public:
  Reader(std::span<const std::uint8_t> bytes, ReferenceResolver* references) : rest_(bytes), references_(references) {}

  bool atEnd() const { return rest_.empty(); }
  std::uint32_t number() {
    std::uint32_t value;
    raw(&value, sizeof value);
    return value;
  }
  void record(char* at, const RecordInfo& info) {
    for (const FieldInfo& field : info.fields) value(at + field.offset, *field.value);
  }

private:
  std::span<const std::uint8_t> take(std::size_t size) {
    // Every read passes through here, so input that is too short is refused before `first` and
    // `subspan`, which don't check the size themselves.
    if (size > rest_.size()) refuse();
    const auto taken = rest_.first(size);
    rest_ = rest_.subspan(size);
    return taken;
  }
  void raw(void* to, std::size_t size) {
    const auto from = take(size);
    // An empty span may have a null pointer, which `memcpy` doesn't accept even for size 0.
    if (size) std::memcpy(to, from.data(), size);
  }
  std::string_view text() {
    const auto bytes = take(number());
    // Points into the input without copying, so it is valid only as long as those bytes are.
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
  }
  void values(char* at, const ValueInfo& element, std::size_t count) {
    if (isSolid(element)) return raw(at, element.size * count);
    for (std::size_t i = 0; i < count; ++i) value(at + i * element.size, element);
  }
  void value(char* at, const ValueInfo& info) {
    switch (info.kind) {
      case ValueKind::Bool: *reinterpret_cast<bool*>(at) = take(1)[0] != 0; return;
      case ValueKind::Text: *reinterpret_cast<std::string*>(at) = text(); return;
      case ValueKind::Record: return record(at, info.record());
      case ValueKind::Array: return values(at, *info.element, info.count);
      case ValueKind::List: {
        // Every element takes at least one byte. So a damaged count is noticed here, before memory is allocated for it.
        const std::uint32_t size = number();
        // Dividing can't overflow as a product could. With 10 bytes left and solid elements of 4
        // bytes, at most 2 fit, so a count of 3 is refused.
        if (size > rest_.size() / (isSolid(*info.element) ? info.element->size : 1)) refuse();
        // Resizing can move the elements, so their address is fetched afterwards.
        info.listResize(at, size);
        return values(static_cast<char*>(info.listData(at)), *info.element, size);
      }
      case ValueKind::Reference:
      case ValueKind::Asset: {
        const std::string_view path = text();
        return info.setTarget(at, references_ && !path.empty() ? references_->resolve(path, info) : nullptr);
      }
      default: return raw(at, info.size);
    }
  }

  std::span<const std::uint8_t> rest_;
  ReferenceResolver* references_;
};

}  // namespace

std::vector<std::uint8_t> writeBinary(const void* record, const RecordInfo& info, ReferenceResolver* references) {
  Writer writer(references);
  writer.number(signature(info));
  writer.record(static_cast<const char*>(record), info);
  // A member of a local variable isn't moved by itself on return, so without `move` the bytes
  // would be copied.
  return std::move(writer.bytes);
}

void readBinary(
    std::span<const std::uint8_t> bytes, void* record, const RecordInfo& info, ReferenceResolver* references) {
  Reader reader(bytes, references);
  // Checked before anything is written, so a record with another field list leaves the target
  // untouched. A failure further on leaves it partly filled.
  if (reader.number() != signature(info)) refuse();
  reader.record(static_cast<char*>(record), info);
  // Bytes left over mean that the data and the field list don't belong together, even if every
  // read succeeded.
  if (!reader.atEnd()) refuse();
}

}  // namespace engine
