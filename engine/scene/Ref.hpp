#pragma once

#include "engine/scene/Object.hpp"

#include <concepts>
#include <cstdint>

namespace engine {

// Throws MissingReference with the call stack.
[[noreturn]] void throwMissingReference();

// A reference to a scene object or component. It reads as null once its target is gone, and no new object revives it.
// It takes 8 bytes and counts no owners; main thread only.
template <class T> class Ref {
public:
  constexpr Ref() = default;
  constexpr Ref(std::nullptr_t) {}
  Ref(const T* target) {
    if (target) slot_ = static_cast<const Object*>(target)->slot();
  }
  Ref(const T& target) : Ref(&target) {}
  template <class U>
  requires(std::derived_from<U, T> && !std::same_as<U, T>) Ref(const Ref<U>& other) : slot_(other.slot()) {}

  // Returns the target, or null if it is gone.
  T* get() const { return static_cast<T*>(ObjectSlots::find(slot_)); }
  explicit operator bool() const { return ObjectSlots::find(slot_) != nullptr; }
  T* operator->() const {
    T* const target = get();
    if (!target) [[unlikely]]
      throwMissingReference();
    return target;
  }
  T& operator*() const { return *operator->(); }

  // Two references that read as null are equal.
  template <class U> bool operator==(const Ref<U>& other) const {
    return ObjectSlots::find(slot_) == ObjectSlots::find(other.slot());
  }
  bool operator==(const Object* other) const { return ObjectSlots::find(slot_) == other; }
  bool operator==(std::nullptr_t) const { return !*this; }

  ObjectSlot slot() const { return slot_; }
  Object* untyped() const { return ObjectSlots::find(slot_); }
  void setUntyped(Object* target) { slot_ = target ? target->slot() : ObjectSlot{}; }

private:
  ObjectSlot slot_;
};

template <class T> Ref(const T*) -> Ref<T>;
template <class T> Ref(T*) -> Ref<T>;

}  // namespace engine
