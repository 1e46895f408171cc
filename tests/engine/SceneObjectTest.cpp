/*
 * Checks how scene objects and behaviours live: references, the order of callbacks, copies,
 * look-ups and destruction. A Recorder appends its callbacks to one string shared by all recorders
 * and may then run an action, by which a test interferes in the midst of a callback. Tests build a
 * small tree, run frames and compare the string, which take() empties on reading. A RecordedWorld
 * has to come before the first recorder, because it clears what an earlier test left.
 */
#include "engine/base/Log.hpp"
#include "engine/base/Registration.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/scene/ObjectMaker.hpp"
#include "engine/scene/Scenes.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

using namespace engine;

namespace {

// Writes down its callbacks as "name.callback " and does what a test hangs on one of them.
class Recorder : public Behaviour {
public:
  Ref<SceneObject> friendly;
  std::vector<Ref<Recorder>> others;
  std::string label;
  // Just these three travel to a copy. when and action are not listed, so a copy starts with an
  // empty when.
  FIELDS(friendly, others, label)

  std::string when;
  std::function<void(Recorder&)> action;

  void onCreate() override { note("create"); }
  void onEnable() override { note("enable"); }
  void onStart() override { note("start"); }
  void onFrame() override { note("frame"); }
  void onLateFrame() override { note("late"); }
  void onDisable() override { note("disable"); }
  void onDestroy() override { note("destroy"); }

  static std::string take() { return std::exchange(calls, {}); }

private:
  // The entry is written before the action runs, so whatever the action sets off stands after the
  // callback that caused it. The action may destroy its own recorder, and no member is read here
  // after it.
  void note(const std::string& what) {
    calls += name() + "." + what + " ";
    if (when == what && action) action(*this);
  }
  static inline std::string calls;
};
COMPONENT(Recorder, Behaviour);

class SpecialRecorder : public Recorder {};
COMPONENT(SpecialRecorder, Recorder);

class Viewer : public Behaviour {
public:
  Ref<SceneObject> subject;
  bool sees = false;
  void onBeforeCull(Camera&) override { sees = static_cast<bool>(subject); }
};
COMPONENT(Viewer, Behaviour);

struct RecordedWorld : TestWorld {
  RecordedWorld() { Recorder::take(); }
};

Ref<Recorder> record(std::string_view name, Ref<Transform> parent = {}) {
  return SceneObject::create(name, parent)->addComponent<Recorder>();
}

// The same, but it sleeps until its object is switched on, with something hung on one of its callbacks.
Ref<Recorder> recordAsleep(
    std::string_view name, std::string_view when = {}, std::function<void(Recorder&)> action = {}) {
  const auto object = SceneObject::create(name);
  // Must come before addComponent: on an active object onCreate would run inside that call, before
  // when and action are set.
  object->setActive(false);
  const auto recorder = object->addComponent<Recorder>();
  recorder->when = when;
  recorder->action = std::move(action);
  return recorder;
}

}  // namespace

TEST(References, ReadAsNoneOnceTheirTargetIsGoneAndAreNeverRevived) {
  RecordedWorld world;
  const auto first = record("first");
  const Ref<SceneObject> object = first->object();
  const Ref<Component> base = first;
  EXPECT_EQ(base, first);
  destroyNow(object);
  EXPECT_FALSE(object);
  EXPECT_FALSE(first);
  EXPECT_EQ(first, nullptr);
  world.frames();
  for (int i = 0; i < 100; ++i) {
    const auto next = record("next");
    EXPECT_NE(first, next);
    EXPECT_NE(object, Ref<SceneObject>(next->object()));
  }
  EXPECT_FALSE(object || first || base);
  try {
    first->setEnabled(false);
    FAIL() << "a missing reference was used";
  } catch (const MissingReference& error) {
    // gtest builds the name of the test's class from "References", so finding it shows that the
    // stack reaches back to this function.
    EXPECT_NE(error.stack.find("References"), std::string::npos) << error.stack;
  }
}

