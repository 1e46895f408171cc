/*
 * Lets random changes to a scene happen inside the callbacks of its own objects and checks that
 * each component is still called in order. The test calls change(), which triggers callbacks;
 * these go through pass() to disturb(), which may call change() again. All choices come from one
 * generator, seeded anew for each round.
 */
#include "engine/base/Registration.hpp"
#include "engine/scene/ObjectMaker.hpp"
#include "engine/time/Scheduler.hpp"
#include "engine/time/Tween.hpp"
#include "engine/ui/Image.hpp"
#include "tests/support/TestScreen.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

using namespace engine;

// Objects whose every callback may do anything to any other object. What must hold: the order of each one's callbacks,
// and, under the sanitizers, that nobody is called who is gone.
namespace {

std::mt19937 chance;
int pick(int count) { return static_cast<int>(chance() % static_cast<unsigned>(count)); }

std::vector<Ref<SceneObject>> objects;
// May give null, when the list is empty or the object picked has been destroyed; change() copes
// with both.
Ref<SceneObject> any() { return objects.empty() ? nullptr : objects[chance() % objects.size()]; }

void disturb();

class Restless : public Behaviour {
public:
  void onCreate() override { pass(created == 0, created); }
  void onEnable() override { pass(created && !ended && !enabledNow, enabledNow); }
  void onStart() override { pass(enabledNow && !started, started); }
  void onFrame() override { pass(enabledNow && started, frames); }
  void onLateFrame() override { pass(enabledNow && started, frames); }
  void onDisable() override {
    // Cleared before pass(), since disturb() may enable the component again at once, and onEnable
    // expects 0.
    const bool right = std::exchange(enabledNow, 0) != 0;
    pass(right && !ended, frames);
  }
  void onDestroy() override { pass(created && !enabledNow && !ended, ended); }

  Routine wander() {
    // A shared_ptr calls its deleter even for a null pointer, so disturb() also runs when the
    // routine is destroyed, finished or not.
    const std::shared_ptr<void> leaving(nullptr, [](void*) { disturb(); });
    for (int i = pick(8); i > 0; --i) {
      disturb();
      co_await nextFrame;
    }
  }

private:
  // Counts first, so that nested callbacks see the new state, and touches nothing after disturb(),
  // which may have destroyed the owner of count.
  static void pass(bool inOrder, int& count) {
    EXPECT_TRUE(inOrder);
    ++count;
    disturb();
  }
  int created = 0, enabledNow = 0, started = 0, frames = 0, ended = 0;
};
COMPONENT(Restless, Behaviour);

void addNew(Ref<SceneObject> parent) {
  const auto object = SceneObject::create("", parent ? Ref<Transform>(parent->transform()) : nullptr);
  objects.push_back(object);
  object->addComponent<Restless>();
  // Asked again because the callbacks of the first component may have destroyed the object.
  if (object && pick(2)) object->addComponent<Image>();
}

void change(Ref<SceneObject> object, Ref<SceneObject> other) {
  if (!object || !other) return addNew({});
  Transform& transform = object->transform();
  const auto restless = object->getComponent<Restless>();
  switch (pick(16)) {
    case 0:
    case 1:
    case 2: return addNew(pick(3) ? object : nullptr);
    case 3:
    case 4: return object->setActive(!object->activeSelf());
    case 5: return restless ? restless->setEnabled(!restless->enabled()) : void();
    case 6: return pick(3) ? void() : destroy(object);
    case 7: return pick(3) ? void() : destroyNow(object);
    case 8: return transform.setParent(other->transform());
    case 9: return transform.setParent({});
    case 10:
      // The limit holds for copies alone; addNew() adds objects regardless.
      if (objects.size() < 60) objects.push_back(instantiate(object, other->transform()));
      return;
    case 11: return restless ? void(restless->startRoutine(restless->wander())) : void();
    case 12: return restless ? void(Scheduler::shared().start(restless->wander())) : void();
    case 13: return destroyNow(Ref<Component>(restless));
    case 14: return void(moveX(transform, 1, 0.3f, {.onDone = [other] { destroyNow(other); }}));
    // The scene is cleared in one of 50 such picks, or one of 800 changes.
    case 15: return pick(50) ? void(object->addComponent<Restless>()) : ObjectMaker::clearScene();
  }
}

void disturb() {
  static int depth = 0;
  // Three calls in four do nothing, and at most 8 nest, which keeps callbacks from recursing
  // without end.
  if (depth == 8 || pick(4) > 0) return;
  ++depth;
  change(any(), any());
  --depth;
}

}  // namespace

TEST(ObjectStorm, EveryCallbackMayDoAnything) {
  for (unsigned seed = 0; seed < 5; ++seed) {
    chance.seed(seed);
    objects.clear();
    TestWorld world;
    const TestScreen screen;
    objects.push_back(screen.canvas);
    for (int frame = 0; frame < 100; ++frame) {
      std::erase(objects, nullptr);
      for (int i = pick(8); i > 0; --i) change(any(), any());
      TestScreen::hitsAt(270, 480);
      world.frames();
    }
  }
}
