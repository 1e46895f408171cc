/*
 * Searches the active scene and the kept objects, starting from the two root lists of ObjectMaker.
 * The look-ups by tag and by name share one walk that ends at the first match, while `findAll`
 * gathers matches from every tree.
 */
#include "engine/scene/Scenes.hpp"

#include "engine/scene/ObjectMaker.hpp"

namespace engine {

namespace {

// Returns the first active object, in the order of the tree, for which `fits` returns true.
template <class Fits> SceneObject* findActive(const std::vector<Transform*>& transforms, const Fits& fits) {
  for (const Transform* transform : transforms) {
    SceneObject& object = transform->object();
    // Nothing below an inactive object is active in the hierarchy, so its whole branch is skipped.
    // An object is tested before its children.
    if (!object.activeInHierarchy()) continue;
    if (fits(object)) return &object;
    if (SceneObject* found = findActive(transform->children(), fits)) return found;
  }
  return nullptr;
}

template <class Fits> Ref<SceneObject> findActive(const Fits& fits) {
  SceneObject* found = findActive(ObjectMaker::sceneRoots(), fits);
  // Kept objects are searched second, so an object of the scene wins if both match.
  return found ? found : findActive(ObjectMaker::keptRoots(), fits);
}

}  // namespace

std::vector<Ref<SceneObject>> Scenes::roots() {
  std::vector<Ref<SceneObject>> found;
  for (const Transform* root : ObjectMaker::sceneRoots()) found.push_back(root->object());
  return found;
}

Ref<SceneObject> Scenes::findByTag(std::string_view tag) {
  return findActive([tag](const SceneObject& object) { return object.tag() == tag; });
}

Ref<SceneObject> Scenes::findByName(std::string_view name) {
  return findActive([name](const SceneObject& object) { return object.name() == name; });
}

std::vector<Component*> Scenes::findAll(const ClassInfo& type) {
  std::vector<Component*> found;
  for (const auto* roots : {&ObjectMaker::sceneRoots(), &ObjectMaker::keptRoots()})
    for (const Transform* root : *roots) {
      // `true` includes inactive objects.
      const auto below = root->object().allInChildren(type, true);
      found.insert(found.end(), below.begin(), below.end());
    }
  return found;
}

}  // namespace engine