// Creating, enabling and starting take parents before children, and each stage is done for the
// whole tree before the next one. Destruction runs backwards, children first, and finishes all
// disabling before the first onDestroy.
TEST(Callbacks, ComeInTheOrderOfTheTreeAndCreationFirst) {
  RecordedWorld world;
  const auto a = recordAsleep("a");
  record("b", a->transform());
  EXPECT_EQ(Recorder::take(), "");
  a->object().setActive(true);
  EXPECT_EQ(Recorder::take(), "a.create b.create a.enable b.enable ");
  world.frames(2);
  EXPECT_EQ(Recorder::take(), "a.start b.start a.frame b.frame a.late b.late a.frame b.frame a.late b.late ");
  // Switching off goes from the parent down, unlike destruction. Neither onCreate nor onStart is
  // repeated afterwards.
  a->object().setActive(false);
  a->object().setActive(true);
  EXPECT_EQ(Recorder::take(), "a.disable b.disable a.enable b.enable ");
  destroy(a->object());
  // destroy only puts the object down for later: it stays usable, gets its frame and late
  // callbacks and goes at the end of the frame.
  EXPECT_TRUE(a);
  EXPECT_EQ(Recorder::take(), "");
  world.frames();
  EXPECT_EQ(Recorder::take(), "a.frame b.frame a.late b.late b.disable a.disable b.destroy a.destroy ");
  EXPECT_FALSE(a);
}

TEST(Callbacks, OfADisabledBehaviourAreItsCreationOnlyUntilItIsEnabled) {
  RecordedWorld world;
  const auto a = recordAsleep("a");
  a->setEnabled(false);
  a->object().setActive(true);
  world.frames();
  EXPECT_EQ(Recorder::take(), "a.create ");
  a->setEnabled(true);
  world.frames();
  EXPECT_EQ(Recorder::take(), "a.enable a.start a.frame a.late ");
}

TEST(Callbacks, WhatAFrameMakesStartsBeforeItsLateCallbacks) {
  RecordedWorld world;
  const auto maker = record("maker");
  maker->when = "frame";
  maker->action = [](Recorder& self) {
    // Emptied first, so that the second frame makes no further object.
    self.action = {};
    record("new");
  };
  // The new object comes too late for this frame's onFrame, but it is started before the late
  // callbacks and takes part in them.
  world.frames();
  EXPECT_EQ(Recorder::take(),
      "maker.create maker.enable maker.start maker.frame new.create new.enable new.start maker.late new.late ");
  world.frames();
  EXPECT_EQ(Recorder::take(), "maker.frame new.frame maker.late new.late ");
}

// Starting is done once more after the late callbacks, so "new" starts in this frame but gets its
// first onFrame and onLateFrame in the next.
TEST(Callbacks, WhatALateCallbackMakesStartsInTheSameFrame) {
  RecordedWorld world;
  const auto maker = record("maker");
  maker->when = "late";
  maker->action = [](Recorder& self) {
    self.action = {};
    record("new");
  };
  world.frames();
  EXPECT_EQ(Recorder::take(),
      "maker.create maker.enable maker.start maker.frame maker.late new.create new.enable new.start ");
  world.frames();
  EXPECT_EQ(Recorder::take(), "maker.frame new.frame maker.late new.late ");
}

