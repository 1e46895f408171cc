/*
 * Checks how the game's content gets from its archives into the registry, first with the real
 * content, then with a small archive packed by the test, and last with tuning assets made in code.
 * Resources sets up database, settings and main object; its steps have to run in order: start,
 * openArchives, load. PlantedArchive puts its own load queue in place and follows jobs until they
 * have made their copies. ConfigurationTest replaces the shipped tuning asset by newer copies or
 * test groups and checks that the shipped one can be had back unchanged.
 */
#include "game/framework/resources/ResLoad.hpp"
#include "game/presentation/audio/AudioBaseAsset.hpp"
#include "tests/support/ProgramFolder.hpp"

#include "engine/base/Registration.hpp"
#include "engine/content/Template.hpp"
#include "game/devtools/debug/AbTestOverrider.hpp"
#include "game/framework/config/ConfigAssetHandler.hpp"
#include "game/framework/config/DebugAsset.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/config/Settings.hpp"
#include "game/framework/core/ObjectPool.hpp"
#include "game/framework/resources/ResourceJobs.hpp"
#include "game/level/blocks/BlockGroupsAsset.hpp"
#include "game/level/objects/GlobalTypeInfoAsset.hpp"
#include "game/level/objects/LaneObjectInfoAsset.hpp"
#include "game/level/track/SiteTemplate.hpp"
#include "game/level/track/ThemeInfoAsset.hpp"
#include "game/meta/tables/DifficultyConfigAsset.hpp"
#include "game/opponents/bots/BotGroupsAsset.hpp"
#include "game/presentation/characters/CharacterInfoAsset.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "tests/support/StandIns.hpp"
#include "tests/support/TestContent.hpp"
#include "tests/support/TestDatabase.hpp"
#include "tests/support/TestMain.hpp"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {

using engine::SceneObject;
using testing::ElementsAre;
using BOOLEANFLAGS = GeneralConfigsAsset::BOOLEANFLAGS;
using FloatType = GeneralConfigsAsset::AB_TEST_VALUES_FLOAT;
using IntType = GeneralConfigsAsset::AB_TEST_VALUES_INT;

// The settings as the game has them, and the database.
class Resources : public TestDatabase {
public:
  Resources() : TestDatabase({.contentFolder = contentFolder(), .version = "1.2.3"}) {
    MainBase::quitting = false;
    TestMain::create()->makeErrorDialog();
    const auto object = SceneObject::create("Settings");
    // The object stays inactive until the component has its assets, so that Settings doesn't start
    // without them.
    object->setActive(false);
    const auto settings = object->addComponent<Settings>();
    settings->featuresAssetBase = engine::Builtin::load<FeatureOnOffAssetBase>("settings/Features");
    settings->generalAssetsSettings = engine::Builtin::load<GeneralAssetsSettings>("settings/GeneralAssetsSettings");
    settings->saveValueLimitsAsset = engine::Builtin::load<SaveValueLimitsAsset>("settings/SaveValueLimits");
    object->setActive(true);
  }

  bool openArchives() {
    const auto opening = engine::Scheduler::shared().start(ResLoadBase::LoadBuiltinAssetBundles());
    // The archives open over several frames. The limit turns an opening that hangs into a failed
    // test instead of an endless loop.
    for (int frame = 0; frame < 100 && opening.isRunning(); ++frame) world.frames();
    return ResLoadBase::asyncLoadQueue->myBundle && ResLoadBase::bundledScenes->myBundle;
  }
  // The first content load, with the registry that the game places in its scene.
  bool load() {
    // Needs openArchives() first, since the registry itself lies in the archive.
    const auto registry = ResLoadBase::asyncLoadQueue->myBundle->load<engine::Template>(
        "Assets/Project_Assets/BundleResources/Templates/General/ResLoad.template");
    engine::instantiate(registry->root());
    for (int frame = 0; frame < 300 && !ResLoad::instance->FirstLoadDone; ++frame) {
      world.frames();
      // The late step is called by hand after each frame, as the queue starts its waiting loads
      // there.
      ResLoad::instance->EndOfFrameStep();
    }
    return ResLoad::instance->FirstLoadDone;
  }
  // The first lines of the errors since the last call.
  std::vector<std::string> newErrors() {
    // Takes the errors out, so the next call sees only newer ones.
    std::vector<std::string> texts = std::exchange(errors, {});
    // Without a line break find() gives the largest possible number, and the minimum leaves the
    // text whole.
    for (std::string& text : texts) text.resize(std::min(text.size(), text.find('\n')));
    return texts;
  }
  std::string seedVersion() const {
    return SettingsBase::_instance->GetSettingDevice(Quennet::Database::KeyValueDevice::GhostDataSeedVersion);
  }
};

