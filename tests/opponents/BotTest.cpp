/*
 * Puts the bots of a race into small scenes and checks what they choose or where they end up. A
 * scene is a list of Pieces, which build turns into colliders with lane objects or triggers;
 * choicesAmong then asks for a choice many times and collects the answers as text from describe.
 * The tests of movement place runners, let the world run and look at their state. Bots starts a
 * race and gives its drivers full skill and no boosts, so a test that needs something else sets it
 * after SetUp. The scan mode tests call inScanMode on a driver before they use its scanMode.
 */
#include "engine/physics/Collider.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/level/objects/LevelTrigger.hpp"
#include "game/opponents/bots/BotLaneProbes.hpp"
#include "game/opponents/bots/BotMovement.hpp"
#include "game/opponents/bots/BotScanMode.hpp"
#include "game/opponents/bots/MissionObject.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "tests/support/RaceWorld.hpp"

#include <set>

using engine::Vector3;
using namespace LaneStateFlags;

namespace {

// Something on the empty stretch behind the start line.
struct Piece {
  // The values index the table of shapes in build, so a new kind needs its row at the same
  // position there.
  enum Kind { Hurdle, Bar, Wall, SideWall, Window, Slope, Pad, Goo, Pit, Rope };
  Kind kind;
  std::int32_t lane;
  // The near face of the piece, not its middle: z 10 with a depth of 6 reaches from 10 to 16.
  float z = 10;
  float depth = 1;
};

engine::Ref<engine::SceneObject> build(const Piece& piece) {
  using enum LaneObjectType;
  struct Shape {
    LaneObjectType type;
    float bottom, top;
    // The default marks an obstacle or a ramp. Another value makes the piece a trigger, which
    // decides its layer and adds a LevelTrigger.
    GLOBALTYPE trigger{};
  };
  // In the order of Piece::Kind. The bar from 0.9 to 2.2 leaves a gap beneath it, while the hurdle
  // stands on the road and ends at 1.4.
  const Shape shapes[] = {{Obstacle_H1, 0, 1.4f},
      {Obstacle_H1g, 0.9f, 2.2f},
      {Obstacle_H2, 0, 4},
      {Obstacle_Wallrun, -1, 6},
      {Obstacle_Opening, 0, 4},
      {Obstacle_RA, 0, 4},
      {Obstacle_T, 0, 0.4f, GLOBALTYPE::JumpTrigger},
      {Obstacle_T, 0, 0.4f, GLOBALTYPE::SlowDownTrigger},
      {None, -1, 0.4f, GLOBALTYPE::Hole},
      {Obstacle_Zipline_Start, 0, 4, GLOBALTYPE::ZiplineTrigger}};
  const Shape& shape = shapes[piece.kind];
  const auto object = engine::SceneObject::create("Piece");
  object->transform().setPosition({LevelController::GetLaneXPos(piece.lane, 1), 0, piece.z});
  object->setLayer(shape.trigger != GLOBALTYPE{} ? Gval::layer_Trigger
                   : piece.kind == Piece::Slope  ? Gval::layer_Ramp
                                                 : Gval::layer_Obstacle);
  const auto box = object->addComponent<engine::BoxCollider>();
  // The box is centred on half its depth so that its near face lies at piece.z. For a bar the
  // centre is at a height of 1.55, and the size below is 1.3.
  box->setCenter({0, (shape.bottom + shape.top) / 2, piece.depth / 2});
  box->setSize({2.7f, shape.top - shape.bottom, piece.depth});
  if (shape.trigger != GLOBALTYPE{}) object->addComponent<LevelTrigger>()->GlobalType = shape.trigger;
  // A hole is a trigger without a LaneObject, so it is complete here.
  if (shape.type == None) return object;
  const auto laneObject = object->addComponent<LaneObject>();
  laneObject->ObjectType = shape.type;
  laneObject->CustomShape = true;
  laneObject->MyCollider = box;
  if (piece.kind == Piece::Slope) laneObject->RampCollider = object->transform();
  return object;
}

// The first flag that is set wins: a choice with both Slide and Jump reads as a slide. A bare lane
// number means that none of the three is set.
std::string describe(const LaneState& choice) {
  return std::to_string(choice.lane) + (choice.CheckFlag(Slide)           ? " slide"
                                           : choice.CheckFlag(Jump)       ? " jump"
                                           : choice.CheckFlag(TryWallrun) ? " wall"
                                                                          : "");
}

class Bots : public RaceWorld {
protected:
  // With full skill and percentages of 100 a test can expect fixed answers, and an infinite
  // nextBoost keeps a sudden boost from changing the speeds.
  void SetUp() override {
    ASSERT_TRUE(director.start({}));
    for (const auto& driver : race().autopilotControllers) {
      driver->skill = 100;
      driver->behavior = {.UseHelpfulElement = true, .H1JumpOverPercent = 100, .BelowAbyssTryWallrunPercent = 100};
      driver->nextBoost = LevelController::infinity;
      driver->basicRunner->SetSpeedUpModifier(1);
    }
  }

