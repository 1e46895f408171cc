/*
 * Checks character parts one at a time in a bare TestWorld, without loading a level. Each test
 * builds a component, calls it directly and compares what it recorded, stored or changed. Where a
 * component reacts to time, the test steps the world by whole frames. Calls within a test build on
 * each other, so their order matters.
 */
#include "engine/animation/Animator.hpp"
#include "game/runner/character/AnimationClipOverrides.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/cutscenes/TimelineEvents.hpp"
#include "game/runner/skills/EnergyController.hpp"
#include "tests/support/StandIns.hpp"
#include "tests/support/TestErrors.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

TEST(MainCharacterController, HandsGesturesToItsController) {
  const TestWorld world;
  const auto runner = RecordingRunner::createPlayer();
  MainCharacterController& brain = *runner->MainController;
  // The longer axis decides the direction, and a tie such as 5, 5 goes to the horizontal one. The
  // sign then picks the side: -5, 4 is Left, while 1, 3 is Up.
  const struct {
    float x, y;
    SWIPETYPE result;
    const char* call;
  } cases[] = {{5, 5, SWIPETYPE::Right, "right "},
      {-5, 4, SWIPETYPE::Left, "left "},
      {1, 3, SWIPETYPE::Up, "jump "},
      {-1, -3, SWIPETYPE::Down, "slide "}};
  for (const auto& c : cases) {
    EXPECT_EQ(brain.HandleSwipeInput(c.x, c.y), c.result);
    // Taking the record out leaves it empty, so the next case sees just its own call.
    EXPECT_EQ(std::exchange(runner->calls, {}), c.call);
  }

  // The second hold is refused and records nothing. A swipe down during a hold slides first and
  // then releases it, hence the order in the text.
  EXPECT_TRUE(brain.HandleHold());
  EXPECT_FALSE(brain.HandleHold());
  brain.HandleSwipeInput(0, -3);
  EXPECT_EQ(runner->calls, "hold slide release ");

  // A bot is not steered by swipes: 5, 0 would be Right for the player.
  brain.characterType = CharacterType::Bot;
  EXPECT_EQ(brain.HandleSwipeInput(5, 0), SWIPETYPE::None);
}

TEST(EnergyController, ChangesAndRecoversOnlyWhileItIsNotPaused) {
  TestWorld world;
  TestErrors errors;
  const auto object = engine::SceneObject::create("Level");
  // The object sleeps while its list is filled, so that the component wakes with both energies in
  // place.
  object->setActive(false);
  EnergyController& energies = *object->addComponent<EnergyController>();
  energies.energies = {{EnergyType::Power}, {EnergyType::Mission_Run}};
  object->setActive(true);
  const auto fill = [&] { return energies.GetRuntimeEnergy(EnergyType::Mission_Run).curValueFloat; };

  energies.InitRuntimeEnergy(EnergyType::Mission_Run, 0.5f, 0.2f, 2, 0, 1, 0);
  // Energies start out paused. The 5 is dropped and time adds nothing to the 0.2, yet
  // HasEnergyLeft still answers true at a value of 0.
  energies.SetEnergyValue(EnergyType::Power, 5);
  world.frames(4);
  EXPECT_FLOAT_EQ(fill(), 0.2f);
  EXPECT_EQ(energies.GetRuntimeEnergy(EnergyType::Power).curValueInt, 0);
  EXPECT_TRUE(energies.HasEnergyLeft(EnergyType::Power));

  energies.paused = false;
  world.frames(4);
  // Four frames add a tenth each: 0.2 + 0.4 = 0.6.
  EXPECT_FLOAT_EQ(fill(), 0.6f);
  energies.AddToEnergyValue(EnergyType::Mission_Run, 0.7f, false);
  // The sum may pass the maximum of 1 for a moment, 0.6 + 0.7 = 1.3; the next frame cuts it back.
  EXPECT_FLOAT_EQ(fill(), 1.3f);
  world.frames();
  EXPECT_FLOAT_EQ(fill(), 1);

  energies.AddToEnergyValue(EnergyType::Power, -1);
  EXPECT_FALSE(energies.HasEnergyLeft(EnergyType::Power));
  // Power is counted in whole numbers, so the overload with a float reports an error.
  energies.SetEnergyValue(EnergyType::Power, 1.0f);
  EXPECT_EQ(errors.take(), "Power should be updated by int value instead\n");
}

