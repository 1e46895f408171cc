/*
 * Builds the objects of a scene or template from JSON in two passes. The first creates the tree,
 * copies placed templates and notes each listed component with its JSON in `pending_`. The second,
 * `readFields`, fills in the component fields once all objects exist, so a reference may point to
 * an object further down in the file. Paths are looked up from `roots_` or from the component that
 * holds the reference. The document must outlive both passes, because `pending_` points into it.
 */
#include "engine/content/TreeReader.hpp"

#include "engine/content/ContentFiles.hpp"
#include "engine/content/Template.hpp"
#include "engine/physics/Layers.hpp"
#include "engine/ui/Alignment.hpp"
#include "engine/ui/RectTransform.hpp"

#include <algorithm>

namespace engine {

// Resolves the references of one component: to objects of the same file, or to what the archives hold.
class TreeReferences final : public ReferenceResolver {
public:
  TreeReferences(const TreeReader& tree, const Component& from) : tree_(tree), from_(from), files_(tree.home_) {}

  Object* resolve(std::string_view text, const ValueInfo& field) override {
    // Only a reference whose text does not end in ".template" means an object of this tree, and it
    // must exist. Everything else is looked up in the archives.
    if (field.kind == ValueKind::Reference && !text.ends_with(".template")) {
      if (Object* const target = tree_.findTarget(text, field.target(), from_)) return target;
      throw std::runtime_error("there is no " + std::string(field.target().name) + " \"" + std::string(text) + "\"");
    }
    return files_.resolve(text, field);
  }
  std::string describe(const Object*) override { return {}; }

private:
  const TreeReader& tree_;
  const Component& from_;
  ContentReferences files_;
};

namespace {

// `apply` refuses any member that is not listed here, so a new one must be added here as well as
// read there.
constexpr std::string_view objectMembers[] = {"name",
    "tag",
    "layer",
    "active",
    "position",
    "rotation",
    "scale",
    "rect",
    "components",
    "children",
    "template",
    "parts"};

int layerOf(const JsonValue& value) {
  if (value.kind == JsonValue::Kind::Number) {
    const int layer = readJsonAs<int>(value);
    if (layer < 0 || layer >= Layers::count) value.fail("there are layers 0 to 31");
    return layer;
  }
  // Names work only after the layers have been named, which `SceneLoading::openBuiltin` does.
  const int layer = Layers::byName(value.text);
  if (layer < 0) value.fail("there is no layer \"" + value.text + "\"");
  return layer;
}

Vector3 scaleOf(const JsonValue& value) {
  // A single number scales all axes alike: 2 gives (2, 2, 2).
  return value.kind == JsonValue::Kind::Number ? Vector3::one * readJsonAs<float>(value) : readJsonAs<Vector3>(value);
}

// Reads a rectangle: with ["Top", x, y, width, height] its centre lies at (x, y) from the middle of the parent's top
// edge. With "Fill" it covers the parent, and width and height are added to the size of the parent.
void placeRectangle(const JsonValue& value, SceneObject& object) {
  if (value.kind != JsonValue::Kind::List || value.items.empty() || value.items.size() > 5)
    value.fail("a rectangle is: anchor, x, y, width, height");
  // Numbers left out at the end count as 0, so ["Top", 10] has y, width and height 0.
  const auto number = [&](std::size_t i) { return i < value.items.size() ? readJsonAs<float>(value.items[i]) : 0.0f; };
  Vector2 low(0, 0), high(1, 1);
  if (value.items[0].text != "Fill") {
    const auto anchor = readJsonAs<Alignment>(value.items[0]);
    // Rows count from the top but anchors from the bottom, hence 2 - row: column 1 in row 0 gives
    // (0.5, 1). Both anchors are the same point, so the size delta is the size itself.
    low = high = Vector2(static_cast<float>(columnOf(anchor)), static_cast<float>(2 - rowOf(anchor))) * 0.5f;
  }
  auto& rect = static_cast<RectTransform&>(*ObjectMaker::add(object, classInfo<RectTransform>()));
  rect.setAnchorMin(low);
  rect.setAnchorMax(high);
  rect.setAnchoredPosition({number(1), number(2)});
  rect.setSizeDelta({number(3), number(4)});
}

// Removes the first name from a path such as "a/b/c" and returns it.
std::string_view takeName(std::string_view& path) {
  const std::string_view name = path.substr(0, path.find('/'));
  // The name and its slash are removed. The last name has no slash, so the count is limited to
  // what is left: for "c" it is 1, not 2.
  path.remove_prefix(std::min(path.size(), name.size() + 1));
  return name;
}

// Follows a path from `at` through direct children; the first child with a matching name wins. An
// empty path gives `at` itself. A missing name, or ".." at an object without a parent, gives null.
Transform* findBelow(Transform* at, std::string_view path) {
  while (at && !path.empty()) {
    const std::string_view name = takeName(path);
    if (name == ".") continue;
    if (name == "..") {
      at = at->parent().get();
      continue;
    }
    const auto& children = at->children();
    const auto found =
        std::find_if(children.begin(), children.end(), [name](const auto* child) { return child->name() == name; });
    at = found == children.end() ? nullptr : *found;
  }
  return at;
}

}  // namespace

// Activating or destroying the returned roots is left to the caller. An empty list is a valid
// scene.
std::vector<SceneObject*> TreeReader::readScene(const JsonValue& document) {
  const JsonValue* const objects = document.find("objects");
  if (!objects || objects->kind != JsonValue::Kind::List) document.fail("a scene needs a list of \"objects\"");
  guarded([&] {
    for (const JsonValue& node : objects->items) make(node, nullptr);
    readFields();
  });
  return roots_;
}

void TreeReader::destroyRoots() {
  for (SceneObject* root : roots_) destroyNow(Ref<SceneObject>(root));
  roots_.clear();
}

SceneObject& TreeReader::make(const JsonValue& node, Transform* parent) {
  if (node.kind != JsonValue::Kind::Object) node.fail("an object is expected");
  const JsonValue* const source = node.find("template");
  SceneObject& object = source ? placeTemplate(*source, parent) : ObjectMaker::make("", parent, place_);
  // Recorded before `apply`, which may fail: `destroyRoots` reaches only the roots in this list.
  if (!parent) roots_.push_back(&object);
  apply(node, object);
  return object;
}

SceneObject& TreeReader::placeTemplate(const JsonValue& path, Transform* parent) {
  const auto& type = classInfo<Template>();
  const ContentFile file = ContentFile::find(path.text, type, home_);
  if (!file) path.fail("there is no template \"" + path.text + "\"");
  const auto source = assetCast<Template>(file.home->load(file.entry, type));
  if (!source || !source->isWhole()) path.fail("\"" + path.text + "\" is damaged or holds itself");
  // The copy brings the template's values with it. The other members of the node are then applied
  // on top as changes.
  return ObjectMaker::copy(*source->root(), parent, place_);
}

// Serves new objects, placed templates and their parts alike. A member that is absent changes
// nothing, so a template's value stays. Names are checked first, before the object is touched.
void TreeReader::apply(const JsonValue& node, SceneObject& object) {
  for (const JsonValue& member : node.items)
    if (std::find(std::begin(objectMembers), std::end(objectMembers), member.name) == std::end(objectMembers))
      member.fail("an object has no such member");

  if (const auto* name = node.find("name")) object.setName(name->text);
  if (const auto* tag = node.find("tag")) object.setTag(tag->text);
  if (const auto* layer = node.find("layer")) object.setLayer(layerOf(*layer));
  if (const auto* active = node.find("active")) ObjectMaker::setActiveSelf(object, readJsonAs<bool>(*active));
  if (const auto* rect = node.find("rect")) placeRectangle(*rect, object);
  if (const auto* components = node.find("components")) addComponents(*components, object);

  // These are set in the first pass. Fields of a transform listed under "components" are written
  // later, by `readFields`, and so come after them.
  Transform& transform = object.transform();
  if (const auto* position = node.find("position")) transform.setLocalPosition(readJsonAs<Vector3>(*position));
  if (const auto* rotation = node.find("rotation")) transform.setLocalEulerAngles(readJsonAs<Vector3>(*rotation));
  if (const auto* scale = node.find("scale")) transform.setLocalScale(scaleOf(*scale));

  // Parts come before children, so a part's path finds what the template holds and not a child of
  // the same name that this node adds.
  if (const auto* parts = node.find("parts")) applyToParts(*parts, object);
  if (const auto* children = node.find("children"))
    for (const JsonValue& child : children->items) make(child, &object.transform());
}

void TreeReader::addComponents(const JsonValue& list, SceneObject& object) {
  // A copy made before anything is added, so that an entry does not match a component made by an
  // earlier entry of this list.
  const std::vector<Component*> before = object.components();  // those of a placed template
  std::vector<Component*> changed;
  for (const JsonValue& entry : list.items) {
    const JsonValue* const name =
        entry.kind == JsonValue::Kind::Object && !entry.items.empty() ? &entry.items[0] : nullptr;
    if (!name || name->name != "type") entry.fail("a component begins with its \"type\"");
    const ClassInfo* const type = ClassInfo::find(name->text);
    if (!type || !type->derivesFrom(classInfo<Component>())) name->fail("there is no component \"" + name->text + "\"");

    // An entry changes the next component of exactly this type that no earlier entry has used, or
    // else adds one. If the template has two of a type and the list names three, the first two
    // entries change those and the third makes a new one.
    const auto same = std::find_if(before.begin(), before.end(), [&](Component* component) {
      return &component->classInfo() == type && std::find(changed.begin(), changed.end(), component) == changed.end();
    });
    Component* const component = same != before.end() ? *same : ObjectMaker::add(object, *type);
    if (!component) name->fail("a " + name->text + " cannot be made by itself");
    changed.push_back(component);
    pending_.push_back({component, &entry});
  }
}

void TreeReader::applyToParts(const JsonValue& parts, SceneObject& object) {
  for (const JsonValue& part : parts.items) {
    // The member's name is a path below the object, such as "Arm/Hand". An unknown part is an
    // error.
    Transform* const found = findBelow(&object.transform(), part.name);
    if (!found) part.fail("the template has no such part");
    apply(part, found->object());
  }
}

void TreeReader::readFields() {
  for (const auto& [component, fields] : pending_) {
    TreeReferences references(*this, *component);
    const RecordInfo& record = component->classInfo().record();
    // Converted to Object* first, because casting straight from Component* would skip any
    // adjustment of the address to that base.
    char* const at = reinterpret_cast<char*>(static_cast<Object*>(component));
    readJson(*fields, at, record, {&references, ContentCheck::strict}, 1);
    // The fields were written straight to memory, without the transform's setters, so it has to be
    // told.
    if (component->isA<Transform>()) component->onFieldsWritten();
    if (!ContentCheck::strict) continue;
    try {
      ContentCheck::operations(at, record);
    } catch (const std::runtime_error& error) {
      // Reports the failed check at the component's entry in the document.
      fields->fail(error.what());
    }
  }
}

// Finds the object or component that a path names, or returns null. A path that begins with a dot
// starts at the object of `from`: "../Lamp" is a sibling. Otherwise the first name is that of a
// root.
Object* TreeReader::findTarget(std::string_view path, const ClassInfo& wanted, const Component& from) const {
  Transform* found = nullptr;
  if (path.starts_with('.')) {
    found = findBelow(&from.transform(), path);
  } else {
    std::string_view rest = path;
    const std::string_view first = takeName(rest);
    for (SceneObject* root : roots_) {
      // Roots may share a name. If the first "House" has no "Door", "House/Door" is still looked
      // for in the next one.
      if (!found && root->name() == first) found = findBelow(&root->transform(), rest);
    }
    // Within a template the root's name may be left out: "Door" finds a child of the root. This is
    // tried only after the path with the root's name has failed.
    if (!found && isTemplate_) found = findBelow(&roots_.front()->transform(), path);
  }
  if (!found) return nullptr;
  // A SceneObject is not one of its own components, so it is returned directly.
  if (&wanted == &classInfo<SceneObject>()) return &found->object();
  return found->object().findComponent(wanted);
}

}  // namespace engine