  // Everything that a bot may choose to do among these pieces.
  static std::set<std::string> choicesAmong(
      const std::vector<Piece>& pieces, const std::function<LaneState()>& choose) {
    std::vector<engine::Ref<engine::SceneObject>> objects;
    for (const Piece& piece : pieces) objects.push_back(build(piece));
    std::set<std::string> choices;
    // Some choices are random, so one answer proves little. An option with a chance of one in ten
    // is missed by all 60 draws about once in 550 runs.
    for (int i = 0; i < 60; ++i) choices.insert(describe(choose()));
    // The pieces have to be gone before the next scene is built at the same place, or its choices
    // would mix with these.
    for (const auto& object : objects) engine::destroyNow(object);
    return choices;
  }

  // A runner of the race, steered without a brain.
  static AutopilotController& inScanMode(AutopilotController& driver, AutopilotSkillLevel skill) {
    // The driver comes back by reference, so a caller can set further fields in the same
    // statement. Each call makes a new BotScanMode and drops the former one.
    driver.skillLevel = skill;
    driver.personality = {};
    driver.startBoost = 0;
    driver.scanMode = std::make_unique<BotScanMode>(driver);
    return driver;
  }
};

}  // namespace

// Pairs of cases pin the limits: a hurdle at 10 is jumped but one at 12.5 is ignored, and a hole
// of 4.5 is jumped while one of 4.6 sends the bot to the ramp beside it.
TEST_F(Bots, ChooseWhatFitsTheTrack) {
  using enum Piece::Kind;
  const struct {
    const char* what;
    std::int32_t lane;
    std::vector<Piece> pieces;
    // The whole set is compared, so an unexpected choice fails the case just as a missing one
    // does.
    std::set<std::string> choices;
  } cases[] = {
      {"a hurdle", 0, {{Hurdle, 0}}, {"0 jump"}},
      {"a hurdle out of sight", 0, {{Hurdle, 0, 12.5f}}, {"0"}},
      {"a rope", 0, {{Rope, 0}}, {"0"}},
      {"goo", 0, {{Goo, 0}}, {"0 jump"}},
      {"a bar", 0, {{Bar, 0}}, {"0 slide", "0 jump"}},
      {"a wall", 0, {{Wall, 0}}, {"-1", "1"}},
      {"a wall at the edge", 3, {{Wall, 3}}, {"2"}},
      {"walls up to the edge", -3, {{Wall, -3}, {Wall, -2}}, {"-3 jump"}},
      {"a hole beside the wall", 0, {{Wall, 0}, {Pit, 1, 10, 6}}, {"-1"}},
      {"a window before a free lane", 0, {{Wall, 0}, {Window, 1}}, {"1"}},
      {"a ramp before a window", 0, {{Wall, 0}, {Window, 1}, {Slope, -1}}, {"-1"}},
      {"a trampoline before a ramp", 0, {{Wall, 0}, {Pad, 1}, {Slope, -1}}, {"1"}},
      {"a short hole", 0, {{Pit, 0, 10, 4.5f}, {Slope, 1}}, {"0 jump"}},
      {"a longer hole", 0, {{Pit, 0, 10, 4.6f}, {Slope, 1}}, {"1"}},
      {"a wall along the hole", 0, {{Pit, 0, 10, 18}, {SideWall, -1, -2, 30}}, {"-1 wall"}},
      {"a hole across the road", 0, {{Pit, -1, 10, 6}, {Pit, 0, 10, 6}, {Pit, 1, 10, 6}}, {"0 jump"}},
  };
  for (const auto& [what, lane, pieces, choices] : cases) {
    // Placed anew for each case, as the lanes differ and the bot has to stand at z 0 before the
    // pieces at 10.
    place(*bot(0).basicRunner, lane, 0);
    EXPECT_EQ(choicesAmong(pieces, [] { return bot(0).autopilotMachenics->FindSafeLane(); }), choices) << what;
  }

  place(*bot(0).basicRunner, 0, 0);
  // Without skill the bot stays in the lane of the wall. It also pauses its choices until 10.2,
  // just beyond the near face at 10.
  bot(0).skill = 0;
  EXPECT_THAT(
      choicesAmong({{Wall, 0}}, [] { return bot(0).autopilotMachenics->FindSafeLane(); }), testing::ElementsAre("0"));
  EXPECT_FLOAT_EQ(bot(0).pausedUntilWorldZ, 10.2f);
}

