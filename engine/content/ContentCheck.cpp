/*
 * Reports problems in content and checks that operations named in records exist. operations()
 * looks at the record itself and passes each field to checkValue(), which calls it again for
 * records inside, also those in lists and arrays. References to other objects are not followed, so
 * assets that refer to each other cannot cause an endless loop.
 */
#include "engine/base/ClassInfo.hpp"
#include "engine/base/Log.hpp"
#include "engine/content/ContentFiles.hpp"
#include "engine/scene/SceneObject.hpp"

#include <algorithm>
#include <stdexcept>

namespace engine {

namespace {

// Gives null not only if there is no such field, but also if it has another type. Types are
// compared by the address of their description.
template <class T> const T* fieldOf(const char* record, const RecordInfo& info, std::string_view name) {
  const FieldInfo* const field = info.find(name);
  return field && field->value == &valueInfo<T>() ? reinterpret_cast<const T*>(record + field->offset) : nullptr;
}

// The most exact hint decides alone: with a target set, a "component" beside it is not looked at,
// even if no component of the target has the operation. An unset target or an empty component name
// counts as no hint.
bool exists(std::string_view operation, const char* record, const RecordInfo& info) {
  if (const auto* const target = fieldOf<Ref<SceneObject>>(record, info, "target"); target && *target) {
    const auto& components = (*target)->components();
    return std::any_of(components.begin(), components.end(), [operation](const Component* component) {
      return component->classInfo().findOperation(operation);
    });
  }
  if (const auto* const name = fieldOf<std::string>(record, info, "component"); name && !name->empty()) {
    const ClassInfo* const component = ClassInfo::find(*name);
    return component && component->findOperation(operation);
  }
  for (const ClassInfo* type = ClassInfo::first(); type; type = type->next)
    if (type->findOperation(operation)) return true;
  return false;
}

void checkValue(const char* at, const ValueInfo& value) {
  const char* first = at;
  std::size_t count = value.count;
  switch (value.kind) {
    case ValueKind::Record: return ContentCheck::operations(at, value.record());
    case ValueKind::List:
      count = value.listSize(at);
      first = static_cast<const char*>(value.listData(const_cast<char*>(at)));
      break;
    case ValueKind::Array: break;
    default: return;
  }
  if (value.element->isPlain()) return;
  for (std::size_t i = 0; i < count; ++i) checkValue(first + i * value.element->size, *value.element);
}

}  // namespace

void ContentCheck::problem(std::string_view path, std::string_view problem) {
  if (report)
    report(path, problem);
  else
    logError(std::string(path) + ": " + std::string(problem));
}

void ContentCheck::operations(const void* record, const RecordInfo& info) {
  const char* const at = static_cast<const char*>(record);
  const auto* const operation = fieldOf<std::string>(at, info, "operation");
  if (operation && !operation->empty() && !exists(*operation, at, info))
    throw std::runtime_error("there is no operation \"" + *operation + "\" to call");
  for (const FieldInfo& field : info.fields) checkValue(at + field.offset, *field.value);
}

}  // namespace engine
