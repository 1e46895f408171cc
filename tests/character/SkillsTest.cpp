/*
 * Plays the hero's skills through real input: boosts and stamina by finger and key, gadgets,
 * likes, stats and combos. Most tests first measure the usual metres of one second and then
 * compare the boosted or tired hero with that. Expected values come from the loaded configuration
 * where it can be tuned, or from rows that the test writes itself. Keys and fingers stay down
 * until the test lifts them, which several tests rely on.
 */
#include "OpenRoad.hpp"
#include "engine/animation/Animator.hpp"
#include "engine/graphics/Camera.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/config/SettingsFile.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/meta/progress/GadgetProgressModule.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/tables/StatToSpeedConfigAsset.hpp"
#include "game/presentation/cameras/CameraController.hpp"
#include "game/runner/skills/GadgetSystem.hpp"
#include "game/runner/skills/LikesSystem.hpp"
#include "game/runner/skills/PlayerSkills.hpp"
#include "game/runner/skills/StatSystem.hpp"
#include "game/runner/skills/TurboController.hpp"
#include "game/ui/tutorials/TutorialSystem.hpp"

using engine::Key;
using engine::TouchPhase;
using Action = LikesAsset::ActionType;

namespace {

class Skills : public OpenRoad {
protected:
  static PlayerSkills& skills() { return *level().playerSkills; }
  static const GeneralConfigsAsset::BoosterInfo& booster() { return ResLoad::instance->GeneralConfigs->boosterInfo; }
  static std::int32_t likes() { return RaceModule::Instance()->likesCurrent; }
  static float view() { return CameraController::instance->mainCamera->fieldOfView; }
  static void wear(const GadgetConfigValue& config, std::int32_t level = 1) {
    GadgetProgress progress;
    progress.level = level;
    hero().SetGadget(nullptr, progress, config);
  }
};

}  // namespace

TEST_F(Skills, HoldingBoostsAndEarnsLikesUntilTheFingerIsLifted) {
  start(PLAYMODE::multiplayer);
  const float usual = run(1);
  finger(TouchPhase::Began);
  // Too short for a hold, so the next second must bring no more than the usual distance.
  run(0.2f);
  finger(TouchPhase::Ended);
  EXPECT_NEAR(run(1), usual, 0.1f) << "a tap is no hold";

  const float stamina = skills().PlayerStamina();
  finger(TouchPhase::Began);
  // The hold needs a moment to be recognised and the speed to build up before the full boost can
  // be measured.
  run(0.75f);
  EXPECT_NEAR(run(1) / usual, 1 + booster().speedBoostMultiplier, 0.02f);
  // The finger is down for 1.75 seconds, but the boost drains for about 1.5 of them, since it
  // starts only when the hold is recognised.
  const float spent = 1.5f * booster().speedBoostStaminaDrain + 1.75f * booster().staminaDrainRate;
  EXPECT_NEAR(stamina - skills().PlayerStamina(), spent, 1.5f);
  EXPECT_NEAR(view(), 82, 0.5f);
  world.picture("boost");
  EXPECT_EQ(likes(), 2);

  finger(TouchPhase::Ended);
  // Speed and view take a while to come back. No likes may be added after the finger has gone.
  run(2.1f);
  EXPECT_NEAR(run(1), usual, 0.01f);
  EXPECT_NEAR(view(), 70, 0.1f);
  EXPECT_EQ(likes(), 2);
}

TEST_F(Skills, AHeroOutOfStaminaStopsCatchesItsBreathAndRunsOn) {
  start(PLAYMODE::multiplayer);
  const float usual = run(1);
  key(Key::Space);
  ASSERT_TRUE(runUntil([] { return skills().isOutOfStamina; }, 3));
  EXPECT_FALSE(skills().boosting);
  // A jump is asked for while the hero catches its breath, and it must not move forward.
  key(Key::Up);
  EXPECT_LT(run(booster().staminaRegenTime - 0.1f), 0.1f);
  world.picture("out-of-stamina");
  ASSERT_TRUE(runUntil([] { return !skills().staminaRegen; }, 0.2f));
  // The rest gives back a limited amount, not a full bar. The space key has been down all the
  // time.
  EXPECT_NEAR(skills().PlayerStamina(), booster().staminaRegenLimit, 0.1f);
  run(1);
  EXPECT_NEAR(run(1), usual, 0.1f) << "the bar that is still held starts no new boost";
  EXPECT_EQ(RuntimeStatistics::Get(RUNTIMESTAT::EnergyDepleted), 1);

  // The 500 is cut off at the maximum.
  skills().AddSkill(LaneObjectType::Collectable_SpeedBoost, 500);
  EXPECT_EQ(skills().PlayerStamina(), booster().staminaMax);
}

