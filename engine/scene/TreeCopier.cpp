/*
 * Copies a tree of objects in two passes. `copyTree` first makes all objects and components and
 * records each original with its copy in `copied`; then `copyFields` fills in the fields and turns
 * references to originals into references to their copies. The second pass needs the complete
 * list, since a field may refer to an object further down the tree. How to copy a class is worked
 * out once and kept in its `copyPlan_`. Activation comes last, when the copy is filled and
 * attached.
 */
#include "engine/scene/ObjectMaker.hpp"

#include <algorithm>
#include <cstring>

namespace engine {

// How to copy the fields of one class: neighbouring plain fields with one memcpy, all others one by one.
struct CopyPlan {
  struct Piece {
    std::uint32_t offset, size;
  };
  struct Field {
    std::uint32_t offset;
    const ValueInfo* value;
    bool refers;  // contains references to scene objects
  };
  std::vector<Piece> pieces;
  std::vector<std::uint32_t> references;  // offsets of single Refs
  std::vector<Field> fields;
};

namespace {

// `open` holds the records that enclose this value, because a record may contain a list of its own type.
bool refersToObjects(const ValueInfo& value, std::vector<const RecordInfo*>& open) {
  switch (value.kind) {
    case ValueKind::Reference: return true;
    case ValueKind::List:
    case ValueKind::Array: return refersToObjects(*value.element, open);
    case ValueKind::Record: {
      const RecordInfo* record = &value.record();
      // The enclosing call is already looking at the other fields of this record, so false loses
      // nothing here and ends the recursion.
      if (std::find(open.begin(), open.end(), record) != open.end()) return false;
      open.push_back(record);
      const bool refers = std::any_of(record->fields.begin(), record->fields.end(), [&](const FieldInfo& field) {
        return refersToObjects(*field.value, open);
      });
      // Only enclosing records stay in the list. A record that appears again in a neighbouring
      // field must be examined anew.
      open.pop_back();
      return refers;
    }
    default: return false;
  }
}

const CopyPlan* makePlan(const RecordInfo& record) {
  auto* plan = new CopyPlan;
  for (const FieldInfo& field : record.fields) {
    std::vector<const RecordInfo*> open;
    if (field.value->kind == ValueKind::Reference) {
      plan->references.push_back(field.offset);
    } else if (!field.value->isPlain()) {
      // Not plain means that raw bytes will not do, so the value is later copied with `assign`.
      plan->fields.push_back({field.offset, field.value, refersToObjects(*field.value, open)});
    } else if (!plan->pieces.empty() && plan->pieces.back().offset + plan->pieces.back().size == field.offset) {
      // The field starts where the last piece ends, so the piece grows. Fields of 4 bytes at
      // offsets 16 and 20 become one piece of 8 bytes at 16; a field at 28 starts a new piece, and
      // the bytes between are left alone.
      plan->pieces.back().size += field.value->size;
    } else {
      plan->pieces.push_back({field.offset, field.value->size});
    }
  }
  return plan;
}

// The objects of the tree that is being copied, with their copies. `copyIndex_` of an original is its index in
// `copied`.
struct Copied {
  const Object* original;
  Object* copy;
};
std::vector<Copied> copied;

}  // namespace

struct TreeCopier {
  static void remember(const Object& original, Object& copy) {
    original.copyIndex_ = static_cast<std::uint32_t>(copied.size());
    copied.push_back({&original, &copy});
  }

  static Object* copyOf(Object* target) {
    const std::uint32_t index = target->copyIndex_;
    // `copyIndex_` may be left from an earlier copy, so the entry must also name this target. If
    // index 3 now belongs to another object, or the list is shorter, the target lies outside the
    // tree and is returned unchanged.
    return index < copied.size() && copied[index].original == target ? copied[index].copy : target;
  }

  // Changes the references inside a copied value so that they point into the copied tree.
  static void redirect(void* place, const ValueInfo& value) {
    switch (value.kind) {
      case ValueKind::Reference:
        // A reference that reads as null is left as it was copied.
        if (Object* target = value.getTarget(place)) value.setTarget(place, copyOf(target));
        break;
      case ValueKind::List: redirectAll(value.listData(place), value.listSize(place), *value.element); break;
      case ValueKind::Array: redirectAll(place, value.count, *value.element); break;
      case ValueKind::Record:
        for (const FieldInfo& field : value.record().fields)
          redirect(static_cast<char*>(place) + field.offset, *field.value);
        break;
      default: break;
    }
  }
  static void redirectAll(void* first, std::size_t count, const ValueInfo& element) {
    for (std::size_t i = 0; i < count; ++i) redirect(static_cast<char*>(first) + i * element.size, element);
  }

