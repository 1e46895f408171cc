/*
 * Checks effects that reach the whole picture: the curves of the road, the blending of scene
 * lights and the merging of still meshes. Curves and ambient light are read back from the global
 * state of Graphics, where the components under test write them, and not only from the components.
 * The tests with time step a TestWorld of ten frames a second; batching is called directly and
 * needs no frame.
 */
#include "engine/graphics/Graphics.hpp"
#include "engine/graphics/Light.hpp"
#include "engine/graphics/Material.hpp"
#include "engine/graphics/MeshRenderer.hpp"
#include "game/presentation/world/CurveController.hpp"
#include "game/presentation/world/LightValueLerpBase.hpp"
#include "game/presentation/world/RuntimeStaticBatchingForChildren.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

using engine::Graphics;
using engine::Ref;
using engine::SceneObject;

namespace {

float shown(std::string_view name) { return Graphics::globalFloat(Graphics::propertyId(name)); }

// The object stays inactive until everything is set, so that the component wakes with its light,
// duration and flag in place. Light and ambient light get the same intensity, which lets one
// number check both.
Ref<LightValueLerpBase> sceneLight(float intensity, float seconds, bool noLightChanges = false) {
  const auto object = SceneObject::create("Sun");
  object->setActive(false);
  object->addComponent<engine::AmbientLight>()->intensity = intensity;
  const auto light = object->addComponent<LightValueLerpBase>();
  light->mainLight = object->addComponent<engine::Light>();
  light->mainLight->intensity = intensity;
  light->transitionDuration = seconds;
  light->noLightChanges = noLightChanges;
  object->setActive(true);
  return light;
}

}  // namespace

TEST(CurvedWorld, BendsLeapfrogAheadOfThePlayer) {
  TestWorld world;
  const auto curves = SceneObject::create("World")->addComponent<CurveController>();
  const auto player = Gval::SetPlayerTransform(SceneObject::create("Player")->transform());
  // The ranges leave out their upper end, so the gap is 0 and each curve is 10 long, as the starts
  // expected below show.
  const CurveSettings settings{.CurveGap = {0, 1}, .CurveLength = {10, 11}, .HCurve1Strength = 2, .HCurve2Strength = 3};
  curves->ChangeCurveSettings(&settings);
  // Puts the fade at its full value; if the next call began it anew, _Curve2Strength would not be
  // the whole 3 at the end.
  curves->CurveStrength = 1;
  curves->ChangeCurveSettings(&settings);  // the same ones don't fade in anew

  const struct {
    float z, firstStart, secondStart, deviation;
  } road[] = {{0.5f, 0, 10, 2}, {5, 0, 10, 0}, {6, 0, 10, -2}, {11, 20, 10, 3}, {50, 50, 60, 0}};
  for (const auto& place : road) {
    player->setPosition({0, 0, place.z});
    world.frames();
    EXPECT_EQ(shown("_Curve1Start"), place.firstStart) << place.z;
    EXPECT_EQ(shown("_Curve2Start"), place.secondStart) << place.z;
    EXPECT_EQ(curves->GetXDeviation(), place.deviation) << place.z;
  }
  EXPECT_EQ(shown("_Curve2Strength"), 3);
  EXPECT_GT(shown("_FogDensity"), 0);
  // Global shader values don't belong to any object, so they have to be cleared explicitly.
  CurveController::Reset();
  EXPECT_EQ(shown("_Curve2Strength"), 0);
}

TEST(SceneLight, BlendsOnFromWhatIsOnTheScreen) {
  TestWorld world;
  const auto lasting = sceneLight(1, 0.5f);
  const auto expectIntensity = [&](float intensity) {
    EXPECT_NEAR(lasting->mainLight->intensity, intensity, 1e-4f);
    EXPECT_NEAR(Graphics::ambientIntensity(), intensity, 1e-4f);
  };
  // A light that comes later only hands over its values: its own light is switched off and the
  // lasting one blends towards them.
  EXPECT_FALSE(sceneLight(3, 1)->mainLight->enabled());
  expectIntensity(1);
  world.frames(5);
  // Half of the newcomer's one second has passed: 1 + (3 - 1) * 0.5 = 2. With the lasting light's
  // 0.5 seconds it would already be 3.
  expectIntensity(2);

  sceneLight(12, 1);
  world.frames();
  // The new blend starts at the 2 on the screen, not at the unreached 3: 2 + (12 - 2) * 0.1 = 3.
  expectIntensity(3);
  sceneLight(7, 0);
  // A duration of 0 takes effect at once, without a frame.
  expectIntensity(7);
  // With noLightChanges set, the newcomer's 1 is ignored and 7 remains.
  sceneLight(1, 0, true);
  world.frames(2);
  expectIntensity(7);

  lasting->transitionDuration = 1;
  lasting->setIntensity(17);
  lasting->setAmbientIntensity(17);
  world.frames();
  // One tenth of the way from 7 to 17. The duration had to be set for this; 0.5 seconds would give
  // 9.
  expectIntensity(8);
}

TEST(StaticBatching, MakesOneMeshOfEachMaterialWhereThingsStood) {
  TestWorld world;
  const auto root = SceneObject::create("Root");
  // Away from the origin, a merged mesh that mixed up local and world positions would show in its
  // bounds.
  root->transform().setPosition({100, 0, 0});
  const auto stone = engine::createAsset<engine::Material>(), wood = engine::createAsset<engine::Material>();
  const auto box = [](Ref<engine::Transform> parent, float x, const engine::Asset<engine::Material>& material) {
    const auto renderer = SceneObject::create("Box", parent)->addComponent<engine::MeshRenderer>();
    renderer->transform().setLocalPosition({x, 0, 0});
    renderer->setMesh(engine::Mesh::box());
    renderer->setSharedMaterial(material);
    return renderer;
  };
  box(root->transform(), 2, stone);
  box(SceneObject::create("Holder", root->transform())->transform(), 8, stone);
  const auto group = SceneObject::create("Group", root->transform())->addComponent<RuntimeStaticBatchGroup>();
  const auto unlisted = box(group->transform(), 0, wood);
  group->groups = {{{box(group->transform(), 4, wood)->transform(), nullptr}}};

  root->addComponent<RuntimeStaticBatchingForChildren>()->StaticBatchObjectsAdvanced();
  auto drawn = root->getComponentsInChildren<engine::MeshRenderer>();
  // The merged originals stay in the hierarchy with their renderers disabled, so only what is
  // still drawn may count.
  std::erase_if(drawn, [](const auto& renderer) { return !renderer->enabled(); });
  ASSERT_EQ(drawn.size(), 3u);
  // A box in a group that is not listed there keeps its own renderer, although it shares its
  // material with a listed one.
  EXPECT_EQ(drawn[0], unlisted);
  EXPECT_EQ(drawn[1]->sharedMaterial(), stone);
  // The two stone boxes have their centres at 102 and 108 and reach 0.5 to each side; the one
  // under Holder is merged too, so depth doesn't matter.
  EXPECT_EQ(drawn[1]->bounds(), engine::Bounds({101.5f, -0.5f, -0.5f}, {108.5f, 0.5f, 0.5f}));
  EXPECT_EQ(drawn[2]->sharedMaterial(), wood);
}
