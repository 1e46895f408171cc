/*
 * Draws small scenes without a window and checks single pixels. The fixture Drawing sets up a
 * world with a blue background, a camera and no ambient light; the tests place boxes and other
 * shapes, let a frame run with world.frames() and read colours back with at(). A change to the
 * scene shows only after the next frame. Values and keywords set on Graphics apply to the whole
 * scene, while those set on a material apply to whatever shares it. Two tests use a plain world
 * without a display, since materials and camera geometry need no picture.
 */
#include "engine/base/Log.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/graphics/GlobalValues.hpp"
#include "engine/graphics/Light.hpp"
#include "engine/graphics/LineRenderer.hpp"
#include "engine/graphics/LodGroup.hpp"
#include "engine/graphics/MeshRenderer.hpp"
#include "engine/graphics/ParticleSystem.hpp"
#include "engine/graphics/SkinnedMeshRenderer.hpp"
#include "engine/graphics/SpriteRenderer.hpp"
#include "engine/graphics/UiDrawList.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr int size = 100;
constexpr std::int32_t id(std::string_view name) { return Graphics::propertyId(name); }

// A small screen; the camera stands at z = -10 and sees 10 m by 10 m around the origin without perspective, so that
// pixel 50 + 10 x lies at x metres.
class Drawing : public testing::Test {
public:
  // The argument is optional because TEST_F creates the fixture without one. A derived fixture
  // passes its own number of samples.
  explicit Drawing(std::optional<int> samples = {})
      : world({.display = ApplicationSettings::Display::Offscreen,
            .screenWidth = size,
            .screenHeight = size,
            .samples = samples}) {
    camera = SceneObject::create("camera")->addComponent<Camera>();
    camera->transform().setPosition({0, 0, -10});
    camera->orthographic = true;
    camera->backgroundColor = {0, 0, 1, 1};
    // With no ambient light, a lit surface stays black unless a light reaches it.
    Graphics::setAmbientColor(Color::black);
  }

  // Two metres wide and high, half a metre deep, centred on its position. Each box gets a material
  // of its own, so changing it through sharedMaterial() leaves other boxes alone.
  static Ref<MeshRenderer> box(const Vector3& position, const Color& color, std::string_view shader = "Unlit") {
    const auto renderer = SceneObject::create("box")->addComponent<MeshRenderer>();
    renderer->transform().setPosition(position);
    renderer->setMesh(Mesh::box({2, 2, 0.5f}));
    renderer->setSharedMaterial(Material::create(shader));
    renderer->sharedMaterial()->setColor(Material::mainColor, color);
    return renderer;
  }

  // At a place in metres, as "rrggbb".
  static std::string at(float x, float y) {
    // Rows count upwards from the bottom: at(2, 1) reads pixel (70, 60).
    const Color32 c = Graphics::readPixel(toInt32(50 + x * 10), toInt32(50 + y * 10));
    // Six digits and the closing zero need seven bytes.
    char text[8];
    std::snprintf(text, sizeof text, "%02x%02x%02x", c.r, c.g, c.b);
    return text;
  }

  TestWorld world;
  Ref<Camera> camera;
};

class DrawingWithOneSample : public Drawing {
public:
  DrawingWithOneSample() : Drawing(1) {}
};

constexpr Color red{1, 0, 0}, green{0, 1, 0};

}  // namespace

TEST_F(Drawing, LightsABoxWhereItStands) {
  // Without gloss there is no highlight to add to the plain colour.
  box({2, 1, 0}, {1, 0.5f, 0}, "Lit")->sharedMaterial()->setFloat(id("_Gloss"), 0);
  const auto light = SceneObject::create("light")->addComponent<Light>();
  world.frames();
  // The box covers x from 1 to 3 and y from 0 to 2. The green of 0.5 becomes 127.5, rounded to
  // 0x80. The two blue points below lie just outside the left and lower edges.
  EXPECT_EQ(at(2, 1), "ff8000");  // the light shines straight on its front
  EXPECT_EQ(at(1.2f, 1.8f), "ff8000");
  EXPECT_EQ(at(0.8f, 1), "0000ff");
  EXPECT_EQ(at(2, -0.2f), "0000ff");

  // Now the light comes from behind, so the side facing the camera gets none.
  light->transform().setEulerAngles({0, 180, 0});
  world.frames();
  EXPECT_EQ(at(2, 1), "000000");
  Graphics::setAmbientColor(Color::white);
  world.frames();
  EXPECT_NE(at(2, 1), "000000");
}

