/*
 * Registration links each ClassInfo and Operation into a list through its own `next` member. The
 * first look-up turns the class list into maps by name and by type and numbers the class tree,
 * which `derivesFrom` compares. Field lists come later, one class at a time, from a temporary
 * object, and stay in `record_`. The tables are built once, so a class registered after the first
 * look-up is not found by name or type.
 */
#include "engine/base/ClassInfo.hpp"

#include "engine/scene/Object.hpp"

#include <algorithm>
#include <mutex>
#include <new>
#include <stdexcept>
#include <string>
#include <typeindex>
#include <unordered_map>
#include <vector>

namespace engine {

namespace {

// `constinit` gives the list head its value before any dynamic initialiser runs, so static
// initialisers in other files may register classes in whatever order they run.
constinit ClassInfo* firstRegistered = nullptr;

struct ClassTable {
  std::unordered_map<std::string_view, const ClassInfo*> byName;
  std::unordered_map<std::type_index, const ClassInfo*> byType;

  ClassTable() {
    // Object is entered by hand under its name but not by type; `ClassInfo::of` falls back to it.
    ClassInfo& root = detail::classInfoOf<Object>;
    root.name = "Object";
    byName.emplace(root.name, &root);
    std::unordered_map<const ClassInfo*, std::vector<ClassInfo*>> derived;
    for (ClassInfo* info = firstRegistered; info; info = info->next) {
      if (!byName.emplace(info->name, info).second)
        throw std::logic_error("two classes are registered as " + std::string(info->name));
      // Numbering walks down from Object, so classes below an unregistered base would never be
      // reached and would keep order 0.
      if (info->base != &root && !info->base->isRegistered())
        throw std::logic_error("the base of " + std::string(info->name) + " is not registered");
      byType.emplace(*info->type, info);
      derived[info->base].push_back(info);
    }
    // The list order depends on the order of static initialisation across files. Sorting siblings
    // by name makes the numbers independent of it.
    for (auto& [base, classes] : derived)
      std::sort(classes.begin(), classes.end(), [](auto* a, auto* b) { return a->name < b->name; });
    // Numbers start at 1. A class without a number has order 0, and 0 minus a real order wraps to
    // a huge unsigned value, so `derivesFrom` says no.
    number(root, derived, 1);
  }

  // Gives `info` and all classes that derive from it consecutive numbers, from `next` on. Returns the next free number.
  static std::uint32_t number(ClassInfo& info, auto& derived, std::uint32_t next) {
    info.order = next++;
    if (const auto found = derived.find(&info); found != derived.end())
      for (ClassInfo* child : found->second) next = number(*child, derived, next);
    // For Object with children A and B, and A1 below A, the orders are Object 1, A 2, A1 3, B 4,
    // and A has span 2. A1 derives from A because 3 - 2 < 2; B does not because 4 - 2 is not below
    // 2.
    info.span = next - info.order;
    return next;
  }
};

const ClassTable& table() {
  // Initialised once even when several threads arrive together. If the constructor throws, the
  // next call tries again.
  static const ClassTable classes;
  return classes;
}

// Without a colon `rfind` gives npos, and npos + 1 is 0, so the whole name stays. The result
// points into the caller's text, which must outlive it.
std::string_view withoutNamespaces(std::string_view name) { return name.substr(name.rfind(':') + 1); }

void collectFields(const ClassInfo& info, Object* sample, FieldCollector& collector) {
  // Ends the climb at the first class without a field collector. The recursion comes before the
  // class's own fields, which puts base fields first.
  if (!info.isRegistered()) return;
  collectFields(*info.base, sample, collector);
  info.collectOwnFields(sample, collector);
}

// To collect the fields of a class, an object of it is needed. For an abstract class it is one of a derived class.
const ClassInfo* makeableFrom(const ClassInfo& info) {
  if (info.make) return &info;
  // `derivesFrom` needs the numbers from `complete`, which `record` calls beforehand.
  for (const ClassInfo* other = firstRegistered; other; other = other->next)
    if (other->make && other->derivesFrom(info)) return other;
  return nullptr;
}

RecordInfo* collectRecord(const ClassInfo& info) {
  auto* record = new RecordInfo;
  record->size = info.size;
  const ClassInfo* maker = makeableFrom(info);
  // With no class to make a sample from, the record has its size but an empty field list.
  if (!maker) return record;
  // Size and alignment are those of the class really constructed, which may be a derived one
  // larger than `info`.
  void* memory = ::operator new(maker->size, std::align_val_t(maker->alignment));
  Object* sample = maker->make(memory);
  FieldCollector collector(sample, *record);
  collectFields(info, sample, collector);
  // The object was built in raw aligned memory, so it is destroyed first and the memory then
  // released with the same alignment.
  sample->~Object();
  ::operator delete(memory, std::align_val_t(maker->alignment));
  return record;
}

}  // namespace

void registerClass(ClassInfo& info, std::string_view qualifiedName, ClassInfo* base) {
  info.name = withoutNamespaces(qualifiedName);
  info.base = base;
  info.next = firstRegistered;
  firstRegistered = &info;
}

void registerOperation(ClassInfo& info, Operation& operation, std::string_view name) {
  operation.name = name;
  operation.next = info.operations;
  info.operations = &operation;
}

void ClassInfo::complete() { table(); }
ClassInfo* ClassInfo::first() { return firstRegistered; }

const ClassInfo* ClassInfo::find(std::string_view name) {
  const auto found = table().byName.find(name);
  return found == table().byName.end() ? nullptr : found->second;
}

const ClassInfo& ClassInfo::of(const std::type_info& type) {
  const auto found = table().byType.find(type);
  return found == table().byType.end() ? engine::classInfo<Object>() : *found->second;
}

const RecordInfo& ClassInfo::record() const {
  // Acquire pairs with the release store below: a thread that sees the pointer also sees the
  // filled record.
  if (const auto* known = record_.load(std::memory_order_acquire)) return *known;
  complete();
  // Recursive, because the sample's constructor runs under this lock and may ask for another
  // record on the same thread.
  static std::recursive_mutex mutex;
  const std::lock_guard lock(mutex);
  // Checked again under the lock, since another thread may have stored the record while this one
  // waited.
  if (!record_.load(std::memory_order_relaxed)) record_.store(collectRecord(*this), std::memory_order_release);
  return *record_.load(std::memory_order_relaxed);
}

const Operation* ClassInfo::findOperation(std::string_view name) const {
  // Searches from this class upwards, so an operation hides one of the same name in a base.
  for (const ClassInfo* info = this; info; info = info->base)
    for (const Operation* operation = info->operations; operation; operation = operation->next)
      if (operation->name == name) return operation;
  return nullptr;
}

}  // namespace engine
