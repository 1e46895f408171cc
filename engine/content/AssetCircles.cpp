#include "engine/content/AssetCircles.hpp"

#include "engine/content/Template.hpp"
#include "engine/scene/Transform.hpp"

#include <unordered_map>

namespace engine {

namespace {

// Calls visit(field, value) for every Asset inside a value.
template <class Visit> void visitAssets(char* at, const ValueInfo& value, const Visit& visit) {
  if (value.isPlain()) return;
  switch (value.kind) {
    case ValueKind::Asset: return visit(at, value);
    case ValueKind::Record:
      for (const FieldInfo& field : value.record().fields) visitAssets(at + field.offset, *field.value, visit);
      return;
    case ValueKind::List:
    case ValueKind::Array: {
      const bool isList = value.kind == ValueKind::List;
      char* const first = isList ? static_cast<char*>(value.listData(at)) : at;
      const std::size_t count = isList ? value.listSize(at) : value.count;
      for (std::size_t i = 0; i < count; ++i) visitAssets(first + i * value.element->size, *value.element, visit);
      return;
    }
    default: return;
  }
}

template <class Visit> void visitFields(Object& object, const Visit& visit) {
  for (const FieldInfo& field : object.classInfo().record().fields)
    visitAssets(reinterpret_cast<char*>(&object) + field.offset, *field.value, visit);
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

}  // namespace

void releaseAssets(std::vector<Asset<AssetObject>> assets) {
  // How many owners each asset has outside of the others' fields.
  std::unordered_map<const Object*, int> outside;
  for (const auto& asset : assets) outside[asset.get()] = asset->owners() - 1;
  const auto ownerIsInside = [&outside](void* field, const ValueInfo& value) {
    if (const auto target = outside.find(value.getTarget(field)); target != outside.end()) --target->second;
  };
  for (const auto& asset : assets) visitReferences(*asset, ownerIsInside);

  // What those can reach stays whole.
  std::vector<AssetObject*> reached;
  for (const auto& asset : assets)
    if (outside[asset.get()] > 0) reached.push_back(asset.get());
  for (std::size_t i = 0; i < reached.size(); ++i)
    visitReferences(*reached[i], [&](void* field, const ValueInfo& value) {
      const auto target = outside.find(value.getTarget(field));
      if (target == outside.end() || target->second > 0) return;
      target->second = 1;
      reached.push_back(static_cast<AssetObject*>(value.getTarget(field)));
    });
  for (const auto& asset : assets)
    if (outside[asset.get()] <= 0)
      visitReferences(*asset, [](void* field, const ValueInfo& value) { value.setTarget(field, nullptr); });
}

}  // namespace engine
