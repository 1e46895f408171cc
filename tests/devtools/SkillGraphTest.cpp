/*
 * Runs small graphs of skills through a SkillExecuter and compares what happened with a written
 * trace. Helpers turn short words into probe skills, lists of skills into groups, and groups into
 * an item. The fixture starts the item, steps the world until nothing is active and returns the
 * trace. Probes write to one file-wide string, which start() empties, while a log hook gathers
 * messages other than plain information. The last test leaves the fixture aside and plays an
 * authored item in a menu world.
 */
#include "engine/base/Registration.hpp"
#include "engine/scene/Scenes.hpp"
#include "game/devtools/skills/ItemAssetActivations.hpp"
#include "game/devtools/skills/SkillExecuter.hpp"
#include "game/devtools/skills/SkillGroupActivation.hpp"
#include "game/devtools/skills/catalogue/AutomationSkills.hpp"
#include "game/devtools/skills/catalogue/FlowSkills.hpp"
#include "game/devtools/skills/catalogue/GameSkills.hpp"
#include "game/devtools/skills/catalogue/InstanceSkills.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "tests/support/MenuWorld.hpp"
#include "tests/support/TestWorld.hpp"

#include <gmock/gmock.h>

#include <sstream>

namespace Quennet::Skills {
namespace {

using engine::Asset;
using engine::createAsset;
using engine::Vector3;
using testing::ElementsAre;
using testing::HasSubstr;
using Mode = BaseSkill::ExecutionModeType;
using Skills = std::vector<Asset<BaseSkill>>;

// File-wide because a probe is an asset without a link to the fixture. "a|aA" reads: executed at
// the start, executed again in the next frame and ended there.
std::string trace;

// Writes its letter whenever it is executed, and its capital at its end.
struct Probe : BaseSkill {
  // The count sits in the record of one activation, not in the probe, since two runs of a group
  // share the probe and must count apart.
  struct Record : SkillActivationBase {
    int executions = 0;
  };
  char letter = 'a';
  int executions = 1;
  bool terminates = false, provides = false;

