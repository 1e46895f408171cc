#pragma once

#include "engine/base/ClassInfo.hpp"

#include <cstdint>
#include <stdexcept>
#include <string>

namespace engine {

class Object;

// Where a scene object or component is found; the generation tells a new tenant from an old one.
struct ObjectSlot {
  std::uint32_t index = 0;
  std::uint32_t generation = 0;
};

class ObjectSlots {
public:
  static Object* find(ObjectSlot slot) {
    const Entry& entry = entries_[slot.index];
    return entry.generation == slot.generation ? entry.object : nullptr;
  }

private:
  friend class Object;
  struct Entry {
    Object* object = nullptr;
    std::uint32_t generation = 0;
  };
  static ObjectSlot take(Object* object);
  static void release(ObjectSlot slot);

  static Entry empty_;
  static Entry* entries_;  // never none; entry 0 stays empty
};

// Thrown by `->` on a reference that reads as none.
struct MissingReference : std::runtime_error {
  explicit MissingReference(std::string stack);
  std::string stack;
};

// The base of everything with an identity: scene objects, components and assets.
class Object {
public:
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;
  virtual ~Object();

  // Never 0, unique in a run.
  std::int32_t instanceId() const { return instanceId_ != 0 ? instanceId_ : takeInstanceId(); }
  // The class it was made as.
  const ClassInfo& classInfo() const { return class_ ? *class_ : findClass(); }
  // Also true for a base of its class.
  template <class T> bool isA() const { return classInfo().derivesFrom(engine::classInfo<T>()); }

  ObjectSlot slot() const { return slot_.generation != 0 ? slot_ : takeSlot(); }

protected:
  Object() = default;
  // From now on every Ref to it reads as none.
  void releaseSlot();

private:
  friend class ObjectMaker;
  friend struct TreeCopier;

  // All three are found at the first question: most objects are never asked.
  const ClassInfo& findClass() const;
  ObjectSlot takeSlot() const;
  std::int32_t takeInstanceId() const;

  mutable const ClassInfo* class_ = nullptr;
  mutable ObjectSlot slot_;  // {0, 1} once released
  mutable std::int32_t instanceId_ = 0;
  mutable std::uint32_t copyIndex_ = 0;  // of its copy, while its tree is copied
};

}  // namespace engine
