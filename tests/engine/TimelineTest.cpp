/*
 * Plays timelines frame by frame and checks what they do to objects, cameras, signals and the
 * player itself. Frames last 0.1 seconds and the first one after play() shows time 0, so frame n
 * shows (n - 1) / 10 seconds. The expectations therefore depend on the exact number of frames run
 * between them.
 */
#include "engine/animation/SignalReceiver.hpp"
#include "engine/animation/Timeline.hpp"
#include "engine/base/Json.hpp"
#include "engine/graphics/CameraBrain.hpp"
#include "engine/scene/Transform.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

using namespace engine;

TEST(Timeline, MovesSwitchesSignalsAndEnds) {
  TestWorld world;
  const auto stage = SceneObject::create("stage");
  const auto box = SceneObject::create("box", stage->transform());
  const auto shot = SceneObject::create("shot", stage->transform());
  const auto shotCamera = shot->addComponent<VirtualCamera>();
  // Ranks the shot below the menu camera, so that it can be live only while the timeline demands
  // it.
  shotCamera->setPriority(-1);
  const auto menuCamera = SceneObject::create("menu")->addComponent<VirtualCamera>();
  const auto brain = SceneObject::create("camera")->addComponent<CameraBrain>();
  // Without blending a switch of cameras is complete in the frame in which it happens.
  brain->setDefaultBlendTime(0);

  auto clip = createAsset<AnimationClip>();
  clip->tracks.push_back({"", "position.y", Curve::linear(0, 0, 1, 10)});
  auto timeline = createAsset<TimelineAsset>();
  timeline->duration = 0.5f;
  timeline->outputs = {{"Move", TimelineOutputType::Clips, "box", {{.clip = clip}}},
      {"Shot", TimelineOutputType::CameraBrain, "", {{.start = 0.2f, .camera = "shot"}}},
      {"Signals", TimelineOutputType::Signals, "", {{.start = 0, .signal = "begin"}, {.start = 0.3f, .signal = "go"}}},
      {"Show", TimelineOutputType::Active, "shot", {{.start = 0.1f}}}};

  const auto receiver = stage->addComponent<SignalReceiver>();
  // Fills the reactions through the class record, as loaded data would. Their order in the text
  // gives the indices used below: 0 is "go" and 1 is "begin".
  readJson(R"({"reactions":[{"signal":"go","calls":[{"operation":"none"}]},{"signal":"begin"}]})",
      static_cast<Object*>(receiver.get()),
      receiver->classInfo().record());
  ASSERT_EQ(receiver->reactionCount(), 2);
  EXPECT_FALSE(receiver->reaction(0).calls[0].target);
  int went = 0, began = 0;
  // The counters tell whether a signal came exactly once, not merely whether it came.
  receiver->replaceReaction(0, [&] { ++went; });
  receiver->replaceReaction(1, [&] { ++began; });

  const auto player = stage->addComponent<TimelinePlayer>();
  player->setTimeline(timeline);
  EXPECT_FLOAT_EQ(player->duration(), 0.5f);
  // The brain sits on an object outside the stage, so it is handed to its output by index, which
  // is found by type.
  for (int i = 0; i < player->outputCount(); ++i)
    if (player->output(i).type == TimelineOutputType::CameraBrain) player->bind(i, Ref<SceneObject>(brain->object()));
  player->play();
  // Time 0: "begin" has fired, but the shot is switched on only from 0.1 and its camera shows only
  // from 0.2.
  world.frames();
  EXPECT_TRUE(player->isPlaying());
  EXPECT_EQ(began, 1);
  EXPECT_FALSE(shot->activeSelf());
  EXPECT_EQ(brain->liveCamera(), menuCamera);
  // Time 0.3: the curve rises by 10 a second, which puts the box at 3.
  world.frames(3);
  EXPECT_NEAR(box->transform().localPosition().y, 3, 1e-4f);
  EXPECT_EQ(brain->liveCamera(), shotCamera);
  // Time 0.5, the full duration. The player stops here but keeps its hold on the camera for one
  // more frame.
  world.frames(2);
  EXPECT_FALSE(player->isPlaying());
  EXPECT_EQ(brain->liveCamera(), shotCamera) << "until others have seen that it has ended";
  world.frames();
  EXPECT_NEAR(box->transform().localPosition().y, 5, 1e-4f);
  EXPECT_EQ(went, 1);
  EXPECT_EQ(began, 1);
  EXPECT_EQ(brain->liveCamera(), menuCamera);  // the priorities hold again
}

// The curve falls from 1 to 0 in 0.3 seconds, which the fourth frame reaches. The clip then
// switches off the object that carries its own player, and the player must not go on counting as
// playing.
TEST(Timeline, EndsWhenItsClipSwitchesItOff) {
  TestWorld world;
  const auto player = SceneObject::create("stage")->addComponent<TimelinePlayer>();
  auto clip = createAsset<AnimationClip>();
  clip->tracks.push_back({"", "active", Curve::linear(0, 1, 0.3f, 0)});
  auto timeline = createAsset<TimelineAsset>();
  timeline->outputs = {{"Leave", TimelineOutputType::Clips, "", {{.clip = clip}}}};
  player->setTimeline(timeline);
  player->play();
  world.frames(4);
  EXPECT_FALSE(player->object().activeSelf() || player->isPlaying());
}