TEST_F(Skills, AHeroWhoseStaminaEndsInAJumpLandsOutOfBreath) {
  start(PLAYMODE::multiplayer);
  key(Key::Up);
  ASSERT_TRUE(runUntil([] { return runner().IsIn(MOVEMENTSTATE::Jumping); }, 0.2f));
  // Emptied in mid-air: the jump is finished first, and the hero gets out of breath on the ground.
  skills().SetStamina(0);
  ASSERT_TRUE(runUntil([] { return skills().isOutOfStamina; }, 2));
  run(0.7f);
  world.picture("out-of-stamina-after-a-jump");
  EXPECT_TRUE(runner().GetAnimator()->currentState().isName("OutOfBreath"));
  ASSERT_TRUE(runUntil([] { return !skills().staminaRegen; }, 1));
  run(0.5f);
  EXPECT_TRUE(runner().GetAnimator()->currentState().isName("Run"));
}

TEST_F(Skills, AHeroOutOfStaminaOnAWallHangsThereAndClimbsOn) {
  start(PLAYMODE::multiplayer);
  // Ten metres high, so the hero is still on the wall when its stamina is taken away at a height
  // of 2.
  const auto tower = put(Gval::layer_Obstacle, runner().Position() + engine::Vector3::forward * 10, {2.7f, 10, 6});
  tower->addComponent<LaneObject>()->CustomShape = true;
  ASSERT_TRUE(runUntil([] { return runner().Position().y > 2; }));
  skills().SetStamina(0);
  run(0.1f);
  const float height = runner().Position().y;
  run(1.3f);
  // The same height to the last digit after 1.3 seconds, so it neither slips nor climbs. After the
  // rest it has to get over the tower and well beyond it.
  EXPECT_EQ(runner().Position().y, height);
  EXPECT_TRUE(runUntil([&] { return runner().Position().z > tower->transform().position().z + 20; }, 4));
}

TEST_F(Skills, ADoubleTapCanBoostUntilTheStaminaIsGone) {
  // Set before the start, so that the whole run uses this kind of input.
  ResLoad::instance->GeneralConfigs->internalTestValues.speedBoostInput = PlayerSkills::DoubleTapUntilEmpty;
  start(PLAYMODE::multiplayer);
  const auto tapAndRun = [&](float seconds) {
    finger(TouchPhase::Began);
    finger(TouchPhase::Ended);
    run(seconds);
  };
  tapAndRun(0.6f);
  tapAndRun(0.3f);
  EXPECT_FALSE(skills().boosting) << "too slow";
  // This tap comes 0.3 seconds after the last one, which is quick enough. The single tap a second
  // later does not end the boost, and no finger needs to stay down.
  tapAndRun(1);
  tapAndRun(0.2f);
  EXPECT_TRUE(skills().boosting);
  EXPECT_TRUE(runUntil([] { return skills().isOutOfStamina; }, 2));
}

TEST_F(Skills, AHoldInTheAirBoostsOnLanding) {
  start(PLAYMODE::multiplayer);
  key(Key::Up);
  run(0.1f);
  // The key goes down during the jump and stays down. The boost waits for the ground and then has
  // to start within a tenth of a second.
  key(Key::Space);
  ASSERT_TRUE(runUntil([] { return !runner().IsInAir(); }));
  EXPECT_TRUE(runUntil([] { return skills().boosting; }, 0.1f));

  run(0.5f);
  level().RunEnding = true;
  // The key is still held here, but with the run ending the speed goes back to its plain factor of
  // 1.
  skills().ClearSkills();
  EXPECT_EQ(runner().SpeedBoostModifier, 1) << "no boost is taken along from the finish line";
}