TEST_F(Drawing, ShadowsFallNearTheCameraOnly) {
  camera->orthographic = false;
  const auto sun = SceneObject::create("sun")->addComponent<Light>();
  // At 45 degrees the light moves as far to the right as it moves forward. The red box stands 3 m
  // left of the wall's middle and 3 m before it, so its shadow falls on the middle.
  sun->transform().setEulerAngles({0, 45, 0});
  sun->shadowStrength = 1;
  const auto wall = box({0, 0, 0}, Color::white, "Lit"), before = box({}, red, "Lit");
  wall->transform().setLocalScale({9, 9, 1});
  wall->sharedMaterial()->setFloat(id("_Gloss"), 0);
  // Near, far and near again: the shadow must go with the distance and come back.
  for (const float z : {0.0f, 200.0f, 0.0f}) {
    wall->transform().setPosition({0, 0, z});
    before->transform().setPosition({-3, 0, z - 3});
    world.frames();
    EXPECT_EQ(at(0.05f, 0) == "000000", z == 0) << z;
    // Shows that the wall itself is lit and in view. At 210 m it is only about 7 pixels wide, so
    // the second point has to lie close to the middle.
    EXPECT_NE(at(0.05f, z == 0 ? 2.5f : 0.2f), "000000") << z;
  }
}

TEST_F(Drawing, WhatNoCameraCoversIsBlack) {
  world.frames();
  EXPECT_EQ(at(-4, 0), "0000ff");
  // The right half of the screen. The left half showed blue a frame ago and must not keep it.
  camera->viewport = {0.5f, 0, 0.5f, 1};
  world.frames();
  EXPECT_EQ(at(-4, 0) + at(4, 0), "0000000000ff");
}

TEST_F(Drawing, TheDriverTellsWhatItCan) {
  const Graphics::Device device = Graphics::device();
  EXPECT_TRUE(device.version.starts_with("OpenGL ") && device.version.find('.') != std::string::npos) << device.version;
  EXPECT_TRUE(device.hasTextureArrays && device.hasInstancing);
}

TEST_F(Drawing, OrdersByDepthQueueAndSortingOrder) {
  box({0, 0, 0}, red);
  box({0.5f, 0, 1}, green);  // behind
  const auto nearGlass = box({-3, 0, 0}, {1, 0, 0, 0.2f}, "Transparent");
  const auto farGlass = box({-3, 0, 2}, {0, 1, 0, 1}, "Transparent");
  world.frames();
  // Solid boxes hide by depth: green was created later but stands behind.
  EXPECT_EQ(at(0.5f, 0), "ff0000");
  EXPECT_EQ(at(1.3f, 0), "00ff00");
  // A fifth of red over four fifths of green: 0.2 * 255 = 0x33 and 0.8 * 255 = 0xcc.
  EXPECT_EQ(at(-3, 0), "33cc00");  // the near glass over the far one, although it came first

  // The higher number is drawn later, so the far glass now covers the near one in spite of its
  // distance.
  farGlass->sortingOrder = 1;
  world.frames();
  EXPECT_EQ(at(-3, 0), "00ff00");
  // The queue counts before the sorting order: the near glass is last again although its order is
  // lower.
  nearGlass->sharedMaterial()->setRenderQueue(3100);
  world.frames();
  EXPECT_EQ(at(-3, 0), "33cc00");
}

TEST_F(Drawing, CamerasHaveMasksOrderAndTargets) {
  const auto first = box({0, 0, 0}, red);
  first->object().setLayer(3);
  const auto second = SceneObject::create("second")->addComponent<Camera>();
  second->transform().setPosition({0, 0, -10});
  second->orthographic = true;
  // One bit for each layer. This camera sees layer 3 alone, the first one everything else, so the
  // red box can only come from here.
  second->cullingMask = 1 << 3;
  // Drawn after the first camera, over the right half of its picture.
  second->depth = 1;
  second->backgroundColor = green;
  second->viewport = {0.5f, 0, 0.5f, 1};
  camera->cullingMask = ~(1 << 3);
  world.frames();
  EXPECT_EQ(at(-0.5f, 0), "0000ff");
  EXPECT_EQ(at(4, 4), "00ff00");
  EXPECT_EQ(at(2.5f, 0), "ff0000");  // its middle is the middle of its part

  const auto target = RenderTexture::create(8, 8);
  // From now on the second camera leaves the screen alone, and its half shows the first camera's
  // blue again.
  second->targetTexture = target;
  second->viewport = {0, 0, 1, 1};
  world.frames();
  EXPECT_EQ(at(4, 4), "0000ff");
  ASSERT_EQ(target->readPixels().size(), 64u);
  EXPECT_EQ(target->readPixels()[0], Color32(green));
  // Row 4, column 4: next to the middle of the 8 by 8 picture, where the box is.
  EXPECT_EQ(target->readPixels()[4 * 8 + 4], Color32(red));
}

