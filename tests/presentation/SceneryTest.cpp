#include "engine/graphics/Graphics.hpp"
#include "game/level/track/SiteTemplate.hpp"
#include "tests/support/RunWorld.hpp"

#include <gmock/gmock.h>

TEST(Scenery, ARaceOfEightTakesAtMost150DrawCallsInEveryCity) {
  RunWorld world([](engine::ApplicationSettings& settings) {
    settings.display = engine::ApplicationSettings::Display::Offscreen;
    settings.screenWidth = 135;
    settings.screenHeight = 240;
  });
  for (const std::int32_t race : {1, 2, 3}) {
    ASSERT_TRUE(world.startRace({.race = race}));
    RaceDirector::startAutopilotWithoutBoost(100);
    for (const float z : {0.0f, 60.0f, 150.0f}) {  // while the field is still together
      ASSERT_TRUE(world.runTo(z));
      engine::Graphics::readPixel(0, 0);
      EXPECT_THAT(engine::Graphics::statistics().drawCalls, testing::AllOf(testing::Gt(30), testing::Le(150)))
          << "race " << race << " at " << z;
    }
  }
  EXPECT_THAT(world.errors(), testing::IsEmpty());
}

TEST(Scenery, SkyAndLightOfAFreeRunChangeWithItsSite) {
  RunWorld world;
  const auto shows = [](Site site) { return static_cast<bool>(engine::Scenes::findByName(engine::nameOf(site))); };
  ASSERT_TRUE(world.startFreeRun(1, Site::Brinmoville_Streets));
  RaceDirector::startAutopilot();
  world.seconds(2);
  EXPECT_TRUE(shows(Site::Brinmoville_Streets));
  const engine::Color morning = engine::Graphics::ambientColor();

  ASSERT_TRUE(world.until([&] { return world.level().SiteTemplateForFog->site == Site::Brinmoville_Rooftops; }, 90));
  world.seconds(1);
  EXPECT_TRUE(shows(Site::Brinmoville_Rooftops));
  EXPECT_FALSE(shows(Site::Brinmoville_Streets));
  EXPECT_NE(engine::Graphics::ambientColor(), morning);
  EXPECT_THAT(world.errors(), testing::IsEmpty());
}
