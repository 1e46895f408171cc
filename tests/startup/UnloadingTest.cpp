/*
 * Checks that unloading unused assets removes what is no longer wanted and leaves alone what the
 * game still needs. One test follows a single template through two level loads, the other unloads
 * again and again during two races.
 */
#include "engine/content/UnusedAssets.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "tests/support/RunWorld.hpp"

namespace {

engine::Ref<engine::Transform> someTemplate() {
  return ResLoad::LoadBundleAsset<engine::Transform>("Templates/Menu/Menu_Panels/UiCanvas_QuitMenu", ".template");
}

}  // namespace

TEST(Unloading, ATemplateStaysForItsBorrowerAndGoesWhenNobodyAsksForItAnyMore) {
  RunWorld world;
  ASSERT_TRUE(world.reachMenu());
  // This reference does not keep the template alive: it turns false once the template is unloaded.
  const engine::Ref<engine::Transform> root = someTemplate();
  engine::unloadUnusedAssets(engine::Unloading::All);
  ASSERT_TRUE(root);

  // Also counts as asking for it, which is why it survives the next level load but not the reload
  // after that.
  EXPECT_EQ(someTemplate(), root);
  ASSERT_TRUE(world.startFreeRun());
  EXPECT_TRUE(root) << "it was asked for since the last time";
  Main::instance->ReloadLevel();
  ASSERT_TRUE(world.until([] { return GameWorld::isState(GAMESTATE::Game); }));
  EXPECT_FALSE(root);
  EXPECT_TRUE(someTemplate());
  EXPECT_EQ(world.errors(), std::vector<std::string>());
}

TEST(Unloading, ARaceDoesNotNoticeThatMemoryIsShort) {
  RunWorld world;
  ASSERT_TRUE(world.reachMenu());
  std::size_t unloaded = 0;
  int frame = 0;
  RaceDirector director([&] {
    world.frames();
    // Every 120th frame in the game, but every 7th elsewhere, so that unloading also falls into
    // menus and loading.
    if (++frame % (GameWorld::isState(GAMESTATE::Game) ? 120 : 7) != 0) return;
    ResLoad::instance->ClearCaches();
    unloaded += engine::unloadUnusedAssets(engine::Unloading::All);
  });
  for (const std::int32_t round : {1, 2}) {
    ASSERT_TRUE(director.start({.race = 1, .round = round, .seed = 1}));
    RaceDirector::startAutopilot();
    ASSERT_TRUE(director.reachResult());
  }
  // Guards against a test that passes because hardly anything was unloaded.
  EXPECT_GT(unloaded, 100u);
  EXPECT_EQ(world.errors(), std::vector<std::string>());
}
