/*
 * Loads two small scenes from a table of files and checks when one replaces the other and what
 * their objects then refer to. The Cart and Wheel components take their values from the JSON, and
 * each Cart writes its callbacks to one shared string. The content has to be made first, since the
 * world is built from its settings, and a requested load takes effect only while frames run.
 */
#include "engine/scene/Scenes.hpp"

#include "tests/support/TestContent.hpp"
#include "tests/support/TestWorld.hpp"

#include "engine/base/Registration.hpp"
#include "engine/content/Archive.hpp"
#include "engine/content/Template.hpp"
#include "engine/content/TextAsset.hpp"
#include "engine/scene/Transform.hpp"

#include <gtest/gtest.h>

using engine::Ref;
using engine::SceneObject;
using engine::Scenes;

namespace {

// A Cart adds its letter and then c, s or d for create, start or destroy, so "AdBcCc" reads: A
// destroyed, B created, C created.
std::string callbacks;  // what happened, one letter each

class Wheel : public engine::Behaviour {
public:
  // The default differs from the radii 2, 3 and 7 in the files, so a value that did not arrive
  // would show.
  float radius = 1;
  FIELDS(radius)
};
COMPONENT(Wheel, engine::Behaviour);

class Cart : public engine::Behaviour {
public:
  std::string letter = "?";
  // The JSON gives these as paths of objects: "Axle/Left" below the cart in the template,
  // "New/Axle/Left" from the roots of the scene.
  std::vector<Ref<Wheel>> wheels;
  Ref<SceneObject> driver;
  engine::Asset<engine::TextAsset> manual;
  Ref<SceneObject> spare;
  FIELDS(letter, wheels, driver, manual, spare)

  void onCreate() override { callbacks += letter + 'c'; }
  void onStart() override { callbacks += letter + 's'; }
  void onDestroy() override { callbacks += letter + 'd'; }
};
COMPONENT(Cart, engine::Behaviour);

// Radii come in three layers: wheel.template says 2, cart.template makes its right wheel 3, and
// second.scene makes the left wheel of its own cart 7. What the scene leaves out, such as the
// scale, comes from the template.
const TestContent::Files files = {
    {"layers.json", R"({"Obstacle": 9})"},
    {"cart.template", R"({"name": "Cart", "layer": "Obstacle", "scale": 2,
        "components": [{"type": "Cart", "letter": "T", "wheels": ["Axle/Left", "Axle/Right"], "driver": ".",
            "manual": "manual.txt", "spare": "wheel.template"}],
        "children": [{"name": "Axle", "position": [0, 1, 0], "children": [
            {"template": "wheel.template", "name": "Left"},
            {"template": "wheel.template", "name": "Right", "components": [{"type": "Wheel", "radius": 3}]}]}]})"},
    {"wheel.template", R"({"name": "Wheel", "components": [{"type": "Wheel", "radius": 2}]})"},
    {"manual.txt", "push"},
    {"first.scene", R"({"objects": [{"name": "Old", "components": [{"type": "Cart", "letter": "A"}]}]})"},
    {"second.scene", R"({"objects": [
        {"name": "Driver", "tag": "Main", "active": false, "rotation": [0, 90, 0]},
        {"template": "cart.template", "name": "New", "position": [1, 2, 3],
         "components": [{"type": "Cart", "letter": "B", "driver": "Driver"}],
         "parts": {"Axle/Left": {"components": [{"type": "Wheel", "radius": 7}]}}},
        {"name": "Other", "components": [{"type": "Cart", "letter": "C", "wheels": ["New/Axle/Left"]}]}]})"},
};

}  // namespace

TEST(SceneLoad, TheOldSceneStaysUntilActivationIsAllowed) {
  const TestContent content(files);
  TestWorld world(content.settings());
  Scenes::load("first");
  EXPECT_TRUE(Scenes::roots().empty());
  world.frames();
  const Ref<SceneObject> old = Scenes::findByName("Old");
  ASSERT_TRUE(old);
  const Ref<SceneObject> kept = SceneObject::create("Kept");
  engine::keepAcrossScenes(kept);
  world.frames();

  callbacks.clear();
  auto load = Scenes::loadAsync("second");
  world.frames(5);
  EXPECT_FLOAT_EQ(load.progress(), 0.9f);
  EXPECT_FALSE(load.done());
  EXPECT_TRUE(old);
  EXPECT_EQ(callbacks, "");

  load.allowActivation();
  // Permission alone changes nothing yet; the swap waits for the next frame.
  EXPECT_FALSE(load.done());
  world.frames();
  EXPECT_TRUE(load.done());
  EXPECT_EQ(load.progress(), 1);
  EXPECT_FALSE(old);
  EXPECT_TRUE(kept);
  EXPECT_EQ(callbacks, "AdBcCc");
  world.frames();
  EXPECT_EQ(callbacks, "AdBcCcBsCs");

  // A scene that can't be found still ends its load, and the present scene stays.
  auto missing = Scenes::loadAsync("nowhere", false);
  world.frames(2);
  EXPECT_TRUE(missing.done());
  EXPECT_TRUE(Scenes::findByName("New"));
}

TEST(SceneLoad, ReferencesAndOverridesReachTheirObjects) {
  const TestContent content(files);
  TestWorld world(content.settings());
  Scenes::load("second");
  world.frames();
  const auto carts = Scenes::findAll<Cart>();
  ASSERT_EQ(carts.size(), 2u);
  const Ref<Cart> cart = carts[0];
  EXPECT_EQ(cart->letter, "B");
  EXPECT_EQ(cart->driver->name(), "Driver");
  EXPECT_FALSE(cart->driver->activeSelf());
  EXPECT_NEAR(cart->driver->transform().forward().x, 1, 1e-5);
  EXPECT_EQ(cart->object().layer(), 9);
  EXPECT_EQ(cart->transform().position(), engine::Vector3(1, 2, 3));
  EXPECT_EQ(cart->transform().localScale(), engine::Vector3(2, 2, 2));
  EXPECT_EQ(cart->manual->text, "push");

  ASSERT_EQ(cart->wheels.size(), 2u);
  EXPECT_EQ(cart->wheels[0]->object().transform().root().name(), "New");
  EXPECT_EQ(cart->wheels[0]->radius, 7);
  EXPECT_EQ(cart->wheels[1]->radius, 3);
  EXPECT_EQ(carts[1]->wheels.at(0), cart->wheels[0]);

  const auto stored = engine::Builtin::load<engine::Template>("cart");
  const auto original = stored->root()->getComponent<Cart>();
  // The overrides of the instance must not leak into the stored template: its letter is still T,
  // its driver its own root and its left wheel 2.
  EXPECT_EQ(original->letter, "T");
  EXPECT_EQ(original->driver, stored->root());
  EXPECT_EQ(original->wheels[0]->radius, 2);
  // spare names a template, so it refers to the stored root itself and not to a copy.
  EXPECT_EQ(cart->spare, engine::Builtin::load<engine::Template>("wheel")->root());

  const auto copy = engine::clone(stored);
  EXPECT_TRUE(copy->root()->isTemplate());
  EXPECT_NE(copy->root(), stored->root());
  // The reference to the old root has become one to the new root.
  EXPECT_EQ(copy->root()->getComponent<Cart>()->driver, copy->root());
}
