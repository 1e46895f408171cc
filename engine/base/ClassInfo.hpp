#pragma once

#include "engine/base/Fields.hpp"

#include <atomic>
#include <cstdint>
#include <string_view>
#include <typeinfo>

namespace engine {

class Object;
struct Operation;

// What the engine knows of one class of components or assets. Filled before `main` by COMPONENT and ASSET.
struct ClassInfo {
  // Without namespaces; scenes and templates use it.
  std::string_view name;
  const ClassInfo* base = nullptr;
  // A new object in fresh memory; none for a class that cannot be made by itself.
  Object* (*make)(void* memory) = nullptr;
  std::uint32_t size = 0;
  std::uint32_t alignment = 0;
  // One bit for each callback that the class or a base of it overrides; see Behaviour.
  std::uint32_t callbacks = 0;
  const Operation* operations = nullptr;

  bool isRegistered() const { return collectOwnFields != nullptr; }
  bool derivesFrom(const ClassInfo& other) const { return order - other.order < other.span; }
  // All authored fields, the bases' first.
  const RecordInfo& record() const;
  // The operation of this class or of a base that a control can call by name; none when there is none.
  const Operation* findOperation(std::string_view name) const;

  // None when there is no such class.
  static const ClassInfo* find(std::string_view name);
  // The registered class that an object was made as with `new`.
  static const ClassInfo& of(const std::type_info& type);
  // Of all registered ones, linked by `next`.
  static ClassInfo* first();
  // Orders all registered classes, once, at the latest at the first look-up. Two classes of one name or a base that is
  // not registered throw std::logic_error.
  static void complete();

  // Set by the registration and by the numbering that follows it: a class and all that derives from it have the numbers
  // order … order + span - 1.
  void (*collectOwnFields)(Object* sample, FieldCollector& collector) = nullptr;
  const std::type_info* type = nullptr;
  std::uint32_t order = 0;
  std::uint32_t span = 0;
  // Where its per-frame and late callbacks come: below 0 before the others, above 0 after them.
  std::int16_t frameRank = 0;
  std::int16_t lateRank = 0;
  ClassInfo* next = nullptr;
  mutable std::atomic<const RecordInfo*> record_ = nullptr;
  mutable const struct CopyPlan* copyPlan_ = nullptr;
};

namespace detail {
template <class T> inline constinit ClassInfo classInfoOf{};
}

template <class T> const ClassInfo& classInfo() { return detail::classInfoOf<T>; }

// An operation that a control names as text: its parameters are ints, floats, texts, enumerations or scene objects.
struct OperationArgument;
struct Operation {
  enum class Parameter : std::uint8_t { Integer, Float, Text, Enumeration, SceneObject };
  static constexpr int maxParameters = 4;

  std::string_view name;
  int parameterCount = 0;
  Parameter parameters[maxParameters] = {};
  void (*call)(Object& target, const OperationArgument* arguments) = nullptr;
  const Operation* next = nullptr;
};

void registerClass(ClassInfo& info, std::string_view qualifiedName, ClassInfo* base);
void registerOperation(ClassInfo& info, Operation& operation, std::string_view name);

}  // namespace engine