TEST_F(Drawing, BendAndFogReachEveryMaterial) {
  Graphics::setGlobalVector(id("_ViewPoint"), {0, 0, -10, 0});
  // The shift grows with the square of the distance: -0.03 * 10 * 10 = -3.
  Graphics::setGlobalFloat(id("_ConstantVCurveStrength"), -0.03f);  // 3 m down at 10 m
  // The material's own fog colour must have no effect: the fog below comes out in the global
  // green, not in this red.
  box({0, 0, 0}, red)->sharedMaterial()->setColor(id("_FogColor"), red);
  world.frames();
  EXPECT_EQ(at(0, 0), "0000ff");
  EXPECT_EQ(at(0, -3), "ff0000");
  // This keyword switches the bend off, so the box is back in its place.
  Graphics::setGlobalKeyword("EDITOR_EDIT_MODE", true);
  world.frames();
  EXPECT_EQ(at(0, 0), "ff0000");

  Graphics::setGlobalColor(id("_FogColor"), green);
  Graphics::setGlobalFloat(id("_FogDensity"), 10);
  world.frames();
  EXPECT_EQ(at(0, 0), "00ff00");
  // The fog now begins 20 m away, behind the box at 10 m.
  Graphics::setGlobalFloat(id("_FogOffset"), 20);
  world.frames();
  EXPECT_EQ(at(0, 0), "ff0000");
}

TEST_F(Drawing, SceneryGlowsInTheDarkAndDissolvesInThickFog) {
  // There is no light in this scene, so the white can only come from GLOW. The alpha of 0 does not
  // make the box transparent.
  const Asset<Material> material = box({0, 0, 0}, Color::white.withAlpha(0), "Lit")->sharedMaterial();
  material->enableKeyword("GLOW");
  material->enableKeyword("DISSOLVE");
  world.frames();
  EXPECT_EQ(at(0, 0), "ffffff");
  const int calls = Graphics::statistics().drawCalls;

  Graphics::setGlobalColor(id("_FogColor"), red);
  Graphics::setGlobalFloat(id("_FogDensity"), 0.14f);
  world.frames();
  EXPECT_NEAR(Graphics::readPixel(50, 50).r, 0.4f, 0.3f) << "half of it is the blue behind it";
  Graphics::setGlobalFloat(id("_FogDensity"), 0.2f);
  world.frames();
  EXPECT_EQ(at(0, 0), "0000ff");
  // Once fully dissolved, the box is not drawn at all, and the blue behind it shows instead of the
  // red of the fog.
  EXPECT_EQ(Graphics::statistics().drawCalls, calls - 1);
}

TEST_F(DrawingWithOneSample, DissolvesInWholePixels) {
  const Asset<Material> material = box({0, 0, 0}, red, "Lit")->sharedMaterial();
  // Makes the box red without a light.
  material->setColor(id("_Emission"), red);
  material->enableKeyword("DISSOLVE");
  for (const float opacity : {0.0f, 0.25f, 0.7f, 1.0f}) {
    material->setFloat(id("_Opacity"), opacity);
    world.frames();
    int solid = 0;
    // The 20 by 20 pixels that the box covers exactly.
    for (int x = 40; x < 60; ++x)
      for (int y = 40; y < 60; ++y) {
        const Color pixel = Graphics::readPixel(x, y);
        // With one sample a pixel is wholly red or wholly blue. More samples would blend the two
        // at the edges of the pattern.
        ASSERT_EQ(pixel.r + pixel.b, 1) << "mixed";
        solid += pixel.r == 1;
      }
    // The share of red pixels follows the opacity: 0.25 means about 100 of 400, give or take 24.
    EXPECT_NEAR(static_cast<float>(solid) / 400, opacity, 0.06f);
  }
}