TEST(CharacterController, StuntClipsReplaceOnlyTheirOwnInOneOverride) {
  const TestWorld world;
  const auto clip = [](const char* name) {
    const auto made = engine::createAsset<engine::AnimationClip>();
    made->setName(name);
    return made;
  };
  const auto controller = engine::createAsset<engine::AnimatorController>();
  controller->layers.resize(1);
  for (const char* const name : {"Run", "Stunt0", "Stunt1"}) controller->layers[0].states.push_back({name, clip(name)});
  const auto body = engine::SceneObject::create("Body")->addComponent<MabbetRozadev::CharacterController>();
  body->MyAnimator = body->object().addComponent<engine::Animator>();
  body->MyAnimator->setController(controller);

  const engine::Asset<engine::AnimationClip> stunts[] = {clip("Flip"), clip("Spin"), clip("One too many")};
  body->OverrideStuntClips(stunts);
  // The second call puts the last clip on Stunt0 and leaves Spin on Stunt1. That works because it
  // goes on with the existing override instead of wrapping it in another one.
  body->OverrideStuntClips(std::span(stunts).last(1));
  const auto overrides = engine::assetCast<engine::AnimatorOverrideController>(body->MyAnimator->controller());
  EXPECT_EQ(overrides->controller(), controller);
  const AnimationClipOverrides clips(*overrides);
  EXPECT_EQ(clips.Get("Stunt0"), stunts[2]);
  EXPECT_EQ(clips.Get("Stunt1"), stunts[1]);
  // Run was not replaced and Stunt2 has no state, so neither has an entry.
  EXPECT_FALSE(clips.Get("Run") || clips.Get("Stunt2"));
}

TEST(TimelineEvents, MoveObjectsWhereTheyStandAndFireTriggers) {
  const TestWorld world;
  const auto controller = engine::createAsset<engine::AnimatorController>();
  controller->parameters = {{"Wave"}, {"Bow"}};
  // Each actor stands 1 to the side of its parent, which puts root at x 1, seat and hero at 2 and
  // hat at 3.
  const auto actor = [&](engine::Ref<engine::Animator> parent) {
    const auto object = engine::SceneObject::create("Actor", parent ? &parent->transform() : nullptr);
    object->transform().setLocalPosition({1, 0, 0});
    const auto animator = object->addComponent<engine::Animator>();
    animator->setController(controller);
    return animator;
  };
  const auto root = actor({}), seat = actor(root), hero = actor(root), hat = actor(hero);
  const auto events = hero->object().addComponent<TimelineEvents>();
  // One digit for each animator, in the order root, seat, hero, hat.
  const auto waiting = [&](const char* trigger) {
    std::string set;
    for (const auto animator : {root, seat, hero, hat}) set += animator->getBool(trigger) ? '1' : '0';
    return set;
  };

  events->SetTriggerForAllAnimators("Wave");
  events->SetTrigger("Bow");
  EXPECT_EQ(waiting("Wave") + " " + waiting("Bow"), "1101 0010");
  // The hat takes Bow and loses Wave, so an animator keeps just the last trigger set here.
  events->SetTriggerForChildren("Bow");
  EXPECT_EQ(waiting("Wave") + " " + waiting("Bow"), "1100 0011");

  events->target = seat->transform();
  events->SetObjectToTarget();
  EXPECT_EQ(hero->transform().parent(), events->target);
  // The place in the world is kept. Had the hero kept its local 1 under the seat, it would be at
  // 3.
  EXPECT_EQ(hero->transform().position().x, 2);
  events->SetParentToRoot();
  EXPECT_TRUE(hero->transform().parent() == &root->transform());
  // With a childObject set, that object is moved instead of the component's own.
  events->childObject = hat->transform();
  events->SetObjectToTarget();
  EXPECT_EQ(hat->transform().parent(), events->target);
}
