/*
 * Checks the layer numbers, the masks built from them and the flag tests. Layers depend on the
 * running world, so one test gives it the content folder and another goes without. A layer that is
 * not found has the number -1.
 */
#include "game/util/gameplay/Gval.hpp"
#include "tests/support/ProgramFolder.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

#include <set>

TEST(Gval, LayersComeFromTheContent) {
  engine::ApplicationSettings settings;
  settings.contentFolder = contentFolder();
  const TestWorld world(settings);

  using namespace Gval;
  // A set drops duplicates, so two equal numbers bring its size below 15.
  const std::set<std::int32_t> numbers{layer_Default,
      layer_Object,
      layer_Enemy,
      layer_Enemy_ignore_raycast,
      layer_Terrain,
      layer_MainCharacter,
      layer_Projectile,
      layer_InputLayer,
      layer_UI,
      layer_Trigger,
      layer_Obstacle,
      layer_Ramp,
      layer_Collectable,
      layer_AITrigger,
      layer_ObstacleTrigger};
  EXPECT_EQ(numbers.size(), 15u) << "two layers share a number";
  EXPECT_GE(*numbers.begin(), 0) << "a layer is missing";

  EXPECT_EQ(LayerMask_Ground, 1 << layer_Obstacle | 1 << layer_Ramp);
  EXPECT_EQ(LayerMask_AllObstacles, 1 << layer_ObstacleTrigger | 1 << layer_Obstacle);
  EXPECT_EQ(LayerMask_Trigger, 1 << layer_Trigger);
}

TEST(Gval, AMissingLayerTakesTheLastBit) {
  const TestWorld world;
  EXPECT_EQ(Gval::layer_Ramp, -1);
  // Counted modulo 32, a shift by -1 is a shift by 31, which sets the sign bit alone.
  EXPECT_EQ(Gval::LayerMask_Ramp, INT32_MIN);
}

TEST(Gval, FlagTests) {
  EXPECT_TRUE(Gval::isSiteAvailable(Site::Paris_Greybox, SiteFlags::None));
  EXPECT_TRUE(Gval::isSiteAvailable(Site::Paris_Greybox, SiteFlags::Any));
  EXPECT_TRUE(Gval::isSiteAvailable(Site::Highway_Airport, SiteFlags::Highway_Airport));
  EXPECT_FALSE(Gval::isSiteAvailable(Site::Highway_Airport, SiteFlags::Highway_Airplane));

  constexpr int glide = 2, other = 4;
  EXPECT_TRUE(Gval::accessoryMechanicCheck(0, glide));
  EXPECT_TRUE(Gval::accessoryMechanicCheck(glide, glide | other));
  // Each bit of the first argument must be in the second; an empty first argument passes.
  EXPECT_FALSE(Gval::accessoryMechanicCheck(glide | other, glide));
}
