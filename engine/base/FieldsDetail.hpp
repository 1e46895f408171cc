/*
 * Builds the run-time description of a C++ type at compile-time choice of branch, and keeps one
 * per type in a function-local static. `valueInfo` describes a single value and `recordInfo` a
 * type with a field list; each leads to the other, since records hold values and a value may be a
 * record. Descriptions point at one another, which works because the statics never move.
 */
#pragma once

// How each C++ type becomes a ValueInfo. Nothing here is called by hand.

namespace engine {

// Only declared here, because ClassInfo.hpp itself includes Fields.hpp.
template <class T> const ClassInfo& classInfo();

namespace detail {

template <class T> struct IsVector : std::false_type {};
template <class E> struct IsVector<std::vector<E>> : std::true_type {};

// Gives std::array and plain arrays the same two members, so that `describeValue` treats them
// alike.
template <class T> struct FixedArray : std::false_type {};
template <class E, std::size_t N> struct FixedArray<std::array<E, N>> : std::true_type {
  using Element = E;
  static constexpr std::uint32_t count = N;
};
template <class E, std::size_t N> struct FixedArray<E[N]> : std::true_type {
  using Element = E;
  static constexpr std::uint32_t count = N;
};

template <class T> struct IsRef : std::false_type {};
template <class T> struct IsRef<Ref<T>> : std::true_type { using Target = T; };
template <class T> struct IsAsset : std::false_type {};
template <class T> struct IsAsset<Asset<T>> : std::true_type { using Target = T; };

// Plain arrays cannot be assigned as a whole, so their elements are assigned one by one.
template <class T> void assignValue(void* to, const void* from) {
  if constexpr (std::is_array_v<T>)
    for (std::size_t i = 0; i < std::extent_v<T>; ++i) (*static_cast<T*>(to))[i] = (*static_cast<const T*>(from))[i];
  else
    *static_cast<T*>(to) = *static_cast<const T*>(from);
}

// The order of the branches matters: bool is also an integral type, and strings, vectors and
// std::array are classes that must be caught before the record branch. `plain` stays false for
// texts, lists, arrays and references; `isPlain` asks an array's element instead.
template <class T> ValueInfo describeValue() {
  ValueInfo info;
  info.size = sizeof(T);
  info.assign = &assignValue<T>;
  if constexpr (std::is_same_v<T, bool>) {
    info.kind = ValueKind::Bool;
    info.plain = true;
  } else if constexpr (std::is_integral_v<T>) {
    info.kind = ValueKind::Integer;
    info.isSigned = std::is_signed_v<T>;
    info.plain = true;
  } else if constexpr (std::is_floating_point_v<T>) {
    info.kind = ValueKind::Float;
    info.plain = true;
  } else if constexpr (std::is_enum_v<T>) {
    info.kind = ValueKind::Enumeration;
    info.isSigned = std::is_signed_v<std::underlying_type_t<T>>;
    info.plain = true;
    // Stays null for an enumeration without a table of names.
    if constexpr (NamedEnum<T>) info.enumTable = &enumTable<T>;
  } else if constexpr (std::is_same_v<T, std::string>) {
    info.kind = ValueKind::Text;
  } else if constexpr (IsVector<T>::value) {
    using Element = typename T::value_type;
    static_assert(!std::is_same_v<Element, bool>, "a list of bool has no addresses: use std::vector<std::uint8_t>");
    info.kind = ValueKind::List;
    // The element's description is built right here, while records, tables and target classes are
    // stored as functions to call later. So a record may hold a list of its own type: describing
    // the element does not enter `recordInfo` again while its static is still being initialised.
    info.element = &valueInfo<Element>();
    info.listSize = [](const void* list) { return static_cast<const T*>(list)->size(); };
    info.listResize = [](void* list, std::size_t size) { static_cast<T*>(list)->resize(size); };
    // The pointer holds only until the list is resized in a way that moves its elements.
    info.listData = [](void* list) -> void* { return static_cast<T*>(list)->data(); };
  } else if constexpr (FixedArray<T>::value) {
    info.kind = ValueKind::Array;
    info.element = &valueInfo<typename FixedArray<T>::Element>();
    info.count = FixedArray<T>::count;
  } else if constexpr (IsRef<T>::value || IsAsset<T>::value) {
    using Target = typename std::conditional_t<IsRef<T>::value, IsRef<T>, IsAsset<T>>::Target;
    info.kind = IsRef<T>::value ? ValueKind::Reference : ValueKind::Asset;
    info.target = &classInfo<Target>;
    info.getTarget = [](const void* field) -> Object* { return static_cast<const T*>(field)->untyped(); };
    info.setTarget = [](void* field, Object* target) { static_cast<T*>(field)->setUntyped(target); };
  } else {
    static_assert(Described<T>, "a field's type needs a field list of its own: FIELDS(…)");
    info.kind = ValueKind::Record;
    info.record = &recordInfo<T>;
    // Only half of the answer; `isPlain` also asks the fields.
    info.plain = std::is_trivially_copyable_v<T>;
  }
  return info;
}

}  // namespace detail

template <class T> const ValueInfo& valueInfo() {
  static const ValueInfo info = detail::describeValue<T>();
  return info;
}

template <class T> const RecordInfo& recordInfo() {
  static const RecordInfo info = [] {
    RecordInfo record;
    record.size = sizeof(T);
    // Found by whether the call compiles, so a type opts in just by having a suitable `fromText`.
    if constexpr (requires(T & one, std::string_view text) { one.fromText(text); })
      record.fromText = [](void* one, std::string_view text) { static_cast<T*>(one)->fromText(text); };
    // A real object is needed to measure where its fields lie. Only offsets from its start are
    // kept, so the sample may go away afterwards.
    T sample{};
    FieldCollector collector(&sample, record);
    FieldAccess::collect(sample, collector);
    return record;
  }();
  return info;
}

}  // namespace engine
