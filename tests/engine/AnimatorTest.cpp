/*
 * Plays small clips through animators, clip players and a timeline and checks states, poses,
 * events and fields after counted frames. The helpers build clips with one linear track and a
 * controller with three states, and animate() puts a controller on a new object. The numbers rest
 * on the test world's frame of 0.1 s, and on a newly started state or clip showing its first
 * moment for one frame before time moves on. Listener and TellsEntry report through file-wide
 * variables, which a test has to reset before it counts.
 */
#include "engine/animation/Animator.hpp"
#include "engine/animation/ClipPlayer.hpp"
#include "engine/animation/Timeline.hpp"
#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Time.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

using namespace engine;

namespace {

Asset<AnimationClip> clip(std::string_view name, float length, bool loop = false) {
  auto made = createAsset<AnimationClip>();
  made->setName(name);
  made->length = length;
  made->loop = loop;
  return made;
}

// The empty path means the animated object itself. Equal from and to make a pose that stands
// still, which the blending tests use.
Asset<AnimationClip> moving(std::string_view name, std::string_view value, float from, float to, float length = 1) {
  auto made = clip(name, length);
  made->tracks.push_back({"", std::string(value), Curve::linear(0, from, length, to)});
  return made;
}

// Idle, Run and Jump of 1, 2 and 0.5 s.
Asset<AnimatorController> runner() {
  // The tests reach into this by index: state 2 is Jump and parameter 2 is Kind.
  auto made = createAsset<AnimatorController>();
  made->parameters = {{"Jump"},
      {"Running", ParameterType::Bool},
      {"Kind", ParameterType::Int, 3},
      {"OnGround", ParameterType::Bool, 1}};
  AnimatorLayer layer;
  layer.states = {{"Idle", clip("Stand", 1, true)}, {"Run", clip("Run", 2, true)}, {"Jump", clip("Leap", 0.5f)}};
  // An empty source means any state. The last entry has no condition but an exit time of 1, the
  // end of the clip, so Jump falls back to Idle after 0.5 s.
  layer.transitions = {{"", "Jump", {{"Jump"}}},
      {"Idle", "Run", {{"Running"}}},
      {"Run", "Idle", {{"Running", ConditionTest::Clear}}},
      {"Jump", "Idle", {}, 1}};
  made->layers = {layer};
  return made;
}

Ref<Animator> animate(const Asset<AnimatorController>& controller) {
  const auto animator = SceneObject::create("figure")->addComponent<Animator>();
  animator->setController(controller);
  return animator;
}

// File-wide because the objects that write here are called by the animator, which knows nothing of
// the test.
int answered = 0;
std::string entered;

class Listener : public Behaviour {
public:
  Color tint;
  std::uint8_t level = 0;
  // Makes both reachable for clips by name, as in "Listener.tint.a".
  FIELDS(tint, level)

  int written = 0;
  void onFieldsWritten() override { ++written; }
  // Adds up, so that events with 1, 10 and 100 show in the digits of the sum how often each one
  // came.
  void answer(int number) { answered += number; }
};
COMPONENT(Listener, Behaviour);
// Lets clip events call the method by its name.
OPERATION(Listener, answer);

class TellsEntry : public StateBehaviour {
public:
  void onStateEntered(Animator& animator, const AnimatorStateInfo& state, int) override {
    // A state answers to its bare name as well as to the one with its layer in front.
    entered += animator.name() + (state.isName("Base Layer.Jump") ? ":Jump " : ":other ");
  }
};
ASSET(TellsEntry, StateBehaviour);

class SwitchesLate : public Behaviour {
public:
  Ref<SceneObject> target;
  // Runs in each frame, so a target that was switched off is on again late in the next one.
  void onLateFrame() override { target->setActive(true); }
};
COMPONENT(SwitchesLate, Behaviour);

}  // namespace

TEST(Animator, TriggersWaitUntilATransitionUsesThem) {
  TestWorld world;
  const auto animator = animate(runner());
  animator->setTrigger("Jump");
  EXPECT_TRUE(animator->currentState().isName("Idle"));  // acts at the next step
  world.frames();
  EXPECT_TRUE(animator->currentState().isName("Base Layer.Jump"));
  EXPECT_FLOAT_EQ(animator->currentState().length, 0.5f);
  EXPECT_FALSE(animator->getBool("Jump"));

  // The trigger stays set while Jump plays. After five frames, 0.5 s, the state falls back to
  // Idle, and one frame later the waiting trigger leads to Jump again.
  animator->setTrigger("Jump");  // nothing leads from Jump to itself
  world.frames(5);
  EXPECT_TRUE(animator->currentState().isName("Idle"));
  world.frames();
  EXPECT_TRUE(animator->currentState().isName("Jump"));

  // Long enough for Jump to end, so that a trigger still set would be used in the next frame.
  world.frames(6);
  animator->setTrigger("Jump");
  animator->resetTrigger("Jump");
  world.frames();
  EXPECT_TRUE(animator->currentState().isName("Idle"));
}