TEST_F(Skills, KeysSteerButNotUnderThePauseMenu) {
  start(PLAYMODE::free_run);
  // Taps an arrow and returns the state right after it. The second that follows lets the move
  // finish, so the next press starts from a plain run.
  const auto press = [&](Key arrow) {
    key(arrow);
    run(0.05f);
    key(arrow, false);
    const MOVEMENTSTATE state = runner().MovementState();
    run(1);
    return state;
  };
  press(Key::Left);
  EXPECT_NEAR(runner().Position().x, -3, 0.01f);
  press(Key::Right);
  EXPECT_NEAR(runner().Position().x, 0, 0.01f);
  EXPECT_EQ(press(Key::Up), MOVEMENTSTATE::Jumping);
  EXPECT_EQ(press(Key::Down), MOVEMENTSTATE::Sliding);

  world.pressBackKey();
  ASSERT_TRUE(runUntil([] { return isOpen(GUIPANEL::UiCanvas_PauseMenu); }));
  press(Key::Right);
  // The lane is still the one from before the menu, and the last swipe is still the slide.
  EXPECT_EQ(runner().RequestedLane, 0);
  EXPECT_EQ(hero().lastSwipeType, SWIPETYPE::Down);
}

TEST(Keys, AnswerTheTutorial) {
  // Builds its own world instead of using the fixture, because the tutorial has to be switched on
  // in the settings before the game starts.
  GameWorld world([](engine::ApplicationSettings&) { SettingsFile::take(R"({"features": {"showTutorial": true}})"); });
  const auto awaited = [] {
    return TutorialSystem::instance ? TutorialSystem::instance->waitForSwipe : SWIPETYPE::None;
  };
  for (const Key arrow : {Key::Up, Key::Down, Key::Left, Key::Right}) {
    ASSERT_TRUE(world.until([&] { return GameWorld::answerAgeGate(), awaited() != SWIPETYPE::None; }));
    world.seconds(1);
    engine::device::addKey(arrow, true);
    world.frames(3);
    // The awaited swipe is cleared once the key has answered it.
    EXPECT_EQ(awaited(), SWIPETYPE::None) << engine::nameOf(arrow);
  }
}

TEST_F(Skills, TheEquippedSkateboardMakesTheHeroFasterAndRecharges) {
  ASSERT_TRUE(world.startRace({.gadget = "EQ_20001"}));
  const GadgetConfigValue skateboard = GadgetProgressModule::instance()->gadgetConfigAsset->Get("EQ_20001");
  run(1);
  world.picture("skateboard");
  ASSERT_TRUE(hero().gadgetSystem);
  const float fast = run(1);
  // Two seconds have run since the start of the race, and counting just 1.9 leaves a tenth to
  // spare.
  const float left = static_cast<float>(skateboard.duration) - 1.9f;
  ASSERT_TRUE(runUntil([] { return !hero().gadgetSystem->IsGadgetActivated(); }, left));
  // The boost is in percent: one of 10 would make the hero 1.1 times as fast.
  EXPECT_NEAR(fast / run(1), 1 + skateboard.defaultBoost / 100, 0.002f);

  // One second of the cooldown passed while the slower run was measured. Taking off all but 2
  // leaves one more, which lies between the 0.9 and the 1.1 seconds checked below.
  hero().RechargeGadget(static_cast<float>(skateboard.cooldown) - 2);
  run(0.9f);
  EXPECT_FALSE(hero().gadgetSystem->IsGadgetActivated());
  run(0.2f);
  EXPECT_TRUE(hero().gadgetSystem->IsGadgetActivated());
  level().RunEnding = true;
  run(0.1f);
  EXPECT_EQ(runner().gadgetSpeedModifier, 1) << "it rests behind the finish line";
}