  // A source ends with its group: "a1p b2" gives "ab|bBA", with A after B although a was done at
  // the start.
  SkillData SkillDataProvided() const override { return provides ? SkillData::Source : SkillData::None; }
  std::unique_ptr<SkillActivationBase> CreateActivation(SkillGroupActivation&, int) override {
    return std::make_unique<Record>();
  }
  SkillStatus DoExecution(SkillGroupActivation& group, int index) override {
    trace += letter;
    // Counted before it is compared, so 1 is done in the first call and 3 yields twice.
    if (++group.recordOf<Record>(index)->executions < executions) return SkillStatus::YieldFrame;
    return terminates ? SkillStatus::Terminate : SkillStatus::Done;
  }
  // Also comes for skills that never ran when their group is terminated or killed, so a capital
  // may stand without its small letter.
  void SkillExecutionEnded(SkillGroupActivation&, int) override { trace += static_cast<char>(std::toupper(letter)); }
};
ASSET(Probe, BaseSkill);

// Wears an object for three frames.
struct PowerUp : GameSkill {
  SkillStatus DoExecution(SkillGroupActivation& group, int index) override {
    // Kept in the activation's record, so the first execution makes the object and the later ones
    // find it again.
    engine::Ref<engine::Transform>& worn = group.recordOf<SkillActivation>(index)->Instance;
    if (!worn) worn = engine::SceneObject::create("Aura")->transform();
    IsSkillActive = true;
    // Elapsed lives in the skill itself and is not set back here, so a run relies on finding it at
    // zero. It becomes 1, 2 and 3, and the third call ends the skill two frames after its start.
    return ++Elapsed < 3 ? SkillStatus::YieldFrame : SkillStatus::Done;
  }
};
ASSET(PowerUp, GameSkill);

// "a2b+": the letter, its executions, then b blocks, + is chained to the next, * holds until all are activated,
// x is disabled, t terminates, p provides data.
Skills probes(const std::string& words) {
  Skills skills;
  std::istringstream input(words);
  for (std::string word; input >> word;) {
    // Searches behind the letter and the digit, so a probe named b is not taken for a blocking
    // one.
    const auto has = [&](char sign) { return word.find(sign, 2) != word.npos; };
    const auto probe = createAsset<Probe>();
    probe->letter = word[0];
    probe->executions = word[1] - '0';
    // Relies on the modes being flags of 1, 2 and 4: "b+" gives 1 | 2 = 3 and "+*" gives 2 | 4 =
    // 6.
    probe->executionMode = static_cast<Mode>(has('b') | has('+') << 1 | has('*') << 2);
    probe->Enabled = !has('x');
    probe->terminates = has('t');
    probe->provides = has('p');
    skills.push_back(probe);
  }
  return skills;
}

// The skill type cannot be deduced from a lambda, so callers name it. The set-up sees that
// concrete type before the result goes on as a BaseSkill.
template <class Skill> Asset<BaseSkill> skill(const std::function<void(Skill&)>& setUp = {}) {
  const auto made = createAsset<Skill>();
  if (setUp) setUp(*made);
  return made;
}

// Takes the first list by value, so named lists stay as they are for the next item. The copies
// still share their assets, and one asset may stand twice in a group.
Skills operator+(Skills first, const Skills& second) {
  first.insert(first.end(), second.begin(), second.end());
  return first;
}

// Only the first group starts by itself.
Asset<ItemAsset> itemWith(const std::vector<Skills>& groups) {
  const auto item = createAsset<ItemAsset>();
  // Messages name a skill by item, group and place, as in "Item[0][1]", so the error tests depend
  // on this name.
  item->setName("Item");
  for (const Skills& skills : groups) item->SkillGroups.push_back({.Skills = skills});
  // Needs at least one group.
  item->SkillGroups[0].Action = ITEMACTION::OnActivate;
  return item;
}

class SkillGraph : public testing::Test {
protected:
  SkillGraph() {
    engine::setLogHook([this](std::string_view text, std::string_view, engine::LogType type) {
      if (type != engine::LogType::Info) errors.emplace_back(text);
    });
  }
  // The hook holds this fixture's address, so it has to go before the members do.
  ~SkillGraph() override { engine::setLogHook({}); }

  SkillExecuter::ItemPtr start(const Asset<ItemAsset>& item) {
    trace.clear();
    // The first executions happen within this call, so "a1 b1" is over before any bar is written.
    return executer->ActivateNewItemAssetSkills(item, ITEMACTION::OnActivate, place, {}, SkillData::ActivationPosition);
  }
  void frame() {
    // Written first, so that what the update does counts to the new frame.
    trace += '|';
    MainBase::FirstUpdate();
    world.frames();
  }
  // What happens up to its end, with a bar between the frames.
  std::string finish() {
    // The limit makes a graph that never ends fail the check below instead of hanging the run.
    for (int i = 0; i < 30 && !executer->itemAssetActivations.empty(); ++i) frame();
    EXPECT_TRUE(executer->itemAssetActivations.empty());
    // Cuts the bars behind the last letter. Without any letter find_last_not_of gives npos, and
    // npos + 1 wraps to 0, which leaves an empty string.
    return trace.substr(0, trace.find_last_not_of('|') + 1);
  }
  std::string run(const Asset<ItemAsset>& item) { return start(item), finish(); }