TEST(Animator, KeepsParametersAndIgnoresUnknownNames) {
  TestWorld world;
  const auto animator = animate(runner());
  EXPECT_EQ(animator->getInt("Kind"), 3);
  EXPECT_TRUE(animator->getBool("OnGround"));
  // This is 2^24 + 1, the first whole number a float cannot hold, so it would come back changed if
  // integers were stored as floats.
  animator->setInt("Kind", 16777217);
  animator->setBool("OnGround", false);
  animator->setBool("Kind", true);  // of another type
  animator->setTrigger("Unknown");
  animator->setFloat(hash("Unknown"), 2);
  animator->play("Unknown");
  world.frames(3);
  EXPECT_EQ(animator->getInt("Kind"), 16777217);
  EXPECT_FALSE(animator->getBool("OnGround"));
  EXPECT_EQ(animator->getFloat("Unknown"), 0);
  EXPECT_TRUE(animator->currentState().isName("Idle"));

  // A new controller takes over what it knows and begins anew.
  auto other = runner();
  // Kind now has another type, so its old value is not taken over and the default of 3 holds.
  // OnGround keeps its type and with it the value false.
  other->parameters[2].type = ParameterType::Float;
  animator->setController(other);
  EXPECT_FALSE(animator->getBool("OnGround"));
  EXPECT_EQ(animator->getFloat("Kind"), 3);
  // Without a controller there is no state, and setting a parameter does nothing.
  animator->setController(nullptr);
  animator->setBool("OnGround", true);
  EXPECT_EQ(animator->currentState().nameHash, 0);
  EXPECT_TRUE(animator->parameters().empty());
}

TEST(Animator, PlaysWhatWasAskedWhileInactiveOrDisabled) {
  TestWorld world;
  const auto animator = animate(runner());
  SceneObject& object = animator->object();
  world.frames(2);
  for (const bool wholeObject : {true, false}) {
    const auto turn = [&](bool on) { wholeObject ? object.setActive(on) : animator->setEnabled(on); };
    turn(false);
    // Starts a quarter into the clip. The time stays there as long as the animator is off.
    animator->play("Run", 0, 0.25f);
    // Without this the transition back to Idle would fire as soon as the animator is on.
    animator->setBool("Running", true);
    world.frames(3);
    EXPECT_FLOAT_EQ(animator->currentState().normalizedTime, 0.25f);
    turn(true);
    // The second frame adds 0.1 s of a clip of 2 s, so 0.25 becomes 0.3.
    world.frames(2);  // the first shows the moment that was asked for
    EXPECT_TRUE(animator->currentState().isName("Run"));
    EXPECT_NEAR(animator->currentState().normalizedTime, 0.3f, 1e-5f);
    // Leads back to Idle, so that the second round starts like the first.
    animator->setBool("Running", false);
    world.frames();
  }

  // Otherwise being off begins anew, unless told to keep the state.
  animator->setKeepStateOnDisable(true);
  animator->play("Run");
  animator->setBool("Running", true);
  object.setActive(false);
  object.setActive(true);
  world.frames();
  EXPECT_TRUE(animator->currentState().isName("Run"));
  animator->setKeepStateOnDisable(false);
  object.setActive(false);
  object.setActive(true);
  // Beginning anew means the first state and the default values, so Running is false again.
  world.frames(2);
  EXPECT_TRUE(animator->currentState().isName("Idle"));
  EXPECT_FALSE(animator->getBool("Running"));
}

TEST(Animator, StepsByHandAndRestartsAPlayingState) {
  TestWorld world;
  const auto animator = animate(runner());
  // A disabled animator is moved by step() alone, so the three frames below add nothing.
  animator->setEnabled(false);
  animator->setBool("Running", true);
  animator->play("Run");
  // One second of a clip of 2 s gives 0.5.
  animator->step(1);
  world.frames(3);
  EXPECT_FLOAT_EQ(animator->currentState().normalizedTime, 0.5f);
  animator->step(2);
  EXPECT_FLOAT_EQ(animator->currentState().normalizedTime, 1.5f);  // a loop counts on
  animator->play("Run");
  EXPECT_EQ(animator->currentState().normalizedTime, 0);
  animator->setSpeed(2);
  // Half a second at double speed is 1 s, again half of the clip.
  animator->step(0.5f);
  EXPECT_FLOAT_EQ(animator->currentState().normalizedTime, 0.5f);
}