TEST_F(Bots, AboveAHoleSteerToGroundOrJumpAgain) {
  using enum Piece::Kind;
  // At z 5 and a height of 2 the runner is in the air over holes that reach from 0 to 24.
  place(*bot(0).basicRunner, 0, 5, 2);
  const auto choose = [] {
    LaneState straight(Empty, 0);
    // InAirControl changes the state it is given: it starts as a plain run in lane 0 and may come
    // back with another lane or a jump.
    BotLaneProbes(bot(0)).InAirControl(straight);
    return straight;
  };
  using testing::ElementsAre;
  EXPECT_THAT(choicesAmong({{Pit, 0, 0, 24}, {Pit, 1, 0, 24}}, choose), ElementsAre("-1"));
  EXPECT_THAT(choicesAmong({{Pit, 0, 0, 24}}, choose), ElementsAre("-1", "1"));
  // With no ground in the lanes beside it, another jump is what remains.
  EXPECT_THAT(choicesAmong({{Pit, -1, 0, 24}, {Pit, 0, 0, 24}, {Pit, 1, 0, 24}}, choose), ElementsAre("0 jump"));
}

TEST_F(Bots, JumpInEveryLane) {
  for (std::int32_t lane = -3; lane <= 3; ++lane) {
    // Lanes -3 to 3 become the bots 0 to 6, one for each lane.
    place(*bot(lane + 3).basicRunner, lane, 0);
    build({Piece::Hurdle, lane, 20, 0.5f});
  }
  std::set<std::int32_t> jumpedIn;
  world.until(
      [&] {
        for (const auto& driver : race().autopilotControllers)
          if (driver->basicRunner->IsIn(MOVEMENTSTATE::Jumping)) jumpedIn.insert(driver->basicRunner->CurrentLane);
        // The condition is never met on purpose, so the world runs for the full second and each
        // check can note more jumps.
        return false;
      },
      1);
  EXPECT_EQ(jumpedIn.size(), 7u);
}