TEST(FirstContentLoad, FindsAllThatItAsksFor) {
  Resources resources;
  ASSERT_TRUE(resources.start() && resources.openArchives() && resources.load());
  EXPECT_THAT(resources.newErrors(), ElementsAre());
  const ResLoad& loaded = *ResLoad::instance;
  // Begins at 1 because the first value of Site has no template.
  for (int site = 1; site < engine::toInt(Site::COUNT); ++site) {
    ASSERT_TRUE(loaded.SiteTemplates[site]) << site;
    EXPECT_EQ(loaded.SiteTemplates[site]->site, static_cast<Site>(site));
  }
  EXPECT_TRUE(loaded.BlockGroups && loaded.BotGroups && loaded.BotBehaviors);
  EXPECT_EQ(resources.seedVersion(), "1");
  for (const AudioEffectClips clip : loaded.audioBase->effectClips) EXPECT_TRUE(loaded.getAudioEffectClip(clip));
  EXPECT_TRUE(ResLoad::GetLoadedImage("YellowIndicator"));

  // Tables that are indexed without a question.
  EXPECT_EQ(loaded.globalTypeInfoAsset->infos.size(), 177u);
  // A type is used as the index of its entry, so entry i has to describe type i. One entry missing
  // or out of place would shift all behind it.
  for (std::size_t i = 0; i < 177; ++i)
    ASSERT_EQ(loaded.globalTypeInfoAsset->infos[i].myGlobalType, static_cast<GLOBALTYPE>(i));
  for (std::size_t i = 0; i < loaded.laneObjectInfoAsset->infos.size(); ++i)
    ASSERT_EQ(loaded.laneObjectInfoAsset->infos[i].LaneObjectType, static_cast<LaneObjectType>(i));
  EXPECT_EQ(loaded.laneObjectInfoAsset->infos.size(), 340u);
  // One less than COUNT, unlike the table of sites in the next line, which has an entry for every
  // value.
  EXPECT_EQ(loaded.characterInfoAsset->Characters.size(), engine::toInt(Character::COUNT) - 1u);
  EXPECT_EQ(loaded.themeInfoAsset->SiteInfos.size(), static_cast<std::size_t>(Site::COUNT));
  // Races name their bot groups by text, and each name has to be found among the loaded groups.
  for (const auto& race : loaded.difficultyConfig->configs)
    for (const std::string& group : race.roundBotGroups)
      EXPECT_TRUE(std::any_of(loaded.BotGroups->botGroups.begin(), loaded.BotGroups->botGroups.end(), [&](auto& known) {
        return known.GroupId == group;
      })) << group;
}

TEST(FirstContentLoad, TriesSeedsAgainThatCouldNotBeStored) {
  Resources resources;
  ASSERT_TRUE(resources.start() && resources.openArchives());
  // Without the table the seeds can't be written. Loading still succeeds, but the version stays
  // empty, so the seeds don't count as stored and a later start tries again.
  ASSERT_TRUE(resources.database->executeNonSelect("DROP TABLE GhostData;"));
  ASSERT_TRUE(resources.load());
  EXPECT_EQ(resources.seedVersion(), "");
}

// --- with an archive made for the purpose

class TypedAsset : public engine::ConfigAsset, public IGlobalTypeConfigAsset {
public:
  GLOBALTYPE kind{};
  // Makes kind readable from the JSON of the archive below.
  FIELDS(kind)
  GLOBALTYPE MyGlobalType() const override { return kind; }
};
ASSET(TypedAsset, engine::ConfigAsset);