TEST(Animator, RunsInScaledOrRealTime) {
  TestWorld world;
  const auto animator = animate(runner());
  Time::setTimeScale(0);
  world.frames(3);
  EXPECT_EQ(animator->currentState().normalizedTime, 0);
  animator->setUpdateMode(AnimatorTime::Real);
  // Three real frames make 0.3 s of a clip of 1 s, though scaled time stands still.
  world.frames(3);
  EXPECT_NEAR(animator->currentState().normalizedTime, 0.3f, 1e-5f);
}

TEST(Animator, BlendsPosesAndReturnsWhatAStateLeavesToRest) {
  TestWorld world;
  auto controller = createAsset<AnimatorController>();
  controller->parameters = {{"Go"}, {"Stop"}, {"Height", ParameterType::Float}};
  AnimatorLayer layer;
  auto turned = moving("Turned", "rotation.y", 350, 350);
  layer.states = {{"Low", moving("Low", "position.x", 2, 2)},
      {"Turned", turned},
      {"Back", moving("Back", "rotation.y", 10, 10)},
      {"Driven", moving("Driven", "position.y", 0, 8)}};
  // Takes the place in the clip from the parameter instead of from the time that passes.
  layer.states[3].timeParameter = "Height";
  // An exit time of -1 means none. The blend to Back takes 0.4 s, while the other two change at
  // once.
  layer.transitions = {{"Low", "Turned", {{"Go"}}}, {"Turned", "Back", {{"Go"}}, -1, 0.4f}, {"", "Driven", {{"Stop"}}}};
  controller->layers = {layer};
  const auto animator = animate(controller);
  Transform& transform = animator->transform();
  // Set before the first frame, so this is the rest pose. Low then changes x alone.
  transform.setLocalPosition({1, 1, 1});
  world.frames();
  EXPECT_EQ(transform.localPosition(), Vector3(2, 1, 1));

  animator->setTrigger("Go");
  world.frames();
  // Turned has no track for the position, so x goes back from 2 to its rest value of 1.
  EXPECT_EQ(transform.localPosition(), Vector3(1, 1, 1));
  EXPECT_NEAR(transform.localEulerAngles().y, 350, 0.01f);
  transform.setLocalPosition({5, 5, 5});  // nobody animates it any more
  animator->setTrigger("Go");
  // The first frame starts the blend and the next two take it to 0.2 of 0.4 s. Half way from 350
  // to 10 degrees is 0 the short way round; a plain mean would give 180.
  world.frames(3);
  EXPECT_TRUE(animator->inTransition());
  // The state that is being left counts as the current one until the blend is over.
  EXPECT_TRUE(animator->currentState().isName("Turned"));
  EXPECT_NEAR(angleBetween(transform.localRotation(), Quaternion()), 0, 0.1f);  // half way, the shorter way round
  world.frames(3);
  EXPECT_FALSE(animator->inTransition());
  EXPECT_NEAR(transform.localEulerAngles().y, 10, 0.01f);
  EXPECT_EQ(transform.localPosition(), Vector3(5, 5, 5));

  animator->setTrigger("Stop");
  animator->setFloat("Height", 0.5f);
  world.frames(4);
  // Half of the way from 0 to 8, however many frames have passed.
  EXPECT_FLOAT_EQ(transform.localPosition().y, 4);
}

TEST(Animator, MovesFieldsAndSwitchesOfChildren) {
  TestWorld world;
  auto all = clip("all", 1);
  // The paths start at the animated object. 300 is held at 255, the most the field can take, and
  // the last two tracks find no target, as arm has no Listener and there is no leg, so they are
  // passed over.
  all->tracks = {{"arm/hand", "Listener.tint.a", Curve::constant(0.25f)},
      {"arm/hand", "Listener.level", Curve::constant(300)},
      {"arm/hand", "Listener.enabled", Curve::constant(0)},
      {"arm", "active", Curve::constant(0)},
      {"arm", "Listener.level", Curve::constant(1)},
      {"leg", "position.x", Curve::constant(1)}};
  const auto controller = runner();
  controller->layers[0].states[2].clip = all;
  const auto animator = animate(controller);
  // Made after the controller was set, and still found by the tracks.
  const auto arm = SceneObject::create("arm", animator->transform());
  const auto hand = SceneObject::create("hand", arm->transform())->addComponent<Listener>();
  animator->play("Jump");
  world.frames();
  EXPECT_EQ(hand->tint, Color(1, 1, 1, 0.25f));
  EXPECT_EQ(hand->level, 255);
  // Once for tint and once for level; switching the component on or off is not a written field.
  EXPECT_EQ(hand->written, 2);
  EXPECT_FALSE(hand->enabled());
  EXPECT_FALSE(arm->activeSelf());
  // Idle has no tracks, so what Jump had changed goes back to rest.
  animator->play("Idle");
  world.frames();
  EXPECT_EQ(hand->tint, Color::white);
  EXPECT_TRUE(hand->enabled());
  EXPECT_TRUE(arm->activeSelf());
}

