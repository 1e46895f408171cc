#pragma once

#include "engine/base/Enum.hpp"

#include <array>
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// Each type lists its fields once, with `FIELDS(location, speed_, rows)` inside the type. The closing underscore of a
// private member is not part of the field's name. From that list the engine reads and writes JSON, scenes and
// templates, copies objects with the references between them, and sets fields by name. The type may not be declared
// inside a function.
namespace engine {

template <class T> class Ref;
template <class T> class Asset;
class Object;
struct ClassInfo;
struct RecordInfo;

enum class ValueKind : std::uint8_t {
  Bool,
  Integer,
  Float,
  Text,
  Enumeration,
  Record,
  List,       // std::vector
  Array,      // std::array or a plain array: a fixed number of elements
  Reference,  // Ref<T> to a scene object or component
  Asset,      // Asset<T>
};

// How values of one C++ type behave at run time.
struct ValueInfo {
  ValueKind kind{};
  bool isSigned = false;
  bool plain = false;  // see isPlain, which also looks into records and arrays
  std::uint32_t size = 0;
  std::uint32_t count = 0;                    // Array
  const ValueInfo* element = nullptr;         // List, Array
  const RecordInfo& (*record)() = nullptr;    // Record
  const EnumTable& (*enumTable)() = nullptr;  // Enumeration; null if it was not declared with ENUM
  const ClassInfo& (*target)() = nullptr;     // Reference, Asset: the class that the field accepts

  std::size_t (*listSize)(const void* list) = nullptr;
  void (*listResize)(void* list, std::size_t size) = nullptr;
  void* (*listData)(void* list) = nullptr;  // lists of bool are not supported: use std::vector<std::uint8_t>
  void (*assign)(void* to, const void* from) = nullptr;
  // Reference, Asset: returns the object or asset that the field refers to, or null.
  Object* (*getTarget)(const void* field) = nullptr;
  void (*setTarget)(void* field, Object* target) = nullptr;

  // Whether copying the bytes copies the value: it owns no memory and refers to no scene object.
  bool isPlain() const;
};

struct FieldInfo {
  std::string_view name;
  std::uint32_t offset;
  const ValueInfo* value;
};

// The fields of one type, those of its base first.
struct RecordInfo {
  std::vector<FieldInfo> fields;
  std::uint32_t size = 0;
  bool plain = true;  // whether all fields are; see ValueInfo::isPlain
  // Calls the record's own `fromText(std::string_view)`; null if it has none. With it, content may write the record as
  // a text.
  void (*fromText)(void* record, std::string_view text) = nullptr;

  // Returns the field with exactly this name, or null.
  const FieldInfo* find(std::string_view name) const;
};

template <class T> const RecordInfo& recordInfo();
template <class T> const ValueInfo& valueInfo();

// Collects the fields of a sample object; the macros below call it.
class FieldCollector {
public:
  FieldCollector(const void* sample, RecordInfo& record) : sample_(static_cast<const char*>(sample)), record_(record) {}

  template <class... Fields> void add(const char* names, Fields&... fields) {
    if constexpr (sizeof...(Fields) > 0) {
      const ValueInfo* const values[] = {&valueInfo<std::remove_cv_t<Fields>>()...};
      const std::uint32_t offsets[] = {offsetOf(&fields)...};
      append(names, values, offsets, sizeof...(Fields));
    }
  }

private:
  std::uint32_t offsetOf(const volatile void* field) const {
    return static_cast<std::uint32_t>(static_cast<const volatile char*>(field) - sample_);
  }
  void append(const char* names, const ValueInfo* const* values, const std::uint32_t* offsets, std::size_t count);

  const char* sample_;
  RecordInfo& record_;
};

// Gives the macros below access to private members. The function that they write into a type is a template, so that a
// file which only uses the type does not compile the description of its fields.
struct FieldAccess {
  template <class T> static void collect(T& sample, FieldCollector& collector) {
    sample.engineCollectFields(collector);
  }
  // Whether T itself has a field list, rather than a base of it.
  template <class T> static constexpr bool hasOwn() {
    if constexpr (requires { &T::template engineCollectFields<FieldCollector>; })
      return std::is_same_v<decltype(&T::template engineCollectFields<FieldCollector>), void (T::*)(FieldCollector&)>;
    else
      return false;
  }
};

// A plain record: any default-constructible type with a field list.
template <class T>
concept Described = std::is_class_v<T> && FieldAccess::hasOwn<T>();

}  // namespace engine

#define FIELDS(...)                                                                             \
  friend struct ::engine::FieldAccess;                                                          \
  template <class EngineCollector> void engineCollectFields(EngineCollector& engineCollector) { \
    engineCollector.add(#__VA_ARGS__ __VA_OPT__(, ) __VA_ARGS__);                               \
  }
// For a plain record with a base: the fields of the base come first. Components and assets name their base in COMPONENT
// or ASSET instead.
#define FIELDS_AFTER(Base, ...)                                                                 \
  friend struct ::engine::FieldAccess;                                                          \
  template <class EngineCollector> void engineCollectFields(EngineCollector& engineCollector) { \
    ::engine::FieldAccess::collect<Base>(*this, engineCollector);                               \
    engineCollector.add(#__VA_ARGS__ __VA_OPT__(, ) __VA_ARGS__);                               \
  }

#include "engine/base/FieldsDetail.hpp"