class PlantedArchive : public testing::Test {
protected:
  PlantedArchive() {
    ResLoadBase::asyncLoadQueue = new AsyncLoadQueue("planted");
    // The entries are packed below the folder that the loader puts before its paths, so tests can
    // name them without it. Three assets lie in "XFiles/Levels" or deeper. "nothing" has no
    // extension, and "Levelsets.asset" only begins with the same letters, so neither may turn up
    // in the listing of that folder.
    ResLoadBase::asyncLoadQueue->myBundle = engine::Archive::open(content.pack("planted",
        {{"Templates/Coin.template", R"({"name": "Coin", "scale": 3})"},
            {"XFiles/Levels/Hole.asset", R"({"type": "TypedAsset", "kind": "Hole"})"},
            {"XFiles/Levels/Other hole.asset", R"({"type": "TypedAsset", "kind": "Hole"})"},
            {"XFiles/Levels/deep/Lane_Up.asset", R"({"type": "TypedAsset", "kind": "Lane_Up"})"},
            {"XFiles/Levels/nothing", ""},
            {"XFiles/Levelsets.asset", R"({"type": "TypedAsset"})"}},
        ResLoadBase::GetBundleResourcesPath(0)));
    res = SceneObject::create("ResLoad")->addComponent<ResLoadBase>();
  }
  void frames(int count) {
    for (int i = 0; i < count; ++i) {
      resources.world.frames();
      res->EndOfFrameStep();
    }
  }
  static AsyncLoadPtr load(std::string_view path) {
    // The extension is added here, so callers give the path without it.
    return ResLoadBase::LoadBundleAssetAsync<engine::Transform>(path, ResLoadBase::TemplateExtension);
  }

  Resources resources;
  TestContent content;
  engine::Ref<ResLoadBase> res;
};

TEST_F(PlantedArchive, JobsMakeCopiesOfWhatTheyHaveWaitedFor) {
  using engine::Vector3;
  engine::Transform& parent = SceneObject::create("Parent")->transform();
  parent.setPosition({10, 0, 0});
  parent.setLocalScale({2, 2, 2});
  // Puts its job into the queue by itself, while the three below are added by hand.
  const auto inWorld = res->LoadAndInstantiateTemplateToWorldPosAsync("Templates/Coin", parent, {1, 2, 3}, {});
  const auto local =
      InstantiateTemplate::LoadAndInstantiate(load("Templates/Coin"), parent, {1, 2, 3}, {}, Vector3::one, true, true);
  const auto missing = InstantiateTemplate::LoadAndInstantiate(load("Templates/Nothing"), parent, {}, {});
  int done = 0;
  // A job whose template is missing still has to report that it is done, with no instance. That
  // adds 1, and each wrong outcome would add 100.
  missing->onDone = [&done](InstantiateTemplate& job) { done += job.instance ? 100 : 1; };
  const auto orphan = SceneObject::create("Orphan");
  const auto late = std::make_shared<TemplateLoad>(
      load("Templates/Coin"), orphan->transform(), [&done](engine::Ref<engine::Transform>) { done += 100; });
  for (const JobQueue::Job& job : {JobQueue::Job(local), JobQueue::Job(missing), JobQueue::Job(late)})
    res->myJobQueue.AddToQueue(job);
  // The parent goes while the load is still waiting. The job has to notice this and leave out its
  // callback, which would have added 100.
  engine::destroyNow(orphan);
  frames(10);

  ASSERT_TRUE(res->myJobQueue.AllDone() && inWorld->instance && local->instance);
  EXPECT_EQ(inWorld->instance->position(), Vector3(1, 2, 3));
  // Given in world space, the copy undoes both the parent's scale of 2 and the template's own of
  // 3.
  EXPECT_EQ(inWorld->instance->worldScale(), Vector3::one);
  // Given in the parent's space: 10 + 2 * 1 = 12, 2 * 2 = 4 and 2 * 3 = 6. The local scale is the
  // template's own 3.
  EXPECT_EQ(local->instance->position(), Vector3(12, 4, 6));
  EXPECT_EQ(local->instance->localScale(), Vector3(3, 3, 3));
  EXPECT_EQ(done, 1);
  EXPECT_TRUE(resources.logged("Template not found"));
}

