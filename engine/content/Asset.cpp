/*
 * Makes assets from class descriptions at run time and copies them. cloneAsset takes its new
 * object from createAsset, unless the original is a template with a root: then ObjectMaker copies
 * the object tree first. Both kinds then get the name and the listed fields of the original, but
 * not its path.
 */
#include "engine/content/Asset.hpp"

#include "engine/base/Registration.hpp"
#include "engine/content/Template.hpp"
#include "engine/scene/ObjectMaker.hpp"

#include <new>
#include <stdexcept>

namespace engine {

ASSET(AssetObject, Object);
ASSET(ConfigAsset, AssetObject);

Asset<AssetObject> createAsset(const ClassInfo& type) {
  if (!type.make || !type.derivesFrom(classInfo<AssetObject>()))
    throw std::runtime_error("a " + std::string(type.name) + " cannot be made by itself");
  // Plain operator new promises only the default alignment, so a class with a larger one has to
  // pass its own.
  void* const memory = type.alignment > __STDCPP_DEFAULT_NEW_ALIGNMENT__
                           ? ::operator new(type.size, std::align_val_t(type.alignment))
                           : ::operator new(type.size);
  return static_cast<AssetObject*>(type.make(memory));
}

Asset<AssetObject> cloneAsset(const AssetObject& asset) {
  const ClassInfo& type = asset.classInfo();
  Asset<AssetObject> copy;
  if (const auto root = asset.isA<Template>() ? static_cast<const Template&>(asset).root() : nullptr)
    copy = new Template(ObjectMaker::copy(*root, nullptr, ObjectMaker::Place::Template));
  else
    copy = createAsset(type);
  copy->setName(asset.name());
  const Object* const from = &asset;
  Object* const to = copy.get();
  for (const FieldInfo& field : type.record().fields)
    field.value->assign(reinterpret_cast<char*>(to) + field.offset, reinterpret_cast<const char*>(from) + field.offset);
  return copy;
}

}  // namespace engine