TEST(Callbacks, MayDestroySwitchAndThrow) {
  struct Case {
    const char* when;
    void (*action)(Recorder&);
    const char* calls;  // from the moment in which it is switched on, over two frames
  };
  // An object destroyed in onCreate was not enabled yet, so its list has no disable. Something
  // thrown, be it a std::exception or a plain int, ends that one callback and leaves the behaviour
  // enabled.
  const Case cases[] = {
      {"create", [](Recorder& r) { r.object().setActive(false); }, "a.create "},
      {"create", [](Recorder& r) { r.setEnabled(false); }, "a.create "},
      {"create", [](Recorder& r) { destroyNow(r.object()); }, "a.create a.destroy "},
      {"enable", [](Recorder& r) { r.setEnabled(false); }, "a.create a.enable a.disable "},
      {"start", [](Recorder& r) { r.object().setActive(false); }, "a.create a.enable a.start a.disable "},
      {"start",
          [](Recorder& r) {
            r.setEnabled(false);
            // Enabling again brings back onFrame in the same frame, but not a second onStart.
            r.setEnabled(true);
          },
          "a.create a.enable a.start a.disable a.enable a.frame a.late a.frame a.late "},
      {"frame",
          [](Recorder& r) {
            // Disable and destroy run inside this call, yet the Recorder's memory has to last
            // until onFrame returns, since the next line writes to a member.
            destroyNow(r.object());
            r.label += "its members are still there";
          },
          "a.create a.enable a.start a.frame a.disable a.destroy "},
      {"frame",
          [](Recorder& r) { destroyNow(Ref<Component>(r)); },
          "a.create a.enable a.start a.frame a.disable a.destroy "},
      {"frame",
          [](Recorder&) { throw std::runtime_error("thrown"); },
          "a.create a.enable a.start a.frame a.late a.frame a.late "},
      {"create", [](Recorder&) { throw 5; }, "a.create a.enable a.start a.frame a.late a.frame a.late "},
  };
  for (const Case& c : cases) {
    RecordedWorld world;
    const auto a = recordAsleep("a", c.when, c.action);
    a->object().setActive(true);
    world.frames(2);
    EXPECT_EQ(Recorder::take(), c.calls) << c.when;
  }
}

TEST(Callbacks, OfADyingTreeMayTouchTheTree) {
  RecordedWorld world;
  const auto a = record("a"), b = record("b", a->transform()), c = record("c", a->transform());
  const auto bystander = record("bystander");
  b->when = "disable";
  b->action = [&](Recorder& self) {
    self.object().setActive(true);  // harmless
    destroyNow(a->object());        // under way already
    c->transform().setParent({});   // too late
    // The new child does not show in the list: nothing wakes below an object that is being
    // destroyed.
    record("late child", self.transform());
    // By joining the dying tree the bystander shares its end: it is disabled next, ahead of a, and
    // destroyed last.
    bystander->transform().setParent(self.transform());
  };
  Recorder::take();
  destroyNow(a->object());
  EXPECT_EQ(Recorder::take(),
      "c.disable b.disable bystander.disable a.disable c.destroy b.destroy a.destroy bystander.destroy ");
  EXPECT_FALSE(a || b || c || bystander);
  EXPECT_TRUE(Scenes::roots().empty());
}

TEST(Callbacks, OfADyingChildMayDestroyItsParent) {
  RecordedWorld world;
  const auto parent = record("parent"), child = record("child", parent->transform());
  child->when = "disable";
  // The parent goes down whole inside the child's onDisable, so its onDestroy comes before that of
  // the child, whose own destruction resumes afterwards.
  child->action = [&](Recorder&) { destroyNow(parent->object()); };
  Recorder::take();
  destroyNow(child->object());
  EXPECT_EQ(Recorder::take(), "child.disable parent.disable parent.destroy child.destroy ");
  EXPECT_FALSE(parent || child);
  world.frames();
}

TEST(Callbacks, ADyingChildStaysAsleepWhenItsParentWakes) {
  RecordedWorld world;
  const auto parent = record("parent"), child = record("child", parent->transform());
  child->when = "destroy";
  child->action = [&](Recorder& self) {
    // Off and on would disable and enable a living child too. The dying one must keep out, and so
    // must the component added to it below.
    parent->object().setActive(false);
    parent->object().setActive(true);
    self.object().addComponent<Recorder>();
  };
  Recorder::take();
  destroyNow(child->object());
  EXPECT_EQ(Recorder::take(), "child.disable child.destroy parent.disable parent.enable ");
}