TEST_F(PlantedArchive, AJobFillsAPoolInAColumnOfItsOwn) {
  ObjectPool pool("coins", 0);
  const auto fill = [&](std::int16_t count) {
    res->myJobQueue.AddToQueue(std::make_shared<PopulateObjectPool>(
        "Templates/Coin", nullptr, pool, engine::Ref<engine::Transform>(), count, 2));
    frames(10);
  };
  fill(3);
  EXPECT_EQ(pool.CountAvailable(), 3);
  pool.TakeItem(true);
  // The count is what should be free, not what to add: one of three was taken, so two more are
  // made.
  fill(4);
  ASSERT_EQ(pool.CountAvailable(), 4);
  // Five items have been made by now, and at 2 for each the fifth stands at a height of 10.
  EXPECT_EQ(pool.PooledItems.back()->MyTransform->position(), engine::Vector3(-60, 10, -30));
  // Counts only objects made because the pool was empty when one was taken. Those made by the job
  // don't belong to them.
  EXPECT_EQ(pool.CountInstantiated, 0);
}

TEST_F(PlantedArchive, FoldersAreListedWithTheirSubFolders) {
  EXPECT_EQ(ResLoadBase::LoadBundleAssetAll<TypedAsset>("XFiles/Levels", ".asset").size(), 3u);
  const auto infos = engine::createAsset<GlobalTypeInfoAsset>();
  // The table is indexed by type, so it needs an entry for every one. All are put into the group
  // Levels here.
  infos->infos.resize(static_cast<std::size_t>(GLOBALTYPE::COUNT), {.globalTypeGroup = GlobalTypeGroup::Levels});
  res->globalTypeInfoAsset = infos;
  ConfigAssetHandler::LinkConfigAssetsToHandler(GlobalTypeGroup::Levels, true, true);
  // Two assets call themselves Hole, and the one whose file is named after the type is chosen.
  // Asset names come out in lower case.
  EXPECT_EQ(ConfigAssetHandler::GetConfigAsset<TypedAsset>(GLOBALTYPE::Hole)->name(), "hole");
  EXPECT_FALSE(ConfigAssetHandler::GetConfigAsset<TypedAsset>(GLOBALTYPE::Lane_Down));
  const GLOBALTYPE order[] = {GLOBALTYPE::Lane_Up, GLOBALTYPE::Hole};
  // Puts the assets of the group into the order of the given types, so Lane_Up moves ahead of
  // Hole.
  ConfigAssetHandler::SortArray(GlobalTypeGroup::Levels, order);
  EXPECT_EQ(ConfigAssetHandler::GetArray(GlobalTypeGroup::Levels)[0]->name(), "lane_up");
  EXPECT_EQ(ConfigAssetHandler::ResourceLoadConfigAsset(GLOBALTYPE::Hole)->name(), "hole");
}

// --- copies of the tuning asset

class ConfigurationTest : public testing::Test {
protected:
  // The data holds the user's number, from which the group is chosen, and Analytics takes up the
  // name of the configuration.
  ConfigurationTest() {
    data = SceneObject::create("Data")->addComponent<TestData>();
    SceneObject::create("Analytics")->addComponent<Analytics>();
    res = SceneObject::create("ResLoad")->addComponent<ResLoad>();  // no frame follows: it loads nothing
    shipped = engine::createAsset<GeneralConfigsAsset>();
    // The name under which overrides ask for this asset.
    shipped->setName("GeneralConfigs");
    shipped->Changed = 5;
    shipped->BasicRunnerSettings.MovementSpeed = 10;
    shipped->ObjectRandomizeColorPalette = {engine::Color::black};
    res->GeneralConfigs = shipped;
  }
  void override(const std::string& asset, const std::string& json, std::int32_t version = 1) {
    res->OverrideAsset(asset, version, copyBytes({reinterpret_cast<const std::uint8_t*>(json.data()), json.size()}));
  }
  void group(std::int32_t forced) {
    // A forced value of -1 leaves the choice to the user's number; others name a group directly.
    AbTestOverrider::SetValue(forced);
    res->ApplyAbTests();
  }

  Resources resources;
  engine::Ref<TestData> data;
  engine::Ref<ResLoad> res;
  engine::Asset<GeneralConfigsAsset> shipped;
};

