/*
 * Runs a small world frame by frame and checks what the application tells its components, its
 * clocks and its handlers. Witness components append "name.callback " to the shared string calls,
 * and the tests compare the whole string, so a missing, doubled or misplaced callback shows.
 * std::exchange reads and empties the string in one step between checks. The end of a world writes
 * to it too, so a test that counts from nothing clears it first.
 */
#include "engine/base/Registration.hpp"
#include "engine/scene/Scenes.hpp"
#include "engine/time/Time.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

using namespace engine;

namespace {

std::string calls;

class Witness : public Behaviour {
public:
  void onFrame() override { note("frame"); }
  void onLateFrame() override { note("late"); }
  void onPause(bool on) override { note(on ? "pause" : "resume"); }
  void onQuit() override { note("quit"); }
  void onDestroy() override { note("destroy"); }

private:
  void note(std::string_view what) { calls.append(name()).append(".").append(what).append(" "); }
};
COMPONENT(Witness, Behaviour);
class Early : public Witness {};
COMPONENT(Early, Witness);
class Last : public Witness {};
COMPONENT(Last, Witness);

template <class T> void witness(std::string_view name) { SceneObject::create(name)->addComponent<T>(); }

}  // namespace

TEST(Application, OrdersFrameCallbacksByClassThenByCreation) {
  ApplicationSettings settings;
  // The names are those given to COMPONENT. "…" holds the place of classes not listed, here
  // Witness, so a and b run between Early and Last.
  settings.frameOrder = {"Early", "…", "Last"};
  TestWorld world(settings);
  witness<Last>("last");
  witness<Witness>("a");
  witness<Early>("early");
  witness<Witness>("b");
  world.frames();
  // Only the frame callbacks follow frameOrder. The late ones come in order of creation: last, a,
  // early, b.
  EXPECT_EQ(std::exchange(calls, {}), "early.frame a.frame b.frame last.frame last.late a.late early.late b.late ");
  // Switching off and on changes no place.
  const auto a = Scenes::findByName("a");
  a->setActive(false);
  world.frames();
  EXPECT_EQ(std::exchange(calls, {}), "early.frame b.frame last.frame last.late early.late b.late ");
  a->setActive(true);
  world.frames();
  EXPECT_EQ(std::exchange(calls, {}), "early.frame a.frame b.frame last.frame last.late a.late early.late b.late ");
}

TEST(Application, TellsPauseBeforeTheNextFrameAndQuitBeforeTheEnd) {
  for (int run = 0; run < 2; ++run) {  // a second application finds a clean world
    // Drops the quit and destroy notes that the world of the previous test or run left behind.
    calls.clear();
    {
      TestWorld world;
      EXPECT_TRUE(Scenes::roots().empty());
      witness<Witness>("old");
      witness<Witness>("new");
      world.application.pause(true);
      world.application.pause(false);
      // Both changes wait for the next frame, which then tells pause and resume before its own
      // callbacks, newest object first.
      EXPECT_EQ(calls, "");
      world.frames();
      EXPECT_EQ(
          std::exchange(calls, {}), "new.pause old.pause new.resume old.resume old.frame new.frame old.late new.late ");
      world.application.quit();
      // After quit(), run() returns without a frame. The quit callbacks come only when the world
      // ends.
      world.application.run();
      EXPECT_EQ(calls, "");
    }
    EXPECT_EQ(calls, "new.quit old.quit new.destroy old.destroy ");
  }
}

TEST(Application, ClocksFollowTheFrameLengthAndTheTimeScale) {
  TestWorld world;
  world.frames(2);
  EXPECT_FLOAT_EQ(Time::frameTime(), 0.1f);
  EXPECT_NEAR(Time::time(), 0.2, 1e-6);
  Time::setTimeScale(0);
  world.application.setFixedFrameTime(3.0f);
  world.frames();
  EXPECT_EQ(Time::frameTime(), 0);
  EXPECT_FLOAT_EQ(Time::unscaledFrameTime(), 3);
  Time::setTimeScale(2);
  world.frames();
  // The frame of 3 s is cut to maximumFrameTime() before the scale doubles it. now() takes neither
  // cut nor scale: 0.1 + 0.1 + 3 + 3 = 6.2.
  EXPECT_FLOAT_EQ(Time::frameTime(), 2 * Time::maximumFrameTime());
  EXPECT_NEAR(Time::now(), 6.2, 1e-5);
  EXPECT_EQ(Time::frameCount(), 4);
}

TEST(Application, AHandlerForLowMemoryMayRemoveItself) {
  TestWorld world;
  int calls = 0;
  std::uint32_t id = 0;
  // Captures id by reference, because its value is known only once this call has returned.
  id = world.application.addLowMemoryHandler([&] {
    ++calls;
    world.application.removeLowMemoryHandler(id);
  });
  world.application.notifyLowMemory();
  world.application.notifyLowMemory();
  world.application.removeLowMemoryHandler(id);
  EXPECT_EQ(calls, 1);
}

TEST(System, NamesTheLanguageAndKeepsItsDeviceId) {
  struct Case {
    const char *language, *country, *name;
  };
  // The first element names its type so that the type of the list can be deduced. "xx" is unknown
  // and falls back to English.
  for (const Case& c : {Case{"de", "AT", "German"}, {"zh", "CN", "ChineseSimplified"}, {"xx", "", "English"}}) {
    ApplicationSettings settings;
    settings.language = c.language;
    settings.country = c.country;
    TestWorld world(settings);
    EXPECT_EQ(System::systemLanguage(), c.name);
    EXPECT_EQ(System::deviceId().size(), 32u);
    EXPECT_EQ(System::deviceId(), System::deviceId());
  }
}
