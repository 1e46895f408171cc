/*
 * Measures the scenery in three ways: by the draw calls of a running race, by the height of what
 * hangs over the road, and by the scene and ambient light after a change of site. The first and
 * last play in a RunWorld and also demand that no errors were logged. The second runs no race: it
 * loads the meshes and lets lowestSpan search them triangle by triangle.
 */
#include "engine/graphics/Graphics.hpp"
#include "engine/graphics/Mesh.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/resources/ResLoad.hpp"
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
      // The lower bound keeps an empty picture from passing as a cheap one.
      EXPECT_THAT(engine::Graphics::statistics().drawCalls, testing::AllOf(testing::Gt(30), testing::Le(150)))
          << "race " << race << " at " << z;
    }
  }
  EXPECT_THAT(world.errors(), testing::IsEmpty());
}

// Returns the height of the lowest point that a part of a mesh has above the lanes, which reach from -edge to edge.
// What ends below 5 m does not count: it stands beside the way or lies on the road.
static float lowestSpan(const engine::Mesh& mesh, int part, float edge) {
  // A part with nothing over the lanes returns this start value, which passes every check for a
  // minimum height.
  float lowest = LevelController::infinity;
  const auto take = [&](float x, float y) {
    if (std::abs(x) <= edge && y > 5) lowest = std::min(lowest, y);
  };
  const engine::SubMesh triangles = mesh.part(part);
  for (std::uint32_t i = 0; i < triangles.indexCount; ++i) {
    const auto corner = [&](std::uint32_t index) {
      return mesh.vertices[mesh.triangles[triangles.firstIndex + index]];
    };
    // Each index starts one edge of its triangle, and the third goes back to the first: 3 leads to
    // 4, 4 to 5 and 5 to 3. An edge shared by two triangles is looked at twice, which doesn't
    // change a minimum.
    const engine::Vector3 from = corner(i), to = corner(i % 3 == 2 ? i - 2 : i + 1);
    take(from.x, from.y);
    // Corners alone would miss a beam that rests on both sides of the road. With an edge of 9.5, a
    // line from (0, 12) to (19, 6) crosses at half its length, at height 9. The condition also
    // rules out from.x == to.x, so the division is never by zero.
    for (const float x : {-edge, edge})
      if ((from.x < x) != (to.x < x)) take(x, engine::lerp(from.y, to.y, (x - from.x) / (to.x - from.x)));
  }
  return lowest;
}

TEST(Scenery, WhatSpansTheRoadIsNotInTheWayOfTheDrone) {
  // The materials are numbered by mesh part. Parts 0 to 4 are measured; halo is only the end of
  // the loop and not measured itself.
  constexpr int lively = 4, halo = 5, startGate = 2;  // the gate stands before the first hole
  RunWorld world;
  ASSERT_TRUE(world.director.goHome());
  const float flight = ResLoad::instance->GeneralConfigs->BasicRunnerSettings.LiftHeight;
  // The camera flies 5.5 m above the drone. Only the lively part may hang between the two heights;
  // all others must clear the camera.
  const float drone = flight + 4, camera = flight + 9.5f;  // the highest that they fly above a free road
  const auto meshAt = [](const std::string& path) { return ResLoad::LoadBundleAsset<engine::Mesh>(path, ".mesh"); };

  // The edge is half the width that has to be free, so 3.5 checks a much narrower strip than 9.5.
  const struct {
    const char* site;
    int firstTerrain;
    float edge;
  } roads[] = {{"Downtown_Greybox", 1, 9.5f},
      {"Mexico_Greybox", 1, 9.5f},
      {"China_Greybox", 1, 9.5f},
      {"Brinmoville_Streets", 3, 3.5f},
      {"Brinmoville_Rooftops", 3, 3.5f}};
  for (const auto& road : roads) {
    for (int terrain = road.firstTerrain; terrain <= 12; ++terrain) {
      if (terrain == startGate) continue;
      // The numbers have two digits: 9 becomes "terrain-09" and 12 "terrain-12".
      const std::string name = (terrain < 10 ? "terrain-0" : "terrain-") + std::to_string(terrain);
      SCOPED_TRACE(std::string(road.site) + ' ' + name);
      const auto mesh = meshAt("Templates/Scenery/" + std::string(road.site) + '/' + name);
      ASSERT_TRUE(mesh);
      for (int part = 0; part < halo; ++part)
        EXPECT_GT(lowestSpan(*mesh, part, road.edge), part == lively ? drone : camera) << "material " << part;
    }
  }
  EXPECT_GT(lowestSpan(*meshAt("Templates/Kit/finish"), 0, 9.5f), camera);
  EXPECT_GT(lowestSpan(*meshAt("Templates/Kit/gateway"), 0, 3.5f), camera);
}

TEST(Scenery, SkyAndLightOfAFreeRunChangeWithItsSite) {
  RunWorld world;
  // The scene of a site bears the name of its enum value, so finding it by that name tells whether
  // it is loaded.
  const auto shows = [](Site site) { return static_cast<bool>(engine::Scenes::findByName(engine::nameOf(site))); };
  ASSERT_TRUE(world.startFreeRun(1, Site::Brinmoville_Streets));
  RaceDirector::startAutopilot();
  world.seconds(2);
  EXPECT_TRUE(shows(Site::Brinmoville_Streets));
  const engine::Color morning = engine::Graphics::ambientColor();

  ASSERT_TRUE(world.until([&] { return world.level().SiteTemplateForFog->site == Site::Brinmoville_Rooftops; }, 90));
  // The wait above ends as soon as the fog's template belongs to the new site; the old scene gets
  // another second to go before it must be missing.
  world.seconds(1);
  EXPECT_TRUE(shows(Site::Brinmoville_Rooftops));
  EXPECT_FALSE(shows(Site::Brinmoville_Streets));
  EXPECT_NE(engine::Graphics::ambientColor(), morning);
  EXPECT_THAT(world.errors(), testing::IsEmpty());
}