// A rule that has begun stays in force until its own end, even if another one would fit better by
// then. CheckSkill is called directly, and the world does not run in between.
TEST_F(Bots, KeepNearThePlayerByOneRuleAtATime) {
  using enum BotConfigAsset::BotSkill;
  BotMovement& brain = *bot(0).autopilotMachenics;
  BasicRunnerController& runner = *bot(0).basicRunner;
  brain.configGroup.InFrontConfigs = {{BoostUntilDistance, 50, 0.5f, 5}, {BoostUntilDistance, 20, 0.8f, 5}};
  brain.configGroup.BehindConfigs = {{Teleport, 30, 10}, {BoostInSeconds, 20, 1.3f, 2.5f * GameWorld::frameTime}};
  place(player(), 0, 0);
  // A lead of 20 is not yet beyond 20. At 25 the factor 0.8 begins and holds at 60, until a lead
  // of 4 is below the 5 that ends it; the next 60 then gets 0.5. The boost of 2.5 frames begins at
  // -25, lasts for two more calls and is over at the fourth.
  const std::pair<float, float> boostsAt[] = {
      {20, 1}, {25, 0.8f}, {60, 0.8f}, {4, 1}, {60, 0.5f}, {0, 1}, {-25, 1.3f}, {-40, 1.3f}, {0, 1.3f}, {-40, 1}};
  for (const auto& [lead, boost] : boostsAt) {
    place(runner, 0, lead);
    brain.CheckSkill();
    EXPECT_EQ(runner.SpeedBoostModifier, boost) << lead;
    EXPECT_EQ(runner.Position().z, lead);
  }
  // The teleport had to wait for the end of the boost. One more call at -40 carries it out and
  // puts the runner 10 behind the player.
  brain.CheckSkill();
  EXPECT_EQ(runner.Position().z, -10);
}

TEST_F(Bots, StopBoostingBesideThePlayer) {
  AutopilotController& driver = bot(0);
  driver.behavior = {.SequenceBoostInSec = 9, .PreventBoostWide = 1, .PreventBoostFar = 6};
  // Makes the boost due at once, against the infinite wait from SetUp.
  driver.nextBoost = 0;
  place(player(), 0, 0);
  place(*driver.basicRunner, 1, 0);
  world.seconds(0.5f);
  EXPECT_NEAR(driver.basicRunner->SpeedBoostModifier, 1.5f, 0.05f);
  // Moves the runner from the next lane into the player's own, at the same z, where boosting is
  // prevented.
  place(*driver.basicRunner, 0, player().Position().z);
  world.frames();
  EXPECT_EQ(driver.basicRunner->SpeedBoostModifier, 1);
  // The wait starts again at its full length of 9 instead of resuming the boost as soon as the two
  // are apart.
  EXPECT_EQ(driver.nextBoost, 9);
}

TEST_F(Bots, WaitForTrackThatIsNotBuiltYet) {
  BasicRunnerController& runner = *bot(0).basicRunner;
  player().isHaltAllMovement = true;
  const float end = level().LastActiveBlockPosZ();
  // There is no track 100 beyond the last active block, so the runner has to stay within 1 of this
  // place.
  place(runner, 0, end + 100);
  world.seconds(0.5f);
  EXPECT_NEAR(runner.Position().z, end + 100, 1);
  // Back on built track it must run again, which shows that the wait does not outlast its cause.
  place(runner, 0, 0);
  world.seconds(0.5f);
  EXPECT_GT(runner.Position().z, 5);
}