TEST_F(Skills, GadgetsGrowFreezeChargeAndRiseByTheirRows) {
  start(PLAYMODE::multiplayer);
  GadgetConfigValue config;
  config.rarity = Rarity::Rare;
  config.triggerAction = TriggerAction::RUN;
  config.defaultBoost = 10;
  config.growthPerLevel = 2;
  config.duration = 1;
  config.isDurationFreezeWhenNotInUse = true;
  config.modifier = "CHARGE_SPEED_BOOST";
  config.chargeAction = TriggerAction::CLIMB;
  config.chargeTime = 1;
  // The level counts from the first one of the rarity, here 3, so level 5 adds two steps: 10 + 2 *
  // 2 = 14 percent.
  wear(config, 5);
  run(0.5f);
  EXPECT_FLOAT_EQ(runner().gadgetSpeedModifier, 1.14f) << "two levels above the first of its rarity";
  key(Key::Up);
  // With 0.5 seconds run and 0.6 in the air the duration of 1 would be over if it did not freeze.
  // The boost itself rests, because the hero is not running.
  run(0.6f);
  EXPECT_EQ(runner().gadgetSpeedModifier, 1);
  EXPECT_TRUE(hero().gadgetSystem->IsGadgetActivated()) << "its time stands still in the air";
  run(3);
  EXPECT_FALSE(hero().gadgetSystem->IsGadgetActivated()) << "running does not charge it";

  config.modifier = "TIERED_SPEED_BOOST";
  config.defaultBoost = 30;
  // Level 3 adds no growth, so the full boost is 30 percent, reached in three steps of 10.
  wear(config, 3);
  for (const float expected : {1.1f, 1.2f, 1.3f}) {
    run(0.2f);
    EXPECT_FLOAT_EQ(runner().gadgetSpeedModifier, expected);
  }
}

TEST_F(Skills, OnlyThePlayersMovesEarnLikes) {
  start(PLAYMODE::multiplayer);
  LikesSystem& audience = *LikesSystem::Instance;
  // The false says that somebody other than the player did it, so it earns nothing.
  audience.ActionTriggered(Action::BreakWindow, false);
  EXPECT_EQ(likes(), 0);
  key(Key::Up);
  run(0.3f);
  key(Key::Up);
  run(2);
  EXPECT_EQ(likes(), 1) << "a double jump";

  audience.ActionTriggered(Action::SpeedRun, true);
  audience.ActionTriggered(Action::BreakWindow, true);
  // Ending an action that is not going on must leave the others alone.
  audience.ActionEnded(Action::WallRun);
  run(1.5f);
  EXPECT_EQ(likes(), 1 + 3 + 2) << "neither ends what is going on";
  audience.RunEnded();
  // After the end of the run even the player's own action adds nothing.
  audience.ActionTriggered(Action::BreakWindow, true);
  run(1);
  EXPECT_EQ(likes(), 6);
}

TEST_F(Skills, StatsFillOneTierAfterTheOther) {
  auto& tiers = PlayerProgressModule::instance()->statToSpeedConfigAsset->configs;
  // The bounds limit the boost in percent, not the stat. Of 25 points the first 10 give 10 percent
  // and the other 15 give half a percent each, together 17.5. A stat of 1000 stops at the last
  // bound, 20 percent.
  tiers = {{.upperBound = 10, .averagePerStat = 1}, {.upperBound = 20, .averagePerStat = 0.5f}};
  hero().StatSystem->InitStat(25, 0, 1000);
  EXPECT_FLOAT_EQ(hero().StatSystem->RunStatBoost(), 0.175f);
  EXPECT_FLOAT_EQ(hero().StatSystem->WallClimbStatBoost(), 0);
  EXPECT_FLOAT_EQ(hero().StatSystem->WallRunStatBoost(), 0.2f);
}

TEST_F(Skills, AComboCountsDifferentStuntsUntilOneComesTooLate) {
  const auto turbo = engine::SceneObject::create("Turbo")->addComponent<TurboController>();
  world.frames();
  // The repeated WallRun does not raise the combo, so three calls count 2. Their energy adds up to
  // 25 and not to 30.
  for (const Action action : {Action::WallRun, Action::WallRun, Action::Zipline}) turbo->ComboAction(10, action);
  // A tenth of a second before the time is up the combo still stands, and a tenth after it the
  // count is back at 0.
  world.seconds(turbo->comboResetDuration - 0.1f);
  EXPECT_EQ(turbo->currCombo, 2);
  EXPECT_EQ(turbo->totalEnergyAmount, 25);
  EXPECT_EQ(turbo->finalEnergyCount, 40);
  world.seconds(0.2f);
  EXPECT_EQ(turbo->currCombo, 0);
}