TEST_F(ConfigurationTest, OnlyNewerCopiesReplaceAnAsset) {
  // A copy without them is refused.
  const std::string speeds = R"("BasicRunnerSettings": {"wallClimbSpeed": 1, "LiftUpSpeed": 1, "LiftForwardSpeed": 1})";
  // The shipped asset has 5 in Changed as well, and an equal number is not newer.
  override("GeneralConfigs", R"({"Changed": 5, "LaneWidth": 9, )" + speeds + "}");
  EXPECT_EQ(res->GeneralConfigs, shipped);
  override("GeneralConfigs", R"({"Changed": 6, "LaneWidth": 9, )" + speeds + "}");
  const auto copy = res->GeneralConfigs;
  EXPECT_EQ(copy->name(), "override GeneralConfigs");
  EXPECT_EQ(copy->LaneWidth, 9);
  EXPECT_EQ(copy->BasicRunnerSettings.MovementSpeed, 20) << "what a copy does not name is new, not the shipped value";
  // The copy also becomes the original from which test groups start, so that a group builds on the
  // newest values.
  EXPECT_EQ(res->GeneralConfigsOriginal, copy);

  // This one breaks off in the middle; the next lacks the speeds and comes as version 2. A higher
  // number in Changed does not help either of them.
  override("GeneralConfigs", R"({"Changed": 7, "LaneWidth": )");
  override("GeneralConfigs", R"({"Changed": 7})", 2);
  EXPECT_EQ(res->GeneralConfigs, copy) << "a copy that cannot be read changes nothing";
  // No data takes the override away and brings back the shipped asset.
  res->OverrideAsset("GeneralConfigs", 1, nullptr);
  EXPECT_EQ(res->GeneralConfigs, shipped);
  EXPECT_EQ(res->GeneralConfigsOriginal, shipped);

  resources.newErrors();
  // Names are looked up among the assets that can be replaced. Other members of the registry are
  // refused, and so is taking back an asset that has no original.
  override("myJobQueue", "{}");
  override("runtimeTextureAtlaser", "{}");
  res->OverrideAsset("debugAsset", 1, nullptr);
  EXPECT_THAT(resources.newErrors(),
      ElementsAre("property not found myJobQueue",
          "property not found runtimeTextureAtlaser",
          "no original asset found debugAsset"));
}

TEST_F(ConfigurationTest, ChoosesTheGroupByTheUser) {
  struct Case {
    std::vector<std::int32_t> percentages;
    std::int64_t user;
    std::int32_t forced;
    std::int32_t expected;
    std::string configuration;
  };
  // The last two digits of the user's number are compared with the running sum of the percentages.
  // With 20, 20 and 60 the first group ends before 20 and the second before 40, so 1037 counts as
  // 37 and falls into group 1. With 10 and 20 the sum is 30, and 37 belongs to no group. A forced
  // group goes before the user's number, and one that doesn't exist gives the control group.
  // Without any groups the name is the bare version.
  const Case cases[] = {
      {{20, 20, 60}, 1037, -1, 1, "1.2.3 group1"},
      {{20, 20, 60}, 19, -1, 0, "1.2.3 group0"},
      {{20, 20, 60}, 20, -1, 1, "1.2.3 group1"},
      {{10, 20}, 37, -1, -1, "1.2.3 control"},
      {{100}, -1, -1, 0, "1.2.3 group0"},
      {{20, 20, 60}, 37, 5, -1, "1.2.3 control"},
      {{20, 20, 60}, 37, 0, 0, "1.2.3 group0"},
      {{}, 37, -1, -1, "1.2.3"},
  };
  for (const Case& c : cases) {
    shipped->AbTestGroups.clear();
    for (const std::int32_t percentage : c.percentages)
      shipped->AbTestGroups.push_back({.percentageOfUsers = percentage});
    // The case before may have left its changed copy here.
    res->GeneralConfigs = shipped;
    data->userDataBase->setLong(LongValues::PluginUserId2, c.user);
    group(c.forced);
    EXPECT_EQ(res->AbTestGroupIndex, c.expected);
    EXPECT_EQ(Analytics::Instance->ConfigNumberString, c.configuration);
  }
}

TEST_F(ConfigurationTest, AGroupReachesTheHeroOutsideOfALevel) {
  const auto runner = RecordingRunner::createPlayer();
  Gval::playerTransform = runner->transform();
  shipped->AbTestGroups = {{.floats = {{FloatType::MovementSpeedMultEverything, 1.5f}}}};
  group(0);
  ASSERT_TRUE(runner->Settings);
  // The shipped speed of 10 times 1.5. It reaches the runner directly, although no level is
  // running.
  EXPECT_EQ(runner->Settings->MovementSpeed, 15);
}

