#pragma once

#include "engine/base/ClassInfo.hpp"

#include <cstdint>
#include <stdexcept>
#include <string>

namespace engine {

class Object;

// The index of an object in the table of living objects. The generation tells it from an earlier object at that index.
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
  static Entry* entries_;  // never null; entry 0 stays empty
};

// Thrown by `->` on a Ref that is null or whose object is gone.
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

  // Unique among all objects of this run, and never 0.
  std::int32_t instanceId() const { return instanceId_ != 0 ? instanceId_ : takeInstanceId(); }
  // The class with which the object was created.
  const ClassInfo& classInfo() const { return class_ ? *class_ : findClass(); }
  // Whether the object's class is T or derives from T.
  template <class T> bool isA() const { return classInfo().derivesFrom(engine::classInfo<T>()); }

  ObjectSlot slot() const { return slot_.generation != 0 ? slot_ : takeSlot(); }

protected:
  Object() = default;
  // From now on every Ref to this object reads as null.
  void releaseSlot();

private:
  friend class ObjectMaker;
  friend struct TreeCopier;

  // The class, the slot and the id are determined when somebody first asks: most objects never need them.
  const ClassInfo& findClass() const;
  ObjectSlot takeSlot() const;
  std::int32_t takeInstanceId() const;

  mutable const ClassInfo* class_ = nullptr;
  mutable ObjectSlot slot_;  // {0, 1} once released
  mutable std::int32_t instanceId_ = 0;
  mutable std::uint32_t copyIndex_ = 0;  // index in the list of TreeCopier.cpp while the object's tree is copied
};

}  // namespace engine