TEST(Callbacks, AnExceptionIsLoggedAndTheOthersGoOn) {
  RecordedWorld world;
  std::vector<std::string> logged;
  setLogHook([&](std::string_view text, std::string_view stack, LogType type) {
    if (type == LogType::Exception) logged.push_back(std::string(text) + (stack.empty() ? "" : " with stack"));
    // Logging from the hook would call the hook again without end if the log did not hold it back.
    logError("from inside the hook: does not come back");
  });
  const auto a = record("a");
  record("b");
  a->when = "frame";
  // friendly was not set, so using it throws inside onFrame. The onFrame of b and even the
  // onLateFrame of a itself still follow.
  a->action = [](Recorder& self) { self.friendly->setName("nobody"); };
  Recorder::take();
  world.frames();
  // Comes before the checks: the hook refers to the local list, and a failing ASSERT leaves the
  // function early.
  setLogHook({});
  EXPECT_EQ(Recorder::take(), "a.start b.start a.frame b.frame a.late b.late ");
  ASSERT_EQ(logged.size(), 1u);
  EXPECT_EQ(logged[0], "Recorder.onFrame of \"a\": a reference to a missing object was used with stack");
}

TEST(Instantiate, CopiesPointIntoThemselves) {
  RecordedWorld world;
  const auto outside = record("outside");
  const auto source = SceneObject::create("source");
  const auto recorder = record("child", source->transform());
  recorder->friendly = source;
  // Three kinds of reference: one into the copied tree is redirected to the copy, an empty one
  // stays empty, and one to the outside is kept.
  recorder->others = {recorder, nullptr, outside};
  recorder->label = "long enough to live outside of the string itself";
  recorder->when = "run-time state";
  recorder->setEnabled(false);
  source->setLayer(7);
  source->transform().setLocalPosition({1, 2, 3});
  Recorder::take();

  const auto copy = instantiate(source);
  EXPECT_EQ(Recorder::take(), "child.create ");
  const auto copied = copy->getComponentInChildren<Recorder>();
  ASSERT_TRUE(copied);
  EXPECT_NE(copied, recorder);
  EXPECT_EQ(copied->friendly, copy);
  EXPECT_EQ(copied->others[0], copied);
  EXPECT_FALSE(copied->others[1]);
  EXPECT_EQ(copied->others[2], outside);
  EXPECT_EQ(copied->label, recorder->label);
  EXPECT_EQ(copied->when, "");
  EXPECT_FALSE(copied->enabled());
  EXPECT_EQ(copy->layer(), 7);
  EXPECT_EQ(copy->transform().position(), Vector3(1, 2, 3));

  source->setActive(false);
  EXPECT_FALSE(instantiate(source, {{5, 0, 0}, {}}, outside->transform())->activeSelf());
}

TEST(Instantiate, TemplatesStandOutsideOfEveryScene) {
  RecordedWorld world;
  SceneObject& root = ObjectMaker::make("root", nullptr, ObjectMaker::Place::Template);
  const auto inside = record("inside", root.transform());
  root.setActive(false);
  // Even when switched on, a template is not active in the hierarchy: it gets no callbacks and
  // findAll passes it by. A look-up that begins at its root still works, and so do its transforms.
  root.setActive(true);
  root.transform().setPosition({0, 2, 0});
  world.frames();
  EXPECT_EQ(Recorder::take(), "");
  EXPECT_FALSE(root.activeInHierarchy());
  EXPECT_TRUE(Scenes::findAll<Recorder>().empty());
  EXPECT_EQ(root.getComponentInChildren<Recorder>(), inside);
  EXPECT_EQ(inside->transform().position(), Vector3(0, 2, 0));
  const auto copy = instantiate(root);
  EXPECT_EQ(Recorder::take(), "inside.create inside.enable ");
  EXPECT_FALSE(copy->isTemplate());
  destroyNow(Ref<SceneObject>(root));
  EXPECT_FALSE(inside);
}

