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
  std::int32_t instanceId() const { return instanceId_; }
  // The class it was made as; none for scene objects.
  const ClassInfo& classInfo() const { return *class_; }
  // Also true for a base of its class.
  template <class T> bool isA() const { return class_->derivesFrom(engine::classInfo<T>()); }

  ObjectSlot slot() const { return slot_; }

protected:
  Object();
  // From now on every Ref to it reads as none.
  void releaseSlot();

private:
  friend class ObjectMaker;
  friend struct ClassInfo;

  const ClassInfo* class_;
  ObjectSlot slot_;
  std::int32_t instanceId_;
};

}  // namespace engine