TEST_F(Drawing, WhatBendsIntoViewIsDrawnThere) {
  const auto shape = box({0, 0, 0}, red);
  const struct {
    const char* name;
    float start, length, strength;
  } windows[] = {
      {"_Curve1", -15, 40, 0.03f}, {"_Curve2", -30, 25, 0.05f}, {"_VCurve1", -12, 30, 20}, {"_VCurve2", -8, 16, -30}};
  Graphics::setGlobalVector(id("_ViewPoint"), {0, 0, -10, 0});
  // Each window bends the world in its own way. Its strength goes back to 0 at the end of the
  // round, so that the next one is measured alone.
  for (const auto& [name, start, length, strength] : windows) {
    const auto set = [name = name](const char* part, float value) {
      Graphics::setGlobalFloat(id(std::string(name) + part), value);
    };
    set("Start", start);
    set("Length", length);
    set("Strength", strength);
    WorldBlock block;
    GlobalValues::fill(block, -1);
    // Works out on the processor how far the shader will shift a point at the origin. Both must
    // agree for the box to appear in the middle.
    const Vector3 offset = bendOffset(block, {});
    // Without a real shift the box would be seen in the middle anyway, and the check would prove
    // nothing.
    EXPECT_GT(offset.length(), 0.5f) << name;
    shape->transform().setPosition(offset * -1.0f);  // so that it is seen in the middle, wherever it stands
    world.frames();
    EXPECT_EQ(at(0, 0), "ff0000") << name;
    // Half a metre beyond the corner of the box, which must keep its size.
    EXPECT_EQ(at(1.5f, 1.5f), "0000ff") << name;
    set("Strength", 0);
  }
}

TEST_F(Drawing, MaterialsOverruleGlobalValues) {
  box({-3, 0, 0}, red);
  // The new material replaces the green one from box() and has no colour set, so it takes the
  // global one.
  box({3, 0, 0}, green)->setSharedMaterial(Material::create("Unlit"));
  Graphics::setGlobalColor(Material::mainColor, green);
  world.frames();
  EXPECT_EQ(at(-3, 0), "ff0000");
  EXPECT_EQ(at(3, 0), "00ff00");
}

TEST_F(Drawing, KeywordsChangeTheShape) {
  static std::string errors;
  // Collects whatever is logged while the keywords are tried, such as a complaint about a shader.
  // The string must stay empty.
  setLogHook([](std::string_view text, std::string_view, LogType) { errors += text; });
  const auto picture = Texture::create(1, 1);
  // The alpha of 100 is about 0.39 of full. CUTOUT drops such pixels and the black background
  // shows, while the other cases ignore it.
  picture->setPixels({Color32(0, 0, 255, 100)});
  const struct {
    const char* keyword;
    const char* left;  // at the left and right of a box whose texture is blue and rather transparent
    const char* right;
  } cases[] = {{"", "0000ff", "0000ff"},
      {"TINT_MASK", "00ff00", "00ff00"},  // blue stands for the third colour
      {"CUTOUT", "000000", "000000"},
      {"RADIAL_FILL", "000000", "0000ff"},
      {"ANIMATED_OBJECT", "0000ff", "0000ff"},
      {"FLIPBOOK", "0000ff", "0000ff"},

      {"IMAGE_BASED_FOG_ON", "ffffff", "ffffff"}};
  camera->backgroundColor = Color::black;
  const auto shape = box({0, 0, 0}, Color::white);
  for (const auto& [keyword, left, right] : cases) {
    const auto material = Material::create("Unlit");
    material->setTexture(Material::mainTexture, picture);
    material->setColor(id("_Color3"), green);
    // Half filled: with RADIAL_FILL the left half of the box is missing. Without that keyword the
    // value has no effect.
    material->setFloat(id("_fillAmount"), 0.5f);
    // The first case has an empty name and shows the plain shader.
    if (*keyword) material->enableKeyword(keyword);
    shape->setSharedMaterial(material);
    world.frames();
    EXPECT_EQ(at(-0.5f, 0), left) << keyword;
    EXPECT_EQ(at(0.5f, 0), right) << keyword;
  }
  setLogHook({});
  EXPECT_EQ(errors, "");
}