TEST_F(Bots, ClimbOnWhereTheyWaitedForTheTrack) {
  AutopilotController& driver = bot(0);
  BasicRunnerController& runner = *driver.basicRunner;
  driver.skill = 0;
  player().isHaltAllMovement = true;
  // The runner begins to wait about 20 before the end of the active track. The face lies 1.2
  // further, so it is already on the wall when the wait begins.
  const float lastFreeZ = level().LastActiveBlockPosZ() - 20, face = lastFreeZ + 1.2f;
  const auto tower = build({Piece::Wall, 0, face, 6})->getComponent<engine::BoxCollider>();
  // Makes the wall 40 high, so the climb cannot be over when the height is checked against 15.
  // Half of the depth of 6 keeps the near face in its place.
  tower->setCenter({0, 20, 3});
  tower->setSize({2.7f, 40, 6});
  place(runner, 0, lastFreeZ - 0.1f);
  world.application.setFixedFrameTime(0.05f);
  ASSERT_TRUE(world.until([&] { return runner.Position().y > 1; }, 2));
  ASSERT_TRUE(driver.isBlocked(AutopilotController::WaitForBlockActive));

  // Lets the level catch up with the player, which ends the wait while the runner is still on the
  // wall.
  level().CheckPlayerPosition();
  ASSERT_TRUE(world.until([&] { return !driver.isBlocked(AutopilotController::WaitForBlockActive); }, 1));
  world.frames(30);
  EXPECT_TRUE(runner.IsIn(MOVEMENTSTATE::WallClimb));
  EXPECT_GT(runner.Position().y, 15);
  // Long frames must not carry the runner through the face when it moves on after the wait.
  EXPECT_LT(runner.Position().z, face);
}

// A bot falls into a hole at the end of the built track, so it waits for the track while its drone lifts it.
TEST_F(Bots, GoOnAfterTheirDroneLiftedThemOutOfAHoleDuringAWait) {
  // True if the runner is being lifted and waits for the track at the same moment. The hole begins
  // 1.2 ahead of the runner.
  const auto fallAtTheEndOfTheTrack = [this](AutopilotController& driver, std::int32_t lane) {
    driver.skill = 0;  // it does not notice the hole
    const float lastFreeZ = level().LastActiveBlockPosZ() - 20;
    build({Piece::Pit, lane, lastFreeZ - 0.8f, 8});
    place(*driver.basicRunner, lane, lastFreeZ - 2);
    return world.until([&] { return driver.basicRunner->IsIn(MOVEMENTSTATE::Lifting); }, 5) &&
           driver.isBlocked(AutopilotController::WaitForBlockActive);
  };
  player().isHaltAllMovement = true;

  // The wait ends in the frame in which the runner gets the control of the ride. It has to cross the rest of a hole.
  BasicRunnerController& early = *bot(0).basicRunner;
  ASSERT_TRUE(fallAtTheEndOfTheTrack(bot(0), 0));
  ASSERT_TRUE(world.until([&] { return early.Position().y > -5; }, 5));
  for (const std::int32_t lane : {-1, 0, 1}) build({Piece::Pit, lane, 0, 20});
  // Keeps the height reached so far and changes just the place, so the ride goes on above the new
  // hole. From z 5 the runner still has 15 to cross, and 25 is well beyond the edge at 20.
  place(early, 0, 5, early.Position().y);
  EXPECT_TRUE(world.until([&] { return early.Position().z > 25; }, 10)) << early.Position().z;

  // The drone has already let go of the runner when the wait ends.
  BasicRunnerController& late = *bot(1).basicRunner;
  // Lane 2 is outside the three holes built above, so this runner finds ground when it is moved to
  // z 5.
  ASSERT_TRUE(fallAtTheEndOfTheTrack(bot(1), 2));
  ASSERT_TRUE(world.until([&] { return late.IsIn(MOVEMENTSTATE::Dropping); }, 5));
  place(late, 2, 5, late.Position().y);
  EXPECT_TRUE(world.until([&] { return late.IsIn(MOVEMENTSTATE::Running); }, 3)) << late.Position().y;
}

