/*
 * Hands out the table entries through which a reference finds its object or learns that it is
 * gone. Releasing an entry raises its generation before the index returns to the free list, so a
 * slot kept from the earlier object no longer matches when a later object gets the same index.
 */
#include "engine/scene/Object.hpp"

#include "engine/base/Log.hpp"
#include "engine/scene/Ref.hpp"

#include <algorithm>
#include <atomic>
#include <vector>

namespace engine {

namespace {

// Never freed, because static objects release their slots when the program ends.
struct SlotTable {
  std::vector<std::uint32_t> free;
  std::uint32_t count = 1;
  std::uint32_t capacity = 1;
};
SlotTable& slots() {
  static SlotTable& table = *new SlotTable;
  return table;
}

// Entry 0 keeps generation 0, so this slot matches nothing and find() returns null. Its own
// generation is not 0, which stops slot() from taking a new entry for a released object.
constexpr ObjectSlot releasedSlot{0, 1};

}  // namespace

constinit ObjectSlots::Entry ObjectSlots::empty_{};
constinit ObjectSlots::Entry* ObjectSlots::entries_ = &ObjectSlots::empty_;

ObjectSlot ObjectSlots::take(Object* object) {
  SlotTable& table = slots();
  std::uint32_t index = table.count;
  if (!table.free.empty()) {
    index = table.free.back();
    table.free.pop_back();
  } else {
    // The table begins as the single static entry, so the first take grows it to 1024 and copies
    // entry 0 along; after that it doubles to 2048, 4096 and so on.
    if (table.count == table.capacity) {
      table.capacity = std::max(1024u, table.capacity * 2);
      auto* larger = new Entry[table.capacity];
      std::copy_n(entries_, table.count, larger);
      if (entries_ != &empty_) delete[] entries_;
      entries_ = larger;
    }
    ++table.count;
    entries_[index].generation = 1;
  }
  entries_[index].object = object;
  return {index, entries_[index].generation};
}

void ObjectSlots::release(ObjectSlot slot) {
  Entry& entry = entries_[slot.index];
  entry.object = nullptr;
  if (++entry.generation != 0)
    slots().free.push_back(slot.index);  // a slot whose generation has wrapped around is retired
}

Object::~Object() { releaseSlot(); }

void Object::releaseSlot() {
  if (slot_.index != 0) ObjectSlots::release(slot_);
  // An object that is released early releases again in its destructor; index 0 makes that second
  // call do nothing.
  slot_ = releasedSlot;
}

ObjectSlot Object::takeSlot() const { return slot_ = ObjectSlots::take(const_cast<Object*>(this)); }

const ClassInfo& Object::findClass() const { return *(class_ = &ClassInfo::of(typeid(*this))); }

std::int32_t Object::takeInstanceId() const {
  static std::atomic<std::int32_t> last = 0;
  return instanceId_ = ++last;
}

MissingReference::MissingReference(std::string callers)
    : std::runtime_error("a reference to a missing object was used"),
      stack(std::move(callers)) {}

void throwMissingReference() { throw MissingReference(callStack(1)); }

}  // namespace engine