TEST(Animator, TellsOfStatesAndEventsOnce) {
  TestWorld world;
  const auto controller = runner();
  auto& jump = controller->layers[0].states[2];
  // Named by its registered type, so the controller can make the behaviour itself.
  jump.behaviours = {"TellsEntry"};
  jump.clip->events = {{0, "answer", 1}, {0.25f, "answer", 10}, {0.5f, "answer", 100}};
  const auto animator = animate(controller);
  animator->object().addComponent<Listener>();
  int calls = 0;
  animator->onStateEntered([&](const AnimatorStateInfo& state, int) { calls += state.isName("Jump"); });
  animator->setTrigger("Jump");
  answered = 0;
  entered.clear();
  world.frames();
  // The event at 0 fires in the frame that enters the state.
  EXPECT_EQ(answered, 1);
  EXPECT_EQ(entered, "figure:Jump ");
  world.frames(10);
  // 1 + 10 + 100: each event came once, even the one at the very end, where the state is left.
  EXPECT_EQ(answered, 111);
  EXPECT_EQ(calls, 1);
  EXPECT_EQ(entered, "figure:Jump ");

  // Who answers may take the animator away.
  animator->onStateEntered([&](const AnimatorStateInfo&, int) { destroyNow(Ref<SceneObject>(animator->object())); });
  animator->play("Jump");
  world.frames(2);
  EXPECT_FALSE(animator);
}

TEST(Animator, OverridesReplaceClipsByName) {
  TestWorld world;
  const auto animator = animate(runner());
  animator->play("Run");
  EXPECT_EQ(animator->clipLength("Run"), 2);
  EXPECT_EQ(animator->clipLength("Missing"), 0);

  const auto wrapper = AnimatorOverrideController::wrap(animator->controller());
  EXPECT_NE(wrapper->instanceId(), animator->controller()->instanceId());
  animator->setController(wrapper);
  // In the order of the states, so index 1 is the clip of Run.
  auto pairs = wrapper->overrides();
  ASSERT_EQ(pairs.size(), 3u);
  EXPECT_EQ(pairs[1].clip, "Run");
  pairs[1].replacement = clip("Ride", 5, true);
  // The animator already uses the wrapper, so a later change must reach it without a new
  // setController.
  wrapper->apply(pairs);
  // There is no clip of this name to replace, which the result tells.
  EXPECT_FALSE(wrapper->replace("Missing", clip("Ride", 5)));
  EXPECT_TRUE(animator->currentState().isName("Run"));  // goes on
  EXPECT_EQ(animator->currentState().length, 5);
  EXPECT_EQ(animator->clipLength("Ride"), 5);
  EXPECT_EQ(animator->clips()[1]->name(), "Ride");

  // One around it keeps what it replaced.
  const auto outer = AnimatorOverrideController::wrap(wrapper);
  outer->replace("Leap", clip("Flip", 7));
  animator->setController(outer);
  // The original name still leads to the replacement, through both wrappers.
  EXPECT_EQ(animator->clipLength("Run"), 5);
  EXPECT_EQ(animator->clipLength("Leap"), 7);
}

TEST(ClipPlayer, StandsStillAtTimeScaleZeroButCanBeSet) {
  TestWorld world;
  const auto player = SceneObject::create("logo")->addComponent<ClipPlayer>();
  player->setClip(moving("appear", "scale.x", 0, 4, 0.5f));
  Transform& transform = player->transform();
  player->play();
  // The first frame shows the start and the second adds 0.1 s.
  world.frames(2);
  EXPECT_NEAR(player->time(), 0.1f, 1e-5f);
  Time::setTimeScale(0);
  world.frames(3);
  EXPECT_NEAR(player->time(), 0.1f, 1e-5f);
  // Moves the pose at once, without a frame: three quarters of the way from 0 to 4 is 3.
  player->setNormalizedTime(0.75f);
  EXPECT_FLOAT_EQ(transform.localScale().x, 3);
  Time::setTimeScale(1);
  // 0.125 s of the clip are left, so it ends within these frames and stays at its last pose.
  world.frames(4);
  EXPECT_FALSE(player->isPlaying());
  EXPECT_FLOAT_EQ(transform.localScale().x, 4);
}