  std::vector<std::string> errors;
  TestWorld world;
  // The comma lets the world run a frame before the executer is made, so world has to stay
  // declared above.
  engine::Ref<SkillExecuter> executer =
      (world.frames(), engine::SceneObject::create("Skills")->addComponent<SkillExecuter>());
  std::shared_ptr<SkillActivationInstancePosition> place = std::make_shared<SkillActivationInstancePosition>();
};

TEST_F(SkillGraph, WalksGroupsAndChains) {
  // In "a3 b2b c1" a and b run at the start and c waits behind b; in the next frame b is done and
  // c follows at once, while a goes on: "ab|abBcC|aA". In "a1+ b3b+ c1 d2" the block holds just
  // the chain of a, b and c, and d joins a frame later.
  const struct {
    const char *what, *skills, *trace;
  } cases[] = {
      {"no skills", "", ""},
      {"done at once", "a1 b1", "aAbB"},
      {"side by side", "a3 b2", "ab|abB|aA"},
      {"one blocks", "a2b b1", "a|aAbB"},
      {"what runs before a block goes on", "a3 b2b c1", "ab|abBcC|aA"},
      {"data stays until the group ends", "a1p b2", "ab|bBA"},
      {"a disabled one", "a1x b1", "bB"},
      {"a disabled head skips its chain", "a1x+ b1+ c1 d1", "dD"},
      {"also right behind another chain", "a1+ b1 c1x+ d1 e1", "aAbBeE"},
      {"a disabled member only itself", "a1+ b1x+ c1", "aAcC"},
      {"a blocking head holds the group", "a3b+ b1 c1", "a|a|aAbBcC"},
      {"a blocking member only its chain", "a1+ b3b+ c1 d2", "aAb|bd|bBcCdD"},
      {"unless the head asks for more", "a1+* b3b+ c1 d1", "aAb|b|bBcCdD"},
      {"such a head waits one frame", "a3+* b1 c1", "a|abBcC|aA"},
      {"a chain that the group ends in", "a2b+ b2+", "a|aAb|bB"},
      {"terminated at the start", "a3 b1t c1", "abBAC"},
      {"terminated later", "a3 b2tb c1", "ab|abBAC"},
      {"terminated by a new member", "a2b+ b1t c1", "a|aAbBC"},
  };
  // On termination the skill that caused it ends first, then the others in their order, even c
  // that never ran: "abBAC". One that has already ended is not ended again, so "a|aAbBC" has a
  // single A.
  for (const auto& test : cases) EXPECT_EQ(run(itemWith({probes(test.skills)})), test.trace) << test.what;
  EXPECT_THAT(errors, ElementsAre());
}

TEST_F(SkillGraph, StartsOtherGroups) {
  using Starter = ActivateSkillGroupSkill;
  // With blocking between the runs, the starter sees the end of a run a frame later, hence the bar
  // before the next a and before z. Without it both runs start in the same frame.
  const struct {
    const char* what;
    std::function<void(Starter&)> setUp;
    const char* trace;
  } cases[] = {
      {"one after the other", [](Starter&) {}, "a|aAbB|a|aAbB|zZ"},
      {"all at once", [](Starter& s) { s.blockBetweenEach = false; }, "aazZ|aAbBaAbB"},
      {"and waits for them",
          [](Starter& s) { s.blockBetweenEach = false, s.executionMode = Mode::BlockExecution; },
          "aa|aAbBaAbB|zZ"},
      {"once a skill has started", [](Starter& s) { s.blockOnlyUntilIdStarted = 1; }, "aazZ|aAbBaAbB"},
      {"with a delay",
          [](Starter& s) {
            // A frame lasts 0.1 s, so 0.25 s are over in the third, where the second run starts.
            s.blockBetweenEach = false, s.delayBetweenActivations = 0.25f, s.executionMode = Mode::BlockExecution;
          },
          "a|aAbB||a|aAbB|zZ"},
  };
  for (const auto& test : cases) {
    const auto starter = skill<Starter>([&](Starter& s) {
      // Ids count from 1, so 2 is the item's second group.
      s.skillGroupId = 2, s.count = 2;
      test.setUp(s);
      // Comes after setUp, which may have cleared the flag.
      if (s.blockBetweenEach) s.executionMode = Mode::BlockExecution;
    });
    EXPECT_EQ(run(itemWith({Skills{starter} + probes("z1"), probes("a2b b1")})), test.trace) << test.what;
  }
}

TEST_F(SkillGraph, ACountFromAStatMayGrowAndFallBelowWhatWasStarted) {
  const auto item = itemWith(
      {{skill<ActivateSkillGroupSkill>([](auto& s) { s.skillGroupId = 2, s.getCountFromStat = STATTYPE::Speed; })},
          probes("a2")});
  // A value of 2.5 makes two runs.
  item->stats = {{STATTYPE::Speed, {2.5f}}};
  EXPECT_EQ(run(item), "a|aA|a|aA");
  start(item);
  // Lowered after the first run has begun: that run still goes to its end, but no second one
  // follows.
  item->stats[0].value.runtimeValueFlat = -9;
  EXPECT_EQ(finish(), "a|aA");
}

TEST_F(SkillGraph, ASecondStartRunsBesideTheFirstOrRestartsIt) {
  const auto item = itemWith({probes("a1 b3")});
  start(item)->AddSkillGroupExecution(0, 0);
  EXPECT_EQ(finish(), "aAbaAb|bb|bBbB");
  // The restart now goes on with the same record: b has run once, runs again at once and is done
  // in the next frame as its third execution.
  item->SkillGroups[0].skillGroupFlags = SkillGroup::SkillGroupFlags::KeepEarlierSkillGroupActivation;
  start(item)->AddSkillGroupExecution(0, 0);
  EXPECT_EQ(finish(), "aAbaAb|bB");
}

TEST_F(SkillGraph, SkipsEndsTerminatesAndWaits) {
  const BaseSkill::ConditionalCheck always{BaseSkill::ConditionalCheck::CompareFunction::Always};
  const Skills skipTwo{skill<SkipNextSkillsSkill>([&](auto& s) { s.conditionalCheck = always, s.countToSkip = 2; })};
  // Counted from the skill's own place, so -1 is the one right before it.
  const Skills endLast{skill<EndSkillExecutionSkill>(
      [&](auto& s) { s.conditionalCheck = always, s.indexIsRelative = true, s.targetSkillIndex = -1; })};
  const Skills terminate{skill<TerminateSkillGroupSkill>([&](auto& s) { s.conditionalCheck = always; })};
  const Skills wait{skill<WaitSkill>([](auto& s) { s.Duration = 0.25f, s.executionMode = Mode::BlockExecution; })};
  const Skills twice{
      skill<ActivateItem>([](auto& s) { s.itemAsset = itemWith({probes("a2")}), s.countActivations = 2; })};

  // The first skip passes over a and b. The second asks for two but has one left, and going past
  // the last skill simply ends the group.
  EXPECT_EQ(run(itemWith({skipTwo + probes("a1 b1 c1") + skipTwo + probes("d1")})), "cC");
  // The ended a is not executed in the next frame, though its capital comes after b's.
  EXPECT_EQ(run(itemWith({probes("a9") + endLast + probes("b2")})), "ab|bBA");
  // Left alone, a would hold its data to the end of the group; here it ends before b starts.
  EXPECT_EQ(run(itemWith({probes("a1p") + endLast + probes("b1")})), "aAbB");
  EXPECT_EQ(run(itemWith({probes("a9") + wait + terminate})), "a|a|a|aA");
  // A check left at its default does not fire, so a still runs.
  EXPECT_EQ(run(itemWith({Skills{skill<TerminateSkillGroupSkill>()} + probes("a1")})), "aA");
  // The second activation starts in the frame in which the first ends.
  EXPECT_EQ(run(itemWith({twice})), "a|aAa|aA");
  EXPECT_THAT(errors, ElementsAre());
}

TEST_F(SkillGraph, SkillsThatAreSwitchedOffForTheOwnerAreSkipped) {
  const auto item = itemWith({probes("a1 b1")});
  item->SkillGroups[0].Skills[1]->skillType = SKILLTYPE::Magnet;
  // The mask names the types that are on: b is a magnet and runs, while a is passed over without
  // even an end.
  executer->ActivateNewItemAssetSkills(item, ITEMACTION::OnActivate, {}, 1 << engine::toInt(SKILLTYPE::Magnet));
  EXPECT_EQ(finish(), "bB");
}

TEST_F(SkillGraph, BadGraphsAreReportedAndEnd) {
  const auto starting = [](int id) { return skill<ActivateSkillGroupSkill>([=](auto& s) { s.skillGroupId = id; }); };
  // Ids start at 1, so 0 is refused and 7 becomes index 6. A group that starts itself without
  // waiting is stopped with a message.
  const std::pair<Asset<BaseSkill>, const char*> cases[] = {
      {starting(0), "Item[0][0]_ skillGroupId 0"},
      {starting(7), "skillGroupIndex oob 6"},
      {skill<ActivateSkillGroupSkill>([](auto& s) { s.skillGroupId = 1, s.blockBetweenEach = false; }), "endless loop"},
      {skill<EndSkillExecutionSkill>([](auto& s) { s.targetSkillIndex = 5; }), " targetIndex oob 5"},
      {skill<MoveInstanceSkill>(), " no data found for ActivationPosition, Instance"},
      {skill<CopyActivationPositionSkill>([](auto& s) { s.findSourceFromCaller = true; }), "No caller group"},
      {skill<ActivateItem>(), "No item asset"},
      {skill<AutomationClickUiElementSkill>(), "automation not enabled"},
      {skill<AutomationReportDone>(), "Error: Automation not enabled"},
  };
  for (const auto& [bad, error] : cases) {
    errors.clear();
    run(itemWith({{bad}}));
    // Exactly one message per graph; run() has also checked that the graph ended in spite of it.
    EXPECT_THAT(errors, ElementsAre(HasSubstr(error)));
  }
}

TEST_F(SkillGraph, AKillIsSilentButWhatAPersistentExecuterLeavesBehindIsNot) {
  executer->isPersistent = true;
  const auto item = itemWith({probes("a9b b1")});
  const auto killed = start(item);
  // Both skills get their end at once, b without having run.
  executer->KillAllSkills();
  EXPECT_EQ(trace, "aAB");
  EXPECT_TRUE(killed->IsDone());
  EXPECT_THAT(errors, ElementsAre());

  start(item);
  engine::destroyNow(executer->object());
  EXPECT_EQ(trace, "aAB");
  EXPECT_THAT(errors,
      ElementsAre(HasSubstr("Ongoing ItemAssetActivations 1 /Skills"),
          HasSubstr("Cleanup not done Item[0][0]"),
          HasSubstr("Cleanup not done Item[0][1]")));
}

TEST_F(SkillGraph, AStartedGroupTakesOverWhereTheCallersInstanceHasFlown) {
  const auto create = [](const char* name) {
    return skill<CreateInstanceSkill>([=](auto& s) { s.EffectTemplate = engine::SceneObject::create(name); });
  };
  // The turn runs before there is an instance, so it turns the place from which the shot is then
  // made, and the shot flies along x instead of z.
  const Skills caller{skill<RotateInstanceSkill>([](auto& s) {
                        s.rotateType = RotateInstanceSkill::RotateType::Linear, s.angle = 90, s.duration = 0.25f;
                        s.executionMode = Mode::BlockExecution;
                      }),
      create("Shot"),
      skill<MoveInstanceSkill>([](auto& s) { s.maxDistance = 2.5f, s.executionMode = Mode::BlockExecution; }),
      skill<ActivateSkillGroupSkill>([](auto& s) { s.skillGroupId = 2; })};
  // The wait keeps the group going, and with it the Splash, until the test has looked.
  const Skills called{
      skill<CopyActivationPositionSkill>([](auto& s) { s.findSourceFromCaller = s.provideCopy = true; }),
      create("Splash"),
      skill<WaitSkill>()};
  start(itemWith({caller, called}));
  for (int i = 0; i < 8; ++i) frame();
  // Searched below the executer, because the template of the same name stands in the scene too.
  const auto splash = executer->transform().find("Splash");
  ASSERT_TRUE(splash);
  // At 3 and not at 2.5, as the shot moves in whole frame steps and stops after the one that
  // passes its limit.
  EXPECT_LT(engine::distance(splash->position(), {3, 0, 0}), 1e-3f);
  EXPECT_LT(engine::distance(splash->forward(), Vector3::right), 1e-3f);
  finish();
  EXPECT_EQ(executer->transform().childCount(), 0);
  EXPECT_THAT(errors, ElementsAre());
}

TEST_F(SkillGraph, APowerUpLeavesNothingBehindHoweverItEnds) {
  const auto powerUp = createAsset<PowerUp>();
  powerUp->executionMode = Mode::BlockExecution;
  const Asset<ItemAsset> item = itemWith({Skills{powerUp} + probes("a1")});
  const auto isOver = [&] { return !powerUp->IsSkillActive && !engine::Scenes::findByName("Aura"); };
  // The power-up blocks, so a runs in the second frame, after the third execution.
  EXPECT_EQ(run(item), "||aA");
  EXPECT_TRUE(isOver());

  start(item);
  EXPECT_FALSE(isOver());
  // Takes effect in the next frame, where a then follows.
  powerUp->StopExecution();
  EXPECT_EQ(finish(), "|aA");
  EXPECT_TRUE(isOver());

  start(item);
  EXPECT_EQ(powerUp->Elapsed, 1) << "each run has the whole time";
  executer->KillAllSkills();
  frame();
  EXPECT_TRUE(isOver());

  // Terminated before the power-up runs, so its end has no Aura to remove.
  EXPECT_EQ(run(itemWith({probes("a1t") + Skills{powerUp}})), "aA") << "its end without a start";
  EXPECT_THAT(errors, ElementsAre());
}

TEST(AuthoredItem, ThrowsAFanOfBallsAndOneMoreEachTime) {
  MenuWorld world;
  const auto volley = ResLoad::LoadBundleAsset<ItemAsset>("XFiles/Items/Volley", ResLoad::AssetExtension);
  SkillExecuter& executer = *Main::instance->skillExecuter;
  const auto use = [&] {
    const auto hand = std::make_shared<SkillActivationInstancePosition>();
    hand->activationPos = {0, 1, 0};
    return executer.ActivateNewItemAssetSkills(volley, ITEMACTION::OnActivate, hand, {}, SkillData::ActivationPosition);
  };
  const auto balls = [&] {
    std::vector<Vector3> positions;
    // The sparks are children of the executer as well, so balls are picked by name.
    for (const engine::Transform* child : executer.transform().children())
      if (child->name() == "Volley ball") positions.push_back(child->position());
    return positions;
  };
  EXPECT_EQ(volley->TryGetStatFlatValue(STATTYPE::SkillActivationCount, 3), 5);

  const auto first = use();
  EXPECT_EQ(balls().size(), 1u);
  EXPECT_FALSE(executer.transform().find("sparks"));
  world.seconds(0.6f);
  EXPECT_TRUE(executer.transform().find("sparks"));
  ASSERT_EQ(balls().size(), 2u);
  // So many metres along z, turned about the vertical axis and raised to the height of the hand.
  const auto after = [](float metres, float degrees) {
    return Vector3(0, 1, 0) + engine::Quaternion::euler(0, degrees, 0) * Vector3(0, 0, metres);
  };
  // The second ball left later, so it is 2 m behind, and it is turned 10 degrees further.
  EXPECT_LT(engine::distance(balls()[0], after(6, 10)), 0.3f);
  EXPECT_LT(engine::distance(balls()[1], after(4, 20)), 0.3f);
  EXPECT_NEAR(executer.transform().find("Volley ball")->eulerAngles().z, 180, 0.1f);
  ASSERT_TRUE(world.until([&] { return first->IsDone(); }, 10));
  EXPECT_EQ(executer.transform().childCount(), 0);

  use();
  world.seconds(0.6f);
  // The same time gave two balls in the first use. Clearing the run values then has to remove them
  // in mid-flight.
  EXPECT_EQ(balls().size(), 3u);
  Main::instance->ClearRunValues();
  world.frames();
  EXPECT_EQ(executer.transform().childCount(), 0);
  EXPECT_THAT(world.errors(), ElementsAre());
}

}  // namespace
}  // namespace Quennet::Skills