TEST_F(ConfigurationTest, GroupsChangeACopyAndTheBlocksOfSites) {
  const auto own = engine::createAsset<BlockInfo>(), other = engine::createAsset<BlockInfo>();
  other->Blocks = {{.UsedInGame = true}, {.UsedInGame = true}};
  res->SiteTemplates[2] = engine::createAsset<SiteTemplate>();
  res->SiteTemplates[2]->LevelBlockInfo = own;
  res->SiteTemplates[2]->TransitionBlocks = engine::createAsset<BlockInfo>();
  // One block that is not marked as used in the game, so it adds nothing to the indexes counted
  // below.
  res->SiteTemplates[2]->TransitionBlocks->Blocks.resize(1);
  shipped->AbTestGroups = {
      {.groupName = "fast",
          .floats = {{FloatType::MovementSpeedMultEverything, 1.5f}},
          .ints = {{IntType::MissionEnergyInitialAmount, 9}, {IntType::MissionEnergyMax, 7}},
          .colors = {{GeneralConfigsAsset::AB_TEST_VALUES_COLOR::ObjectRandomizeColorPalette, 0, {255, 0, 0, 255}}},
          .flags = {{BOOLEANFLAGS::ForcedUpdate, true}},
          .blockOverrides = {{.site = Site::Brinmoville_Rooftops, .levelBlocks = other}}},
      {.groupName = "wrong",
          .colors = {{GeneralConfigsAsset::AB_TEST_VALUES_COLOR::ObjectRandomizeColorPalette, 1, {}}},
          .blockOverrides = {{.site = Site::COUNT}},
          .shop = {{GeneralConfigsAsset::ShopItemType::PossibleFreeItems, 0, {}}, {}}}};
  group(0);
  // Each time the group is applied to a new copy of the original. On top of the last copy the
  // speed would be 10 * 1.5 * 1.5 = 22.5.
  group(0);
  const auto copy = res->GeneralConfigs;
  EXPECT_NE(copy, shipped);
  EXPECT_EQ(copy->BasicRunnerSettings.MovementSpeed, 15) << "twice the same group is no faster";
  EXPECT_EQ(copy->MissionEnergyMax, 7);
  // Colours are given in bytes, so 255 becomes 1.
  EXPECT_EQ(copy->ObjectRandomizeColorPalette[0], engine::Color(1, 0, 0));
  EXPECT_TRUE(copy->CheckFlag(BOOLEANFLAGS::ForcedUpdate));
  EXPECT_EQ(res->SiteTemplates[2]->LevelBlockInfo, other);
  // The indexes are built anew when the blocks change: both blocks of the other list are in use,
  // while the site's own list was empty.
  EXPECT_EQ(res->SiteTemplates[2]->AllLevelBlockIndexes.size(), 2u);

  resources.newErrors();
  group(1);
  // Each entry is wrong in its own way: the palette has only entry 0, COUNT is no site, the list
  // of free items is empty, and the last item has no type. They are reported and passed over,
  // without stopping the rest.
  EXPECT_THAT(resources.newErrors(),
      ElementsAre("ObjectRandomizeColorPalette index oob 1",
          "site oob 16 COUNT",
          "ShopItem target index oob 0 type PossibleFreeItems at index 0",
          "Unhandled ShopItemType 0 None at index 1"));
  // Changing the group first gives the sites their own blocks back.
  EXPECT_EQ(res->SiteTemplates[2]->LevelBlockInfo, own);

  // There are two groups, so 7 is none, and the shipped asset itself returns instead of a copy.
  group(7);
  EXPECT_EQ(res->GeneralConfigs, shipped);
  EXPECT_EQ(shipped->BasicRunnerSettings.MovementSpeed, 10);
  // Even when called on the shipped asset directly, the group that sets 7 leaves its 5 alone.
  shipped->ApplyAbTestGroup(shipped->AbTestGroups[0], *res);
  EXPECT_EQ(shipped->MissionEnergyMax, 5) << "the shipped asset never changes";
}

}  // namespace