TEST(Animator, AnImmediateControllerCutsIntoBlendsWithoutAJumpAndLetsTriggersLapse) {
  TestWorld world;
  const auto controller = createAsset<AnimatorController>();
  controller->immediate = true;
  controller->parameters = {{"Middle"}, {"Far"}};
  AnimatorLayer layer;
  layer.states = {{"Near", moving("Near", "position.x", 2, 2)},
      {"Middle", moving("Middle", "position.x", 4, 4)},
      {"Far", moving("Far", "position.x", 10, 10)}};
  layer.transitions = {{"Near", "Middle", {{"Middle"}}, -1, 1}, {"Middle", "Far", {{"Far"}}, -1, 1}};
  controller->layers = {layer};
  const auto animator = animate(controller);
  const auto xAfter = [&](float seconds) {
    animator->step(seconds);
    return animator->transform().localPosition().x;
  };

  // Lapses in the next step. If it waited, it would cut into the blend as soon as Middle is
  // reached and spoil the values below.
  animator->setTrigger("Far");  // nothing leads there from here
  animator->setTrigger("Middle");
  // A step of no time uses the trigger, so that the blend starts from zero.
  xAfter(0);
  // A quarter of the way from 2 to 4.
  EXPECT_FLOAT_EQ(xAfter(0.25f), 2.5f);
  EXPECT_FLOAT_EQ(xAfter(0.25f), 3);
  animator->setTrigger("Far");
  // The new blend starts from the 3 that is shown, not from the 2 or 4 of either state.
  EXPECT_FLOAT_EQ(xAfter(0), 3);
  // Half of the way from 3 to 10.
  EXPECT_FLOAT_EQ(xAfter(0.5f), 6.5f);
  EXPECT_FLOAT_EQ(xAfter(0.5f), 10);
}

// Late in the frame a script switches on a timeline, that one a clip player, and that one an animator.
TEST(Animations, ShowTheirFirstPoseInTheFrameThatSwitchesThemOn) {
  TestWorld world;
  const auto script = SceneObject::create("script")->addComponent<SwitchesLate>();
  const auto stage = SceneObject::create("stage");
  const auto card = SceneObject::create("card", stage->transform());
  // Its first state rises from 2 to 4 in 1 s, like the clips of the other two, so all three have
  // to show the same height in each frame.
  const auto figure = animate([] {
    const auto controller = runner();
    controller->layers[0].states[0].clip = moving("Grow", "position.y", 2, 4);
    return controller;
  }());
  figure->transform().setParent(card->transform());
  script->target = stage;
  // Off from the start, so that each has to be switched on by the one before it.
  card->setActive(false);
  figure->object().setActive(false);
  stage->setActive(false);

  auto timeline = createAsset<TimelineAsset>();
  // The first output moves the stage itself, the second switches on the card from time 0.
  timeline->outputs = {{"Move", TimelineOutputType::Clips, "", {{.clip = moving("Rise", "position.y", 2, 4)}}},
      {"Show", TimelineOutputType::Active, "card", {{.start = 0}}}};
  const auto director = stage->addComponent<TimelinePlayer>();
  director->setTimeline(timeline);
  auto appear = moving("Appear", "position.y", 2, 4);
  // The clip of the card also switches on the figure, the last link of the chain.
  appear->tracks.push_back({"figure", "active", Curve::constant(1)});
  card->addComponent<ClipPlayer>()->setClip(appear);

  for (const char* const time : {"the first time", "the second time"}) {
    SCOPED_TRACE(time);
    // Asked for while the stage is still off; the script switches it on late in the next frame.
    director->play();
    // Starts at 2 and rises by 0.2 a frame. A part that came a frame late would still be one step
    // behind.
    for (const float height : {2.0f, 2.2f, 2.4f}) {
      world.frames();
      for (const Transform* const part : {&stage->transform(), &card->transform(), &figure->transform()})
        EXPECT_FLOAT_EQ(part->localPosition().y, height) << part->name();
    }
    // Off again, so that the second round goes through the whole chain and has to begin at 2 once
    // more.
    figure->object().setActive(false);
    card->setActive(false);
    stage->setActive(false);
  }
}