// BOT_SEEDS=20 makes it a sweep, whose medians tell what a skill is worth.
TEST_F(RaceWorld, EveryBotReachesTheGoalByItself) {
  constexpr float beforeTheLine = 790;
  std::map<std::int32_t, std::vector<float>> secondsBySkill;
  for (int seed = 1; seed <= countFrom("BOT_SEEDS", 1); ++seed)
    for (const std::int32_t number : {1, 6, 7, 8}) {
      // The round changes with race and seed: for seed 1 the races 1, 6, 7 and 8 get the rounds 3,
      // 2, 3 and 1.
      ASSERT_TRUE(
          director.start({.race = number, .round = 1 + (number + seed) % 3, .seed = static_cast<std::uint32_t>(seed)}));
      RaceDirector::startAutopilot();
      // A copy, so that bots can be taken out when they arrive without changing the list of the
      // race.
      auto running = race().autopilotControllers;
      for (float seconds = 0; seconds < 70 && !running.empty(); seconds += GameWorld::frameTime) {
        // Holds the player short of the goal while the bots finish, so that its arrival does not
        // come before theirs.
        player().isHaltAllMovement = player().Position().z > beforeTheLine;
        world.frames();
        std::erase_if(running, [&](const auto& driver) {
          // Groups the skills by tens, so 87 counts as 80.
          if (driver->basicRunner->goalReached) secondsBySkill[driver->skill / 10 * 10].push_back(seconds);
          return driver->basicRunner->goalReached;
        });
      }
      for (const auto& driver : running)
        ADD_FAILURE() << "race " << number << " seed " << seed << ": skill " << driver->skill << " is at z "
                      << driver->basicRunner->Position().z;
    }
  for (auto& [skill, seconds] : secondsBySkill) {
    // Both figures below need the order: the middle entry is the median, the upper one of the two
    // for an even count, and the last is the slowest.
    std::ranges::sort(seconds);
    std::cout << "skill from " << skill << ": median " << seconds[seconds.size() / 2] << " s, slowest "
              << seconds.back() << " s\n";
  }
}

// --- scan mode

TEST(BotScanMode, ScoresALane) {
  const auto points = [](std::int32_t flags, float frontZ = 10) {
    LaneState state(flags);
    state.obstacleFrontZ = frontZ;
    return BotScanMode::CalculatePointsForLane(state, {});
  };
  EXPECT_EQ(points(0), -100);
  EXPECT_EQ(points(Empty), 20);
  // OutOfBounds decides alone: the other two flags do not change the -10000.
  EXPECT_EQ(points(OutOfBounds | Jump | OnHighGround), -10000);
  EXPECT_EQ(points(Hole), -10);
  EXPECT_EQ(points(Hole | Jump, -1), -40);
}

TEST_F(Bots, InScanModeAvoidHolesAndTakeTrampolines) {
  using enum Piece::Kind;
  using testing::ElementsAre;
  AutopilotController& driver = inScanMode(bot(0), AutopilotSkillLevel::Max);
  driver.alwaysPreferTrampoline = true;
  // Reads the skill level at each call, so the change to OnlyRandom below takes effect without a
  // new lambda.
  const auto choose = [&] { return driver.scanMode->GetSafeLane(0, 12, driver.skillLevel); };
  place(*driver.basicRunner, 0, 0);
  EXPECT_THAT(choicesAmong({}, choose), ElementsAre("0"));
  EXPECT_THAT(choicesAmong({{Pit, 0}}, choose), ElementsAre("-1", "1"));
  EXPECT_THAT(choicesAmong({{Pit, 0}, {Pit, -1}}, choose), ElementsAre("1"));
  // When all three lanes have a hole no change of lane helps, and the bot stays where it is.
  EXPECT_THAT(choicesAmong({{Pit, 0}, {Pit, -1}, {Pit, 1}}, choose), ElementsAre("0"));
  EXPECT_THAT(choicesAmong({{Pad, -1}}, choose), ElementsAre("-1"));
  driver.skillLevel = AutopilotSkillLevel::OnlyRandom;
  EXPECT_THAT(choicesAmong({}, choose), ElementsAre("-1", "0", "0 jump", "0 slide", "1"));
}

