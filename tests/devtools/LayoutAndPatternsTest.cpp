/*
 * Checks the level layout tools and the movement patterns by exact positions. The layout tests go
 * from a set of cells to an outline, then to border pieces, walkable ground and a mesh. The
 * pattern tests start with curves measured by distance, go on to patterns that lay such paths
 * along a forward and a side direction, and end with the jumper and the drawer that follow them.
 * Most cells sit 0.1 off the whole numbers, so code that rounds positions to a grid would show.
 */
#include "engine/graphics/Material.hpp"
#include "engine/graphics/Mesh.hpp"
#include "engine/graphics/MeshRenderer.hpp"
#include "engine/physics/Collider.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/scene/Transform.hpp"
#include "game/devtools/layout/LevelObjectsCreatorBase.hpp"
#include "game/devtools/patterns/BezierCurveData.hpp"
#include "game/devtools/patterns/MissionCamera.hpp"
#include "game/devtools/patterns/MovementPattern.hpp"
#include "game/devtools/patterns/MovementPatternController.hpp"
#include "game/devtools/patterns/PathDrawer.hpp"
#include "tests/support/TestWorld.hpp"

#include <gmock/gmock.h>

#include <map>

namespace Quennet::Base {
namespace {

using Bezier::BezierCurveData;
using engine::createAsset;
using engine::SceneObject;
using engine::Vector3;
using Pattern = MovementPattern::PatternType;

// Compares by distance, within 0.01, and prints the actual point when it fails.
MATCHER_P3(IsAt, x, y, z, "") {
  *result_listener << "at " << arg.x << ", " << arg.y << ", " << arg.z;
  return engine::distance(arg, Vector3(x, y, z)) < 0.01f;
}

// Two by two cells without the top right one, off the whole numbers.
const std::vector<Vector3> elbow{{0.1f, 0, 0}, {1.1f, 0, 0}, {0.1f, 0, 1}};

TEST(LevelLayout, DressesTheBorderOfAnArea) {
  TestWorld world;
  const auto layout = createAsset<LevelLayoutAssetBase>();
  layout->AreaMasses = {{elbow}};
  layout->BasicAreaMassTemplate = SceneObject::create("water");
  // The area code puts its pieces under a creator made from this template, so the creator is
  // instantiated before the water area.
  layout->levelLayoutCreatorTemplate =
      SceneObject::create("Creator")->addComponent<LevelObjectsCreatorBase>()->object();
  const auto configs = createAsset<LevelLayoutConfigsAsset>();
  std::vector<GLOBALTYPE> types;
  // The prefix has 16 characters; cutting them off below names each piece by the rest, such as
  // InnerCorner.
  ASSERT_EQ(LevelLayoutAssetBase::findEnumValuesThatStartWith("SpawningAreaMass", types), 4);
  auto& pieces = configs->ThemesAreaMassDecorativeObjects.emplace_back().decorativeObjects;
  for (const GLOBALTYPE type : types)
    pieces.push_back({type, {{SceneObject::create(engine::nameOf(type).substr(16))}}});

  LevelObjectsCreatorBase::InstantiateLevelObjectsCreator(*layout);
  LevelObjectsCreatorBase::InstantiateWaterArea(*configs, *layout);
  std::map<std::string, std::vector<Vector3>> built;  // by piece and turn
  // Grouped by name and rounded turn; the remainder makes a turn that rounds to 360 count as 0.
  for (const engine::Transform* piece : LevelObjectsCreatorBase::instance->transform().children())
    built[piece->name() + " " + std::to_string(std::lround(piece->eulerAngles().y) % 360)].push_back(piece->position());

  using testing::ElementsAre;
  // The inner corner sits right on the point where the three cells meet. The other pieces lie 0.25
  // inside the border: the area's corner at (-0.4, -0.5) gets its piece at (-0.15, -0.25), and the
  // straight ones follow half a step apart.
  EXPECT_THAT(built["InnerCorner 180"], ElementsAre(IsAt(0.6f, 0, 0.5f)));
  EXPECT_THAT(built["OuterCorner 0"], ElementsAre(IsAt(-0.15f, 0, -0.25f)));
  EXPECT_THAT(built["OuterCorner 90"], ElementsAre(IsAt(-0.15f, 0, 1.25f)));
  EXPECT_THAT(built["OuterCorner 180"], ElementsAre(IsAt(1.35f, 0, 0.25f), IsAt(0.35f, 0, 1.25f)));
  EXPECT_THAT(built["OuterCorner 270"], ElementsAre(IsAt(1.35f, 0, -0.25f)));
  EXPECT_THAT(built["Straight 0"], ElementsAre(IsAt(-0.15f, 0, 0.25f), IsAt(-0.15f, 0, 0.75f)));
  EXPECT_THAT(built["Straight 270"], ElementsAre(IsAt(0.35f, 0, -0.25f), IsAt(0.85f, 0, -0.25f)));
  EXPECT_EQ(built["water 0"].size(), 3u);
  // Seven groups of border pieces and the water, one per cell. A piece of another kind or turn
  // would add a ninth group.
  EXPECT_EQ(built.size(), 8u);
}

TEST(LevelLayout, TracesAnOutlineThatBoundsItsGround) {
  TestWorld world;
  // A U on a thick foot: its arms are a step apart.
  std::vector<Vector3> cells{{0.1f, 0, 2}, {2.1f, 0, 2}}, outline, inside;
  for (const float x : {0.1f, 1.1f, 2.1f})
    for (const float z : {0.0f, 1.0f}) cells.push_back({x, 0, z});
  // Eight cells: six for the foot and one for each arm. The two points inside are where four cells
  // meet, (0.6, 0.5) and (1.6, 0.5).
  AreaMass::SaveAllCornerPointsToListCounterClockwise(AreaMass::Vector3PointsFromCenterPoint, cells, outline, inside);
  EXPECT_EQ(inside.size(), 2u);
  // The arm tops at x = 0.6 and 1.6 are one apart like true neighbours, so the distance check
  // below would miss a trace that leaps the gap. It would skip the two points at the bottom of the
  // gap, and this count shows it.
  ASSERT_EQ(outline.size(), 14u);
  EXPECT_THAT(outline[12], IsAt(-0.4f, 0, 2.5f));
  for (std::size_t i = 0; i < outline.size(); ++i)
    EXPECT_NEAR(engine::distance(outline[i], outline[(i + 1) % outline.size()]), 1, 1e-3f) << i;
  EXPECT_FALSE(AreaMass::PointsInsideNavmeshArea({1.1f, 0, 2}, outline));

  // Stands at the origin before the ground is baked, so its box, half a unit to each side, is cut
  // out of the walkable surface.
  SceneObject::create("Rock")->addComponent<engine::BoxCollider>();
  const auto ground = LevelObjectsCreatorBase::BakeNavigationMeshFromPoints(outline, 3);
  for (int i = 0; i < 50; ++i) {
    // The ground was baked on layer 3, so the mask needs bit 3. The places are random, hence the
    // fifty tries.
    const Vector3 place = LevelObjectsCreatorBase::GetRandomPositionFromNavmeshSurface(*ground, 1 << 3);
    EXPECT_TRUE(place.y == 0 && AreaMass::PointsInsideNavmeshArea(place, outline));
    EXPECT_FALSE(place.x < 0.5f && place.z < 0.5f) << "on the rock";
  }
  // No ground is on layer 4; the answer is then a point at height 30 instead of one on the
  // surface.
  EXPECT_EQ(LevelObjectsCreatorBase::GetRandomPositionFromNavmeshSurface(*ground, 1 << 4).y, 30);

  // Its mesh covers the eight cells and faces up, whichever way the outline runs.
  for (int way = 0; way < 2; ++way, std::ranges::reverse(outline)) {
    const auto drawn =
        LevelObjectsCreatorBase::BakeNavigationMeshFromPoints(outline, 0, engine::Material::create("Lit"));
    const engine::Mesh& mesh = *drawn->getComponent<engine::MeshRenderer>()->mesh();
    float area = 0;
    for (std::size_t i = 0; i < mesh.triangles.size(); i += 3) {
      const auto corner = [&](std::size_t k) { return mesh.vertices[mesh.triangles[i + k]]; };
      // Half the upward part of the cross product is the triangle's area on the ground, negative
      // if it faces down. The small tolerance lets slivers pass.
      const float up = (corner(1) - corner(0)).cross(corner(2) - corner(0)).y / 2;
      EXPECT_GT(up, -1e-4f);
      area += up;
    }
    EXPECT_NEAR(area, 8, 1e-3f);
  }
}

// Neither point has handles, so the curve is a straight line from the origin.
engine::Asset<BezierCurveData> curveTo(const Vector3& end) {
  const auto curve = createAsset<BezierCurveData>();
  curve->AddPoint({});
  curve->AddPoint({end});
  return curve;
}

TEST(MovementPatterns, CurvesAreWalkedByDistanceInLaps) {
  const auto line = curveTo({3, 4, 0});
  EXPECT_THAT(line->GetPointAtPercent(0.5f), IsAt(1.5f, 2, 0));
  // The line is 5 long. Beyond its end a new lap starts where the last one stopped, so 12.5 is two
  // laps, (6, 8), and half of a third, (1.5, 2).
  EXPECT_THAT(line->GetPointAtDistance(2 * line->length()), IsAt(6, 8, 0));
  EXPECT_THAT(line->GetPointAtDistance(12.5f), IsAt(7.5f, 10, 0));
  line->MovePointUp(1);
  // The two points have changed places, so the line now ends at the origin.
  EXPECT_THAT(line->GetEndPosition(), IsAt(0, 0, 0));
  line->SetClose(true);
  // Closing adds the way back, 5 and 5.
  EXPECT_NEAR(line->length(), 10, 1e-3f);

  const auto quarterCircle = createAsset<BezierCurveData>();
  // Handles of 0.5523 times the radius are the usual approximation of a quarter circle, here
  // around (1, 0). Halfway along, at 45 degrees, lies (1 - 0.707, 0.707).
  quarterCircle->points = {{{0, 0, 0}, {}, {0, 0.5523f, 0}}, {{1, 1, 0}, {-0.5523f, 0, 0}, {}}};
  EXPECT_NEAR(quarterCircle->length(), engine::pi / 2, 1e-2f);
  EXPECT_THAT(quarterCircle->GetPointAtDistance(engine::pi / 4), IsAt(0.293f, 0.707f, 0));
  // With twenty equal points the weights must add up to one. Degree 19 is high enough for
  // factorials to outgrow 32 bits.
  EXPECT_THAT(BezierCurveData::GetPoint(std::vector(20, Vector3::one), 0.3f), IsAt(1, 1, 1));
}

TEST(MovementPatterns, EachKindLeadsAlongItsPath) {
  const auto pattern = createAsset<MovementPattern>();
  const auto at = [&](Pattern type, float distance) {
    pattern->Type = type;
    return pattern->GetPointAlongPath(distance, Vector3::forward, Vector3::right);
  };
  pattern->Magnitude = pattern->SizeMultiplier = 2;
  // The wave is 1 long, so 1.25 is a quarter past a full one, at its peak. The peak is 2, not the
  // product of the two factors.
  EXPECT_THAT(at(Pattern::SineWave, 1.25f), IsAt(2, 0, 1.25f));
  // Without a curve, and below with one of no length, the answer is the origin.
  EXPECT_THAT(at(Pattern::BezierCurve, 1), IsAt(0, 0, 0));
  pattern->BezierCurveArray = {curveTo({})};
  EXPECT_THAT(at(Pattern::BezierCurveGroup, 1), IsAt(0, 0, 0));
  pattern->BezierCurveArray = {curveTo({0, 2, 0}), curveTo({1, 0, 0})};
  // Doubled in size the curves are 4 and 2 long, 6 a lap. 11 is one lap, to (2, 0, 4), then 4
  // forward and 1 to the side. The curve's y runs forward and its x sideways.
  EXPECT_THAT(at(Pattern::BezierCurveGroup, 11), IsAt(3, 0, 8));

  float widest = 0;
  for (float distance = 0; distance < 20; distance += 0.05f) {
    const float x = at(Pattern::PerlinNoise, distance).x;
    widest = std::max(widest, std::abs(x));
    // Neighbouring samples must lie close together: the noise may wander but not jump.
    EXPECT_NEAR(at(Pattern::PerlinNoise, distance + 0.05f).x, x, 0.15f);
  }
  EXPECT_TRUE(widest > 0.2f && widest <= 1) << widest;
}

TEST(MovementPatterns, AJumperRestsJumpsAndTurnsWithoutALeap) {
  TestWorld world;
  const auto frog = SceneObject::create("Frog")->addComponent<MovementPatternController>();
  frog->JumpObject = SceneObject::create("Body", frog->transform())->transform();
  frog->jumpCurve.keys = {{0, 0}, {1, 1}, {2, 0}};
  frog->settings = {createAsset<MovementPattern>(), MovementStyle::FreeJumping};
  frog->settings.MovementPattern->Type = Pattern::BezierCurve;
  frog->settings.MovementPattern->BezierCurve = curveTo({6, 8, 0});
  frog->onStart();
  int step = 0;
  // Walks in ticks of 0.05 s. The count lives outside, so a later call goes on from where the last
  // one stopped and no tick runs twice.
  const auto at = [&](float time) {
    for (; static_cast<float>(step) / 20 < time; ++step)
      frog->transform().setPosition(frog->GetNextPosition(static_cast<float>(step + 1) / 20, 0.05f));
    return frog->transform().position();
  };
  EXPECT_THAT(at(1), IsAt(0, 0, 0));
  // After a rest of one second the frog covers 0.5 in a quarter second along (0.6, 0.8). That is
  // the middle of the jump, where the body is highest.
  EXPECT_THAT(at(1.25f), IsAt(0.3f, 0, 0.4f));
  EXPECT_NEAR(frog->JumpObject->localPosition().y, 10, 0.01f);
  frog->ChangeDirection();
  // Turned in mid-air, it goes back in x by the 0.3 it had gained while z runs on to 0.8. It then
  // rests there until about 2.5 s, and the next jump leads to the other side.
  EXPECT_THAT(at(1.6f), IsAt(0, 0, 0.8f));
  EXPECT_THAT(at(2.45f), IsAt(0, 0, 0.8f));
  EXPECT_THAT(at(3.3f), IsAt(-0.6f, 0, 1.6f));
}

TEST(MovementPatterns, ADrawerTracesThePathFromItsObject) {
  TestWorld world;
  const auto drawer = SceneObject::create("Drawer")->addComponent<PathDrawer>();
  EXPECT_TRUE(drawer->lines().empty());
  drawer->transform().setPosition({10, 0, 0});
  drawer->pattern = createAsset<MovementPattern>();
  drawer->pattern->Type = Pattern::SineWave;
  drawer->pathLength = 1;
  drawer->sampleRate = 4;
  const std::vector<PathDrawer::Line> lines = drawer->lines();
  // Four path pieces, each followed by its sample line from the middle, and one middle line at the
  // end. Switching off the extras leaves the four.
  ASSERT_EQ(lines.size(), 9u);
  EXPECT_THAT(lines[0].to, IsAt(11, 0, 0.25f));
  EXPECT_THAT(lines[1].from, IsAt(10, 0, 0.25f)) << "on the middle line";
  EXPECT_THAT(lines[6].from, IsAt(9, 0, 0.75f));
  EXPECT_THAT(lines[8].to, IsAt(10, 0, 1));
  drawer->drawMiddleLine = drawer->drawSampleLines = false;
  EXPECT_EQ(drawer->lines().size(), 4u);
}

TEST(MissionCamera, StopsAtItsLimits) {
  TestWorld world;
  const auto camera = SceneObject::create("Camera")->addComponent<MissionCamera>();
  camera->LeftLimit = -1, camera->RightLimit = 2;
  // The camera moves against the drag, and in x alone. From 1 a drag of -5 would lead to 6 and
  // stops at 2; from there 9 would lead to -7 and stops at -1.
  for (const auto& [drag, x] : {std::pair{-1.0f, 1.0f}, {-5, 2}, {9, -1}}) {
    camera->MoveCamera({drag, 3, 3});
    EXPECT_THAT(camera->transform().position(), IsAt(x, 0, 0));
  }
}

}  // namespace
}  // namespace Quennet::Base