TEST_F(Drawing, MasksNest) {
  // Static, because the collector below has no captures and hands out a pointer to it that is used
  // while the frame is drawn.
  static UiDrawList list;
  // Adds a rectangle 10 units high as two triangles. A mask of 1 opens a level, -1 closes it, and
  // such a rectangle is not painted itself. The depth tells how many masks must already cover a
  // pixel.
  const auto add = [](float x, float width, const Color& color, int depth, int mask = 0, bool outside = false) {
    const auto first = static_cast<std::uint32_t>(list.vertices.size());
    for (const Vector2 corner : {Vector2(x, 0), Vector2(x, 10), Vector2(x + width, 10), Vector2(x + width, 0)})
      list.vertices.push_back({corner, {}, {}, color});
    UiDrawList::Batch batch;
    batch.firstIndex = static_cast<std::uint32_t>(list.indices.size());
    batch.indexCount = 6;
    batch.maskDepth = static_cast<std::uint8_t>(depth);
    batch.mask = static_cast<std::int8_t>(mask);
    batch.hidden = mask != 0;
    batch.outside = outside;
    for (const std::uint32_t index : {0u, 1u, 2u, 0u, 2u, 3u}) list.indices.push_back(first + index);
    list.batches.push_back(batch);
  };
  add(0, 60, Color::white, 0, 1);
  add(30, 60, Color::white, 1, 1);
  add(0, 100, red, 2);             // 30 to 60: within both
  add(0, 100, green, 2, 0, true);  // 0 to 30: within the outer, outside the inner
  // Closes the masks in reverse order with the same rectangles and depths they were opened with,
  // so that the count returns to zero for what follows.
  add(30, 60, Color::white, 1, -1);
  add(0, 60, Color::white, 0, -1);
  add(80, 10, Color::white, 0);  // no mask any more
  setUiCollector([](std::vector<UiLayer>& layers) { layers.push_back({&list, {}, 0, 5, {}}); });
  world.frames();
  std::string row;
  // Ten units are one metre, so 1.5 looks at unit 15. At 70 the inner mask lies outside the outer
  // one and counts for nothing, so neither red nor green appears.
  for (const float x : {1.5f, 4.5f, 7.0f, 8.5f, 9.5f}) row += at(x - 5, -4.5f) + " ";
  EXPECT_EQ(row, "00ff00 ff0000 0000ff ffffff 0000ff ");
  // The collector is global and would go on adding the list to later frames.
  setUiCollector(nullptr);
}

TEST_F(Drawing, BonesMoveTheSkin) {
  MeshData data = *Mesh::box({2, 2, 0.5f});
  // Ties each corner with full weight to bone 1, so the whole box follows the bone named moved and
  // ignores still.
  data.boneWeights.assign(data.vertices.size(), {{1, 0, 0, 0}, {1, 0, 0, 0}});
  data.bindPoses.resize(2);
  const auto skin = SceneObject::create("skin")->addComponent<SkinnedMeshRenderer>();
  skin->setSharedMesh(new Mesh(data));
  skin->setSharedMaterial(Material::create("Unlit"));
  for (const char* name : {"still", "moved"}) skin->bones.emplace_back(SceneObject::create(name)->transform());
  skin->bones[1]->setPosition({3, 0, 0});
  world.frames();
  EXPECT_EQ(at(0, 0), "0000ff");
  // The skin object itself is at the origin. Only the bone stands at x = 3.
  EXPECT_EQ(at(3, 0), "ffffff");

  // A shape lifts it by half its offsets; the shared mesh stays as it is.
  const Asset<Mesh> shared = skin->sharedMesh();
  shared->blendShapes = {{"lifted", std::vector<Vector3>(shared->vertices.size(), {0, 6, 0}), {}}};
  // A weight of 100 means the full offset, so 50 lifts by 3 of the 6 metres.
  skin->setBlendShapeWeight(0, 50);
  skin->setBlendShapeWeight(1, 50);  // there is none
  world.frames();
  EXPECT_EQ(at(3, 0), "0000ff");
  EXPECT_EQ(at(3, 3), "ffffff");
  EXPECT_EQ(shared->vertices, data.vertices);

  // Nothing of it stays when another mesh comes.
  const Asset<Mesh> other = shared->copy();
  // The copy has the blend shape too, and the weight of 50 still applies, so the box stays at y =
  // 3. Only the colour tells the new mesh.
  other->colors.assign(other->vertices.size(), red);
  skin->setSharedMesh(other);
  world.frames();
  EXPECT_EQ(at(3, 3), "ff0000");
}