TEST_F(Bots, InScanModeRunFollowTheirPersonalityAndPlayGestures) {
  using Asset = BotPersonalityAsset;
  // At -15 both conditions hold, as it is more than 10 and more than 1 behind. The first one acts,
  // and the skill level that the second would set stays at Max.
  inScanMode(bot(0), AutopilotSkillLevel::Max).personality = {.weight = 1,
      .speedCurve = engine::Curve::constant(1),
      .behaviour = {{Asset::ConditionType::BehindPlayer, 10, Asset::ActionType::MoveToPlayerZ, -2},
          {Asset::ConditionType::BehindPlayer, 1, Asset::ActionType::SetBotSkillLevel, 0}}};
  place(*bot(0).basicRunner, 0, -15);
  world.frames();
  EXPECT_NEAR(bot(0).basicRunner->Position().z, player().Position().z - 2, 1);
  EXPECT_EQ(bot(0).skillLevel, AutopilotSkillLevel::Max);

  inScanMode(bot(1), AutopilotSkillLevel::Max).useSequences = true;
  // Random actions at a low level leave no sequences behind, though both bots are told to use
  // them.
  inScanMode(bot(2), AutopilotSkillLevel::Low).useSequences = bot(2).randomizeActions = true;
  RaceDirector::startAutopilot();
  world.seconds(8);
  EXPECT_FALSE(bot(1).scanMode->actionSequences.empty());
  EXPECT_TRUE(bot(2).scanMode->actionSequences.empty());
  for (const int index : {0, 1, 2}) EXPECT_GT(bot(index).basicRunner->Position().z, 30) << index;
}

TEST_F(Bots, InScanModeKeepTheHundredBestSequences) {
  BotScanMode& scanner = *inScanMode(bot(0), AutopilotSkillLevel::Max).scanMode;
  const auto add = [&](float score) { scanner.AddNewActionSequence({.score = score, .autopilotActions = {}}); };
  for (int score = 1; score <= 100; ++score) add(score);
  // Of these, 50.5 alone gets in and pushes out the 1. The first two are below the worst kept
  // score, and a second 100 would have pushed out the 2 as well.
  for (const float score : {0.5f, -1.0f, 100.0f, 50.5f}) add(score);
  ASSERT_EQ(scanner.actionSequences.size(), 100u);
  // The scores fall from the front: 100 to 51 fill the places 0 to 49.
  EXPECT_EQ(scanner.actionSequences[50].score, 50.5f);
  EXPECT_EQ(scanner.actionSequences.back().score, 2);
}

TEST_F(Bots, AChaseObjectKeepsItsDistanceAndDoesOneThingAtATime) {
  const auto objects = race().SpawnAutopilotBots(2, false, false, false, 0, false);
  objects[0]->setActive(false);  // it would run on and touch an obstacle, which is an error
  MissionObject& chased = *objects[1]->getComponent<MissionObject>();
  objects[1]->getComponent<AutopilotController>()->onlyFollowTriggers = true;
  player().isHaltAllMovement = true;
  chased.useDistFromPlayer = true;
  chased.SetDistToplayer(8);
  world.seconds(0.5f);
  // Lanes are 3 apart, so -6 is lane -2.
  EXPECT_EQ(chased.transform().position(), Vector3(-6, 0, player().Position().z + 8));

  chased.ChangeLane(-1);
  chased.Jump();
  chased.Slide();
  // A slide is refused during a jump, and below a jump is refused during a slide. The change of
  // lane runs along with the jump.
  EXPECT_FALSE(chased.SlideInProgress);
  world.seconds(0.55f);
  EXPECT_NEAR(chased.transform().position().y, 1.27f * player().Settings->JumpHeight, 0.2f);
  world.seconds(0.7f);
  EXPECT_EQ(chased.transform().position().xy(), engine::Vector2(-3, 0));
  EXPECT_EQ(chased.currentLane, -1);

  chased.Slide();
  chased.Jump();
  world.frames(3);
  EXPECT_FALSE(chased.JumpInProgress);
  // The colliders swap for the slide and have to swap back after it, or the object would stay low.
  EXPECT_TRUE(chased.SlideCollider->enabled() && !chased.StandCollider->enabled());
  world.seconds(0.5f);
  EXPECT_TRUE(chased.StandCollider->enabled() && !chased.isReached);
}