TEST(LookUps, MatchBasesAndJudgeActivityBelowTheirRoot) {
  RecordedWorld world;
  const auto top = SceneObject::create("top");
  const auto middle = SceneObject::create("middle", top->transform());
  const auto asleep = record("asleep", middle->transform());
  const auto special = SceneObject::create("special", middle->transform())->addComponent<SpecialRecorder>();
  asleep->object().setActive(false);
  middle->setActive(false);

  // From top, the inactive middle hides all below it. From middle its own state doesn't count, so
  // special is found, while asleep is passed over for being off itself.
  EXPECT_FALSE(top->getComponentInChildren<Recorder>());
  EXPECT_EQ(middle->getComponentInChildren<Recorder>(), special);
  EXPECT_EQ(top->getComponentInChildren<Recorder>(true), asleep);
  EXPECT_EQ(middle->getComponentsInChildren<Recorder>(true).size(), 2u);
  EXPECT_FALSE(asleep->getComponent<SpecialRecorder>());
  EXPECT_EQ(special->getComponent<Behaviour>(), special);
  const auto above = top->addComponent<SpecialRecorder>();
  EXPECT_EQ(special->getComponentInParents<Recorder>(), special);
  // The number is how many levels up the search may go: 1 reaches top, 0 stays at middle, which
  // has no Recorder.
  EXPECT_EQ(middle->getComponentInParents<Recorder>(1), above);
  EXPECT_FALSE(middle->getComponentInParents<Recorder>(0));
  // Inactive ones count here, whereas findByTag below sees only active objects.
  EXPECT_EQ(Scenes::findAll<Recorder>().size(), 3u);

  special->object().setTag("Main");
  EXPECT_FALSE(Scenes::findByTag("Main"));
  middle->setActive(true);
  EXPECT_EQ(Scenes::findByTag("Main"), Ref<SceneObject>(special->object()));
}

TEST(KeepAcrossScenes, HoldsForTheRootWithAllBelowIt) {
  RecordedWorld world;
  const auto keeper = SceneObject::create("keeper"), child = SceneObject::create("child", keeper->transform());
  const auto ordinary = SceneObject::create("ordinary");
  // Keeping a child keeps its root, and roots() doesn't list what is kept.
  keepAcrossScenes(child);
  EXPECT_EQ(Scenes::roots(), std::vector{ordinary});

  const auto joins = SceneObject::create("joins"), leaves = SceneObject::create("leaves", keeper->transform());
  // Belonging follows the tree at each move: joins becomes kept, and leaves loses that below
  // ordinary.
  joins->transform().setParent(keeper->transform());
  leaves->transform().setParent(ordinary->transform());
  child->transform().setParent({});  // still of the kept world
  ObjectMaker::clearScene();
  EXPECT_TRUE(keeper && child && joins);
  EXPECT_FALSE(ordinary || leaves);
}

TEST(Destroy, WaitsForTheEndOfTheFrameOrForScaledTime) {
  RecordedWorld world;
  const auto soon = SceneObject::create("soon"), later = SceneObject::create("later");
  const auto part = record("part");
  destroy(soon);
  destroy(soon);
  // After two frames 2 frame times have passed, less than 2.5; the third makes it 3, so later goes
  // then.
  destroy(later, 2.5f * TestWorld::frameTime);
  destroy(part);
  EXPECT_TRUE(soon && part);
  world.frames();
  EXPECT_FALSE(soon || part);
  EXPECT_TRUE(Scenes::findByName("part"));
  world.frames();
  EXPECT_TRUE(later);
  world.frames();
  EXPECT_FALSE(later);
}

TEST(Destroy, ComesBeforeTheFrameIsDrawn) {
  TestWorld world;
  const auto viewer = SceneObject::create("camera")->addComponent<Viewer>();
  viewer->object().addComponent<Camera>();
  viewer->subject = SceneObject::create("subject");
  world.frames();
  EXPECT_TRUE(viewer->sees);
  // Cameras cull after the destruction at the end of the frame, so this same frame is already
  // drawn without the subject.
  destroy(viewer->subject);
  world.frames();
  EXPECT_FALSE(viewer->sees);
}