  static void copyFields(const Object& original, Object& copy) {
    // Both objects must have the same class, because one set of offsets is used for both.
    // `copyTree` sees to this by making each component from the class of its original.
    const ClassInfo& type = copy.classInfo();
    if (!type.copyPlan_) type.copyPlan_ = makePlan(type.record());
    const char* from = reinterpret_cast<const char*>(&original);
    char* to = reinterpret_cast<char*>(&copy);
    for (const auto& piece : type.copyPlan_->pieces) std::memcpy(to + piece.offset, from + piece.offset, piece.size);
    for (const std::uint32_t offset : type.copyPlan_->references) {
      ObjectSlot slot;  // a Ref contains nothing else
      std::memcpy(&slot, from + offset, sizeof slot);
      // The slot of a target that is gone is copied as it is, and the copied reference reads as
      // null, too.
      if (Object* target = ObjectSlots::find(slot)) slot = copyOf(target)->slot();
      std::memcpy(to + offset, &slot, sizeof slot);
    }
    for (const auto& field : type.copyPlan_->fields) {
      // `assign` brings over the references to the originals, so `redirect` must follow it. It is
      // skipped for values that cannot contain any.
      field.value->assign(to + field.offset, from + field.offset);
      if (field.refers) redirect(to + field.offset, *field.value);
    }
  }
};

SceneObject& ObjectMaker::copyTree(const SceneObject& source, Place place) {
  SceneObject& object = makeObject(source.name_, place);
  object.tag_ = source.tag_;
  object.layer_ = source.layer_;
  object.activeSelf_ = source.activeSelf_;
  TreeCopier::remember(source, object);
  object.components_.reserve(source.components_.size());
  for (const Component* component : source.components_) {
    object.components_.push_back(&makeComponent(object, component->classInfo()));
    TreeCopier::remember(*component, *object.components_.back());
  }
  // The transform is the first component, and copying in order keeps it first.
  object.transform_ = static_cast<Transform*>(object.components_.front());
  object.transform_->children_.reserve(source.transform_->children_.size());
  for (const Transform* child : source.transform_->children_) {
    Transform& copy = *copyTree(child->object(), place).transform_;
    // Inside the copy the links are set directly and in the order of the source. Only the root
    // goes through `attach`, once the fields are filled.
    copy.parent_ = object.transform_;
    object.transform_->children_.push_back(&copy);
  }
  return object;
}

SceneObject& ObjectMaker::copy(const SceneObject& source, Transform* parent, Place place) {
  // A parent overrides `place`, so that a tree never mixes template and scene objects.
  if (parent) place = parent->object().isTemplate_ ? Place::Template : Place::Scene;
  // `copied` is shared by all copies and must start empty, because the indices count from its
  // beginning.
  copied.clear();
  SceneObject& root = copyTree(source, place);
  for (const Copied& pair : copied)
    if (pair.original->classInfo().record().fields.size() > 0) TreeCopier::copyFields(*pair.original, *pair.copy);
  copied.clear();
  attach(*root.transform_, parent);
  return root;
}

Ref<SceneObject> instantiate(Ref<SceneObject> source, Ref<Transform> parent) {
  // A null `source` throws MissingReference here, before anything is created.
  SceneObject& copy = ObjectMaker::copy(*source, parent.get());
  ObjectMaker::activate(copy);
  return copy;
}

Ref<SceneObject> instantiate(Ref<SceneObject> source, const Placement& placement, Ref<Transform> parent) {
  SceneObject& copy = ObjectMaker::copy(*source, parent.get());
  // The position and rotation are set after attaching, since their conversion to local values
  // needs the parent, and before activation, so that `onCreate` already finds the object in its
  // place.
  copy.transform().setPosition(placement.position);
  copy.transform().setRotation(placement.rotation);
  ObjectMaker::activate(copy);
  return copy;
}

}  // namespace engine
