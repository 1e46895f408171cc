/*
 * Finds assets that are held only by each other and clears their Asset fields, so that their owner
 * counts can fall to zero. Reach compares each count with the references found among the given
 * assets, starts from those with an owner left over, and follows links until nothing new turns up.
 * Its users may add more starting points before cutOffRest(), which does the walk and the
 * clearing. The visit functions supply the links from the field lists and, for templates, from the
 * components of the object tree.
 */
#include "engine/content/AssetCircles.hpp"

#include "engine/content/Template.hpp"
#include "engine/scene/ObjectMaker.hpp"
#include "engine/scene/Transform.hpp"

#include <unordered_map>
#include <unordered_set>

namespace engine {

namespace {

// Calls visit(field, value) for every Asset and Ref inside a value.
template <class Visit> void visitLinks(char* at, const ValueInfo& value, const Visit& visit) {
  if (value.isPlain()) return;
  switch (value.kind) {
    case ValueKind::Asset:
    case ValueKind::Reference: return visit(at, value);
    case ValueKind::Record:
      for (const FieldInfo& field : value.record().fields) visitLinks(at + field.offset, *field.value, visit);
      return;
    case ValueKind::List:
    case ValueKind::Array: {
      if (value.element->isPlain()) return;  // skips the many vertices of a mesh
      const bool isList = value.kind == ValueKind::List;
      char* const first = isList ? static_cast<char*>(value.listData(at)) : at;
      const std::size_t count = isList ? value.listSize(at) : value.count;
      for (std::size_t i = 0; i < count; ++i) visitLinks(first + i * value.element->size, *value.element, visit);
      return;
    }
    default: return;
  }
}

template <class Visit> void visitFields(Object& object, const Visit& visit) {
  for (const FieldInfo& field : object.classInfo().record().fields)
    visitLinks(reinterpret_cast<char*>(&object) + field.offset, *field.value, visit);
}

template <class Visit> void visitTree(const SceneObject& object, const Visit& visit) {
  for (Component* component : object.components()) visitFields(*component, visit);
  for (const Transform* child : object.transform().children()) visitTree(child->object(), visit);
}

template <class Visit> void visitReferences(AssetObject& asset, const Visit& visit) {
  visitFields(asset, visit);
  if (asset.isA<Template>())
    if (const auto root = static_cast<Template&>(asset).root()) visitTree(*root, visit);
}

// Finds out which of some assets are still in use.
class Reach {
public:
  // Each asset must be listed only once and not be null. For example, if A and B refer to each
  // other and the caller owns both, each has 2 owners. Taking off the caller's leaves 1, and the
  // reference from the other leaves 0, so neither is added. A third owner elsewhere would leave A
  // at 1, and A would keep B as well.
  explicit Reach(std::span<AssetObject* const> assets) : assets_(assets) {
    std::unordered_map<const Object*, int> ownersOutside;
    for (AssetObject* const asset : assets) {
      ownersOutside[asset] = asset->owners() - 1;
      if (asset->isA<Template>()) templates_[static_cast<Template*>(asset)->root().get()] = asset;
    }
    for (AssetObject* const asset : assets)
      visitReferences(*asset, [&](void* field, const ValueInfo& value) {
        // owners() counts Asset pointers only, so a Ref must not lower the number.
        if (value.kind != ValueKind::Asset) return;
        if (const auto target = ownersOutside.find(value.getTarget(field)); target != ownersOutside.end())
          --target->second;
      });
    for (AssetObject* const asset : assets)
      if (ownersOutside[asset] > 0) add(asset);
  }

  void add(AssetObject* asset) {
    if (asset && reached_.insert(asset).second) open_.push_back(asset);
  }
  void addTree(const SceneObject& root) {
    visitTree(root, [this](void* field, const ValueInfo& value) { follow(field, value); });
  }

  // Returns the assets that cannot be reached from any that was added, after clearing their references.
  std::vector<AssetObject*> cutOffRest() {
    // The list grows while it is walked, because follow() adds to it, so an index is used and not
    // an iterator.
    for (std::size_t i = 0; i < open_.size(); ++i)
      visitReferences(*open_[i], [this](void* field, const ValueInfo& value) { follow(field, value); });
    std::vector<AssetObject*> rest;
    for (AssetObject* const asset : assets_)
      if (!reached_.contains(asset)) rest.push_back(asset);
    // No listed asset is deleted in this loop, because the caller still owns each of them.
    for (AssetObject* const asset : rest)
      visitReferences(*asset, [](void* field, const ValueInfo& value) {
        if (value.kind == ValueKind::Asset) value.setTarget(field, nullptr);
      });
    return rest;
  }

private:
  // A reference to an object inside a template keeps the whole template in use.
  void follow(void* field, const ValueInfo& value) {
    Object* const target = value.getTarget(field);
    if (!target) return;
    if (value.kind == ValueKind::Asset) return add(static_cast<AssetObject*>(target));
    SceneObject* const object = target->isA<Component>()     ? &static_cast<Component*>(target)->object()
                                : target->isA<SceneObject>() ? static_cast<SceneObject*>(target)
                                                             : nullptr;
    if (!object || !object->isTemplate()) return;
    if (const auto home = templates_.find(&object->transform().root().object()); home != templates_.end())
      add(home->second);
  }

  std::span<AssetObject* const> assets_;
  std::unordered_map<const SceneObject*, AssetObject*> templates_;  // by their roots
  std::unordered_set<const AssetObject*> reached_;
  std::vector<AssetObject*> open_;
};

}  // namespace

// Nothing is added here, so only owners outside the list keep an asset as it is. The others are
// deleted when the parameter goes away, after their references are cleared.
void releaseAssets(std::vector<Asset<AssetObject>> assets) {
  std::vector<AssetObject*> all;
  for (const auto& asset : assets) all.push_back(asset.get());
  Reach(all).cutOffRest();
}

std::vector<AssetObject*> cutOffUnused(std::span<AssetObject* const> assets, std::span<AssetObject* const> wanted) {
  Reach reach(assets);
  for (AssetObject* const asset : wanted) reach.add(asset);
  // An Asset field in a scene already counts as an outside owner. The walk is needed for a Ref to
  // an object in a template, which no count shows.
  for (const Transform* const root : ObjectMaker::sceneRoots()) reach.addTree(root->object());
  for (const Transform* const root : ObjectMaker::keptRoots()) reach.addTree(root->object());
  return reach.cutOffRest();
}

}  // namespace engine