TEST_F(Drawing, SpritesLinesAndParticlesTurnToTheCamera) {
  const auto picture = Texture::create(4, 2);
  // Without blending between texels each half of the sprite has one exact colour.
  picture->filter = Texture::Filter::Point;
  picture->setPixels({red, red, green, green, red, red, green, green});
  const auto sprite = SceneObject::create("sprite")->addComponent<SpriteRenderer>();
  // The rectangle cuts out columns 1 and 2 of the picture, one red and one green. The pivot is the
  // middle of the left edge, and one texel is one metre.
  sprite->setSprite(Sprite::create(picture, {1, 0, 2, 2}, {0, 0.5f}, 1));  // 2 m by 2 m, to the right of its place
  world.frames();
  EXPECT_EQ(at(0.5f, 0) + at(1.5f, 0) + at(-0.5f, 0), "ff000000ff000000ff");
  // Mirrors the picture within its rectangle. The sprite stays to the right of its place and does
  // not swing over the pivot.
  sprite->flipX = true;
  world.frames();
  EXPECT_EQ(at(0.5f, 0) + at(1.5f, 0), "00ff00ff0000");

  const auto line = SceneObject::create("line")->addComponent<LineRenderer>();
  line->setPoints({{-4, 2, 0}, {-4, 4, 0}, {0, 4, 0}});
  line->startWidth = line->endWidth = 0.6f;
  const auto particles = SceneObject::create("particles")->addComponent<ParticleSystem>();
  particles->transform().setPosition({-3, -3, 0});
  // Seen from the side, a flat shape fixed to this object would vanish. The particle must face the
  // camera all the same.
  particles->transform().setEulerAngles({0, 90, 0});
  particles->shape = ParticleSystem::Shape::Point;
  // No speed and no rate leave just the one particle from emit(1), at rest in its place.
  particles->startSpeed = particles->rate = 0;
  particles->emit(1);
  world.frames();
  // Two points on the line, then one in the angle between its arms, which must stay empty.
  EXPECT_EQ(at(-4, 3) + at(-2, 4) + at(-3, 3), "ffffffffffff0000ff");
  EXPECT_EQ(at(-3, -3) + at(-2.6f, -2.6f) + at(-3, -2), "ffffffffffff0000ff");
}

TEST_F(Drawing, MeshesMayLackListsAndBeLarge) {
  MeshData data;
  // Pushes the indices of the triangle beyond 65535, more than 16 bits can hold.
  data.vertices.resize(70000);
  for (const Vector2 corner : {Vector2(-1, -1), Vector2(-1, 1), Vector2(1, 1)}) data.vertices.emplace_back(corner);
  data.colors.assign(10, Color32(255, 0, 0));  // too short: absent
  data.triangles = {70000, 70001, 70002};
  const auto renderer = box({0, 0, 0}, Color::white);
  const Asset<Mesh> mesh = new Mesh(data);
  // Gives up the lists after the upload. The number of vertices and the bounds must still be known
  // afterwards.
  mesh->upload(false);
  renderer->setMesh(mesh);
  world.frames();
  // The triangle fills the upper left half of the square, so the point is taken there.
  EXPECT_EQ(at(-0.5f, 0.5f), "ffffff");
  EXPECT_TRUE(mesh->vertices.empty());
  EXPECT_EQ(mesh->vertexCount(), 70003);
  EXPECT_EQ(mesh->bounds.max, Vector3(1, 1, 0));
}

