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
  // The name of the class without namespaces, as scenes and templates write it.
  std::string_view name;
  const ClassInfo* base = nullptr;
  // Constructs an object in `memory`. Null if the class is abstract or has no default constructor.
  Object* (*make)(void* memory) = nullptr;
  std::uint32_t size = 0;
  std::uint32_t alignment = 0;
  // One bit for each callback of Behaviour that the class or a base of it overrides.
  std::uint32_t callbacks = 0;
  const Operation* operations = nullptr;

  bool isRegistered() const { return collectOwnFields != nullptr; }
  bool derivesFrom(const ClassInfo& other) const { return order - other.order < other.span; }
  // All fields that scenes and templates may set, those of the base classes first.
  const RecordInfo& record() const;
  // Returns the operation `name` of this class or of a base class, or null. Controls such as buttons call operations by
  // name.
  const Operation* findOperation(std::string_view name) const;

  // Returns null if no class has this name.
  static const ClassInfo* find(std::string_view name);
  // Returns the registered class with this run-time type, or that of Object if it is not registered.
  static const ClassInfo& of(const std::type_info& type);
  // The first registered class; `next` leads to the others.
  static ClassInfo* first();
  // Builds the look-up tables and numbers all registered classes, once. The first look-up does it if nobody has before.
  // Throws std::logic_error if two classes have the same name or a base class is not registered.
  static void complete();

  // The members from here on belong to the registration and to `complete`. A class and all that derive from it have the
  // numbers from `order` to `order + span - 1`.
  void (*collectOwnFields)(Object* sample, FieldCollector& collector) = nullptr;
  const std::type_info* type = nullptr;
  std::uint32_t order = 0;
  std::uint32_t span = 0;
  // The place of the class in the order of `onFrame` and `onLateFrame` calls: below 0 before all others, above 0 after
  // them.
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

struct OperationArgument;
// A member function that a control calls by its name. Its parameters are ints, floats, texts, enumerations or scene
// objects.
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
