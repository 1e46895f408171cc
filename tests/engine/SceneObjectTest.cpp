#include "engine/base/Registration.hpp"
#include "engine/scene/Scenes.hpp"
#include "engine/scene/Transform.hpp"
#include "tests/engine/TestWorld.hpp"

#include <gtest/gtest.h>

using namespace engine;

namespace {

// Writes down what is called, in order.
std::string calls;

class Recorder : public Behaviour {
public:
  Ref<SceneObject> friendly;
  std::vector<Ref<Recorder>> others;
  std::string label;
  FIELDS(friendly, others, label)

  void onCreate() override { note("create"); }
  void onEnable() override { note("enable"); }
  void onStart() override { note("start"); }
  void onFrame() override { note("frame"); }
  void onDisable() override { note("disable"); }
  void onDestroy() override { note("destroy"); }

  static std::string take() { return std::exchange(calls, {}); }

private:
  void note(std::string_view what) { calls.append(name()).append(".").append(what).append(" "); }
};
COMPONENT(Recorder, Behaviour);

}  // namespace

TEST(SceneObject, CallbacksComeInTheOrderOfTheTreeAndCreationFirst) {
  TestWorld world;
  const auto parent = SceneObject::create("a");
  parent->setActive(false);
  parent->addComponent<Recorder>();
  SceneObject::create("b", parent->transform())->addComponent<Recorder>();
  EXPECT_EQ(Recorder::take(), "");
  parent->setActive(true);
  EXPECT_EQ(Recorder::take(), "a.create b.create a.enable b.enable ");
  world.frames(2);
  EXPECT_EQ(Recorder::take(), "a.start b.start a.frame b.frame a.frame b.frame ");
  destroy(parent);
  EXPECT_TRUE(parent);
  world.frames();
  EXPECT_EQ(Recorder::take(), "a.frame b.frame b.disable a.disable b.destroy a.destroy ");
  EXPECT_FALSE(parent);
}

TEST(SceneObject, CopiesPointIntoThemselves) {
  TestWorld world;
  const auto outside = SceneObject::create("outside");
  const auto source = SceneObject::create("source");
  const auto child = SceneObject::create("child", source->transform());
  const auto recorder = child->addComponent<Recorder>();
  recorder->friendly = source;
  recorder->others = {recorder, nullptr, outside->addComponent<Recorder>()};
  recorder->label = "long enough to live outside of the string itself";

  const auto copy = instantiate(source);
  const auto copied = copy->getComponentInChildren<Recorder>();
  ASSERT_TRUE(copied);
  EXPECT_NE(copied, recorder);
  EXPECT_EQ(copied->friendly, copy);
  EXPECT_EQ(copied->others[0], copied);
  EXPECT_FALSE(copied->others[1]);
  EXPECT_EQ(copied->others[2], recorder->others[2]);
  EXPECT_EQ(copied->label, recorder->label);
}