TEST_F(Drawing, TexturesAreDrawnIntoTextures) {
  const auto picture = Texture::create(2, 2);
  picture->setPixels({red, green, Color::white, Color::black});  // from the lower left
  const auto target = RenderTexture::create(8, 8, 0);
  Graphics::setActiveTarget(target);
  Graphics::clear(true, false, Color::clear);
  picture->filter = Texture::Filter::Point;
  // In a target 8 high, y = 6 counted from the top means the two lowest rows, which come first in
  // readPixels().
  Graphics::drawTexture({0, 6, 2, 2}, picture);  // at the bottom: its origin is the top left
  Graphics::setActiveTarget(nullptr);
  Graphics::copyTexture(*picture, *target, 7, 3);  // half of it hangs over
  const auto pixels = target->readPixels();
  EXPECT_EQ(pixels[0], Color32(red));
  EXPECT_EQ(pixels[1], Color32(green));
  EXPECT_EQ(pixels[8], Color32(Color::white));
  EXPECT_EQ(pixels[3], Color32(Color::clear));
  // Only the left column of the copy fits at x = 7. The next check looks at the start of the
  // following row, where an overhang that was not cut off would land.
  EXPECT_EQ(pixels[3 * 8 + 7], Color32(red));
  EXPECT_EQ(pixels[4 * 8], Color32(Color::clear));
}

TEST(Materials, AreSharedUntilAskedForOnesOwn) {
  TestWorld world;
  const auto shared = Material::create("Lit");
  const auto a = SceneObject::create("a")->addComponent<MeshRenderer>();
  const auto b = SceneObject::create("b")->addComponent<MeshRenderer>();
  a->setSharedMaterial(shared);
  b->setSharedMaterial(shared);
  // The first call of material() gives the renderer a copy of its own, and later calls return the
  // same copy. Neither b nor the shared material sees the change.
  a->material()->setColor(Material::mainColor, red);
  a->material()->enableKeyword("CUTOUT");
  EXPECT_EQ(a->material(), a->sharedMaterial());
  EXPECT_EQ(b->sharedMaterial(), shared);
  EXPECT_EQ(shared->getColor(Material::mainColor), Color::white);
  EXPECT_FALSE(shared->isKeywordEnabled("CUTOUT"));
  EXPECT_TRUE(shared->hasProperty(Material::mainColor));
  EXPECT_FALSE(shared->hasProperty(id("_Unknown")));
  EXPECT_EQ(shared->renderQueue(), 2000);
}

TEST(Cameras, FindPointsOnTheScreenWithoutADisplay) {
  TestWorld world;
  const auto camera = SceneObject::create("camera")->addComponent<Camera>();
  camera->transform().setPosition({1, 2, 3});
  camera->transform().setEulerAngles({20, 130, 0});
  for (const bool orthographic : {false, true}) {
    camera->orthographic = orthographic;
    const Vector3 ahead = camera->transform().transformPoint({0, 0, 7});
    // The screen is 540 by 960 here, so a point straight ahead lies at (270, 480), with its
    // distance of 7 m as z.
    EXPECT_LT(distance(camera->worldToScreen(ahead), {270, 480, 7}), 0.01f);
    const Vector3 corner = camera->screenToWorld({540, 960, 5});
    EXPECT_LT(distance(camera->worldToViewport(corner), {1, 1, 5}), 0.001f);
    const Vector3 local = camera->transform().inverseTransformPoint(corner);
    EXPECT_GT(local.x, 0);
    // Half the height in view: 5 m at any distance without perspective, and 5 * tan(30°), about
    // 2.89 m, at a distance of 5 m with it.
    EXPECT_NEAR(local.y, orthographic ? 5 : 5 * std::tan(30 * degreesToRadians), 0.001f);
    const Ray ray = camera->screenPointToRay({540, 960});
    // The cross product is close to zero only if the corner lies on the ray's line.
    EXPECT_LT((corner - ray.origin).cross(ray.direction).length(), 0.01f);
  }
}

TEST_F(Drawing, LodGroupsShowTheLevelForTheDistance) {
  const auto group = SceneObject::create("group")->addComponent<LodGroup>();
  // Both boxes stand in the same place, so the colour tells the level. The numbers are the least
  // share of the picture's height for each level, largest first. A box of 2 m fills more than the
  // whole height at 1.5 m, about 0.35 at 5 m, which selects green, and about 0.03 at 50 m, below
  // the last level, where nothing is drawn.
  group->levels = {{0.5f, {box({0, 0, 0}, red)}}, {0.1f, {box({0, 0, 0}, green)}}};
  camera->orthographic = false;
  const auto shownAt = [&](float z) {
    camera->transform().setPosition({0, 0, -z});
    world.frames();
    return at(0, 0);
  };
  EXPECT_EQ(shownAt(1.5f), "ff0000");
  EXPECT_EQ(shownAt(5), "00ff00");
  EXPECT_EQ(shownAt(50), "0000ff");
}
