/*
 * Tests how a courier is put together, animated and followed. The assembly tests build a small
 * character by hand: `Init()` chooses parts and queues jobs, and the jobs place the textures in a
 * shared atlas and merge the meshes for the levels of detail. The courier tests load the game's
 * assets, check the looks of the characters and drive the animator word by word. The last two
 * watch a shadow and a follower over a number of frames.
 */
#include "engine/graphics/MeshRenderer.hpp"
#include "engine/graphics/SkinnedMeshRenderer.hpp"
#include "engine/scene/Transform.hpp"
#include "game/presentation/characters/AccessoriesAsset.hpp"
#include "game/presentation/characters/CharacterInfoAsset.hpp"
#include "game/presentation/characters/CharacterModelAsset.hpp"
#include "game/presentation/characters/ShadowController.hpp"
#include "game/presentation/characters/SimpleTargetFollower.hpp"
#include "game/presentation/followers/TargetFollower.hpp"
#include "game/runner/skills/GadgetData.hpp"
#include "tests/support/Couriers.hpp"
#include "tests/support/TestErrors.hpp"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>
#include <sstream>

namespace {

using engine::Color32;
using engine::SceneObject;
using testing::HasSubstr;
using Category = CustomizationPartCategory;

engine::Asset<engine::Texture> square(int size) { return engine::Texture::create(size, size); }

// An atlas of 64 by 64, and a customisable character of a glove, a torso, an antenna and a choice of hats.
class AssemblyTest : public testing::Test, public TestWorld {
protected:
  AssemblyTest() {
    // 64 by 64 gives room for 16 textures of 16 by 16, thus for four characters of four parts.
    atlaser->atlasWidth = atlaser->atlasHeight = 64;
    asset->targetCharacter = Character::CustomBrinmo;
    // The list is indexed by category. Wearing the full helmet takes off the antenna.
    asset->customizationSlotConflicts.resize(engine::toInt(Category::MAX));
    asset->customizationSlotConflicts[engine::toInt(Category::HelmetFull)].conflicts =
        CustomizationPartCategoryFlags::Antenna;
    using Colors = CharacterRendererAsset::Colors;
    // The order counts: the choice and colour lists of the tests have one entry for each slot in
    // this order, and the glove stands before the torso whose colour it takes up.
    asset->customizationSlots = {
        {.slot = CustomatizationType::Gloves, .choices = {{0, true, {Colors(white)}, {part(Category::Glove_LR)}}}},
        {.slot = CustomatizationType::Torso,
            .choices = {{0, false, {Colors(red), Colors(blue)}, {part(Category::Body)}}}},
        {.slot = CustomatizationType::Antenna, .choices = {{0, false, {}, {part(Category::Antenna)}}}},
        {.slot = CustomatizationType::Accessory,
            .choices = {{0, false, {}, {part(Category::Hat)}}, {0, false, {}, {part(Category::HelmetFull)}}}}};
    asset->meshLods = {{box, engine::Mesh::quad()}};
    character = makeCharacter();
  }

  CharacterRendererAsset::BodyPart part(Category category) { return {category, box, square(16)}; }
  engine::Ref<CharacterRenderer> makeCharacter() {
    const auto made = SceneObject::create("Model")->addComponent<CharacterRenderer>();
    made->myRenderer = made->object().addComponent<engine::SkinnedMeshRenderer>();
    made->myRenderer->setSharedMaterial(engine::Material::create("Lit"));
    // Limits of distance: 10 already shows the second level, 100 shows nothing.
    made->lodGroups = {{10}, {100}};
    made->rendererAsset = asset;
    return made;
  }
  void assemble(std::vector<int> choices = {},
      std::vector<int> colors = {},
      int bodyColor = -1,
      const GadgetItem* gadget = nullptr) {
    // `Init()` queues the work; nothing is merged before the jobs have run. Empty lists mean the
    // default choices.
    character->Init(Character::CustomBrinmo, jobs, atlaser, choices, colors, bodyColor, -1, gadget);
    while (!jobs.AllDone()) jobs.Update(1);
  }
  const auto& parts() { return character->lodGroups[0].combineSkinnedMeshes; }
  std::string worn() {
    std::string names;
    for (const auto& each : parts()) names += std::string(engine::nameOf(each.category)) + ' ';
    return names;
  }
  // The first false forbids a further atlas, so a full one gives an invalid placement.
  auto add(int size) { return atlaser->AddTexture(square(size), false, true, false, false); }

  static constexpr Color32 white{255, 255, 255}, red{255, 0, 0}, blue{0, 0, 255};
  TestErrors errors;
  JobQueue jobs;
  engine::Asset<engine::Mesh> box = engine::Mesh::box();
  engine::Asset<CharacterRendererAsset> asset = engine::createAsset<CharacterRendererAsset>();
  engine::Ref<RuntimeTextureAtlaser> atlaser = SceneObject::create("Atlaser")->addComponent<RuntimeTextureAtlaser>();
  engine::Ref<CharacterRenderer> character;
};

TEST_F(AssemblyTest, TheAtlasFillsColumnByColumn) {
  for (int i = 0; i < 16; ++i) {
    const auto place = add(16);
    EXPECT_EQ(std::pair(place->pixelOffsetX, place->pixelOffsetY), std::pair(i / 4 * 16, i % 4 * 16));
  }
  // The 16 places are taken. That is no error, just an invalid placement; when allowed to, the
  // atlaser opens a second atlas for the next texture.
  EXPECT_FALSE(add(16)->IsValid());
  EXPECT_EQ(errors.take(), "");
  EXPECT_TRUE(atlaser->AddTexture(square(64), true, true, false, false)->IsValid());
  EXPECT_EQ(atlaser->runtimeTextureAtlases.size(), 2u);
}

TEST_F(AssemblyTest, PlacesNeverOverlapAndEndWithTheirAtlas) {
  std::set<std::pair<int, int>> taken;
  std::vector<RuntimeTextureAtlaser::Placement> places;
  // Together these are 4350 pixels for an atlas of 4096, so at least one must be refused.
  for (const int size : {20, 8, 30, 5, 16, 24, 9, 8, 40, 8, 16, 8}) {
    const auto place = add(size);
    if (!place->IsValid()) continue;
    places.push_back(place);
    for (int x = place->pixelOffsetX; x < place->pixelOffsetX + size; ++x)
      for (int y = place->pixelOffsetY; y < place->pixelOffsetY + size; ++y)
        ASSERT_TRUE(x < 64 && y < 64 && taken.emplace(x, y).second);
  }
  EXPECT_GE(places.size(), 6u);
  // The last true asks for reuse: a texture that is already placed gives its old placement.
  EXPECT_EQ(atlaser->AddTexture(places[1]->texture, false, true, false, true), places[1]);

  // Discarding ends the placements handed out before but not the atlas, which takes new textures
  // again.
  atlaser->runtimeTextureAtlases[0]->DiscardContents(true);
  EXPECT_FALSE(places[0]->IsValid());
  const auto later = add(8);
  EXPECT_TRUE(later->IsValid());
  atlaser->DestroyAllAtlases();
  EXPECT_FALSE(later->IsValid());
}

TEST_F(AssemblyTest, MergesThePartsForEachLevelOfDetail) {
  assemble();
  const auto near = character->lodGroups[0].mesh, far = character->lodGroups[1].mesh;
  // Four boxes of 24 vertices. The indices of the fourth must be moved behind the 72 vertices of
  // the three before it.
  ASSERT_EQ(near->vertexCount(), 4 * 24);
  EXPECT_EQ(near->triangles.back(), box->triangles.back() + 3 * 24);
  // The upper right corner of the second part's texture, which lies at (0, 16).
  EXPECT_EQ(near->uv[0][24 + 2], engine::Vector2(0.25f, 0.5f));
  // 16 / 64 = 0.25 and (16 + 16) / 64 = 0.5. In the far mesh the parts are quads of four vertices,
  // so the same corner is 4 + 2.
  EXPECT_EQ(far->uv[0][4 + 2], engine::Vector2(0.25f, 0.5f));
  EXPECT_EQ(character->myRenderer->sharedMesh(), near);
  character->UpdateLod(10);
  EXPECT_EQ(character->myRenderer->sharedMesh(), far);
  character->UpdateLod(100);
  EXPECT_FALSE(character->myRenderer->sharedMesh());

  assemble();
  // Dressing again must let go of the old mesh; the test's own reference is the one left.
  EXPECT_EQ(near->owners(), 1);
  EXPECT_EQ(errors.take(), "");
}

TEST_F(AssemblyTest, ChoosesPartsAndColours) {
  // Choices are held within the list: -5 gives the first hat, and colour 99 the last colour of the
  // torso, which is blue.
  assemble({0, 0, 0, -5}, {0, 99, 0, 0});
  EXPECT_EQ(worn(), "Glove_LR Body Antenna Hat ");
  EXPECT_EQ(parts()[0].colors.color1, white);
  EXPECT_EQ(parts()[0].colors.color3, blue);  // of the body, which came later

  GadgetItem gadget;
  gadget.gadgetPart = {Category::Goggles, box};  // without a texture
  // The 7 ends at the second and last choice, the helmet, which drives out the antenna. Body
  // colour 0 wins over the torso's own choice 1, so the glove takes red. The gadget adds its part
  // without needing a texture.
  assemble({0, 0, 0, 7}, {0, 1, 0, 0}, 0, &gadget);
  EXPECT_EQ(worn(), "Glove_LR Body HelmetFull Goggles ");
  EXPECT_EQ(parts()[0].colors.color3, red);
  EXPECT_EQ(errors.take(), "");

  // One colour for four slots: both lists are thrown away, so the hat is back although choice 1
  // was the helmet.
  assemble({0, 0, 0, 1}, {0});
  EXPECT_EQ(errors.take(), "Override color choices did not match with slot count\n");
  EXPECT_EQ(worn(), "Glove_LR Body Antenna Hat ");
}

TEST_F(AssemblyTest, CharactersShareAMaterialUntilTheAtlasIsFull) {
  std::vector<engine::Asset<engine::Material>> materials;
  for (int i = 0; i < 5; ++i) {
    character = makeCharacter();
    assemble();
    materials.push_back(character->myRenderer->sharedMaterial());
  }
  // The first four characters fill the 16 places of one atlas and share its material. The fifth
  // needs four more and moves to the second atlas.
  EXPECT_EQ(materials[0], materials[3]);
  EXPECT_EQ(
      materials[4]->getTexture(engine::Material::mainTexture), atlaser->runtimeTextureAtlases.at(1)->outputTexture);
  EXPECT_EQ(errors.take(), "");
}

TEST_F(AssemblyTest, ReportsATextureTooLargeForTheFirstAtlas) {
  asset->customizationSlots[0].choices[0].combineSkinnedMeshes[0].texture = square(72);
  assemble();
  EXPECT_THAT(errors.take(),
      testing::AllOf(HasSubstr("Could not add texture to clean atlas. MaxMeshes 4"),
          HasSubstr("CombineSkinnedMeshes failed at lodIndex 0")));
}

TEST_F(AssemblyTest, JobsOfAGoneOrRedressedCharacterComeToNothing) {
  const auto gone = makeCharacter();
  gone->Init(Character::CustomBrinmo, jobs, atlaser);
  engine::destroyNow(gone->object());
  character->Init(Character::CustomBrinmo, jobs, atlaser);
  assemble({0, 0, 0, 1}, {0, 0, 0, 0});
  // Three `Init()` calls have left jobs in the queue: of a destroyed character, of an outdated
  // dressing, and of the one that counts. The atlas must hold the glove, torso and helmet textures
  // of the last one alone.
  EXPECT_EQ(atlaser->runtimeTextureAtlases[0]->atlasedTextures.size(), 3u);
  EXPECT_EQ(character->instantiatedAssets.size(), 2u);
  EXPECT_EQ(errors.take(), "");
}

TEST_F(AssemblyTest, RecordedBytesBelongToSlotTypes) {
  // Two slots of an impossible type are put at the end. Both are read as 0, and the report comes
  // for the first of them, index 4.
  asset->customizationSlots.insert(asset->customizationSlots.end(), 2, {CustomatizationType::COUNT});
  std::int8_t choices[10] = {1, 2, 3, 4, 5, -6, 7, 8, 9, 10}, colors[10] = {11};
  std::vector<int> slotChoices, slotColors;
  asset->CustomizationBytesToChoicesArrays(choices, colors, 10, slotChoices, slotColors);
  // A slot looks up the byte of its type, not of its place: the glove comes first here but reads
  // byte 7, the torso byte 0, the antenna byte 1 and the accessory byte 5.
  EXPECT_THAT(slotChoices, testing::ElementsAre(8, 1, 2, -6, 0, 0));
  EXPECT_THAT(slotColors, testing::ElementsAre(0, 11, 0, 0, 0, 0));
  EXPECT_EQ(errors.take(), "CustomizationSlot value oob 11 at slot index 4 asset \n");
  asset->FillCustomizationChoicesToBytes(choices, colors, 10);
  // The other way round, the four known slots write 0 to bytes 0, 1, 5 and 7; bytes without a slot
  // keep what they had.
  EXPECT_THAT(choices, testing::ElementsAre(0, 0, 3, 4, 5, 0, 7, 0, 9, 10));
}

// --- the hero's content

TEST(Courier, EveryCharacterIsAssembledAndEverySkinHasColoursOfItsOwn) {
  Couriers world(engine::ApplicationSettings::Display::Offscreen);
  TestErrors errors;
  const auto catalogue = world.load<CharacterInfoAsset>("XFiles/Characters.asset");
  std::set<std::vector<float>> looks;
  for (int id = 1; id < engine::toInt(Character::COUNT); ++id) {
    const auto character = static_cast<Character>(id);
    EXPECT_TRUE(catalogue->GetCharacterInfo(character).characterModelAsset->model);
    const auto renderer = world.assemble(character);
    ASSERT_EQ(renderer->rendererAsset->targetCharacter, character);
    EXPECT_LT(renderer->lodGroups[1].mesh->triangles.size() * 2, renderer->lodGroups[0].mesh->triangles.size());
    // From here on just Mabbet and the ids from `Mabbet_Colour01_` on are compared.
    if (character != Character::Mabbet && character < Character::Mabbet_Colour01_) continue;

    const auto atlas = renderer->myRenderer->sharedMaterial()->getTexture(engine::Material::mainTexture);
    const auto pixels = static_cast<engine::RenderTexture&>(*atlas).readPixels();
    // The texture coordinate of the first vertex, scaled to an atlas of 256 by 256; row times 256
    // plus column finds the pixel, which must show the colour of the first part.
    const engine::Vector2 face = renderer->lodGroups[0].mesh->uv[0].front() * 256;
    const auto& parts = renderer->lodGroups[0].combineSkinnedMeshes;
    EXPECT_EQ(
        pixels.at(static_cast<std::size_t>(face.y) * 256 + static_cast<std::size_t>(face.x)), parts[0].colors.color3);
    const engine::Color hat = parts.back().colors.color1;
    EXPECT_TRUE(looks.insert({hat.r, hat.g, hat.b}).second);
  }
  EXPECT_EQ(errors.take(), "");
}

TEST(Courier, TheCataloguesAnswerAndReportWhatTheyLack) {
  Couriers world;
  TestErrors errors;
  const auto catalogue = world.load<CharacterInfoAsset>("XFiles/Characters.asset");
  using enum AnimationClipType;
  for (const auto& [type, clip] : {std::pair(Slide, "Slide"),
           {Quick_Roll, "Roll"},
           {Yrrels_Wall_Climb_Collide, "Bump"},
           {Yrrels_Wall_Climb_end, "Vault"},
           {Yrrels_Lift_Phase_3_Bounce, "Bounce"},
           {Yrrels_Stumble, "Stumble"}})
    EXPECT_EQ(catalogue->GetAnimationClip(type),
        world.load<engine::AnimationClip>("Characters/Clips/" + std::string(clip) + ".clip"))
        << engine::nameOf(type);
  const auto model = catalogue->GetCharacterInfo(Character::Mabbet).characterModelAsset;
  EXPECT_GT(model->runController->clipLength("Yrrels_MM_Idle_Stattoken"), 0);

  // Unknown ids are answered with an entry without a model, or with false, instead of failing;
  // each leaves a line in the log.
  EXPECT_FALSE(catalogue->GetCharacterInfo(Character::None).characterModelAsset);
  EXPECT_FALSE(catalogue->IsCopy(Character(200)));
  model->stuntClipOverrides = {{VehicleType::Scooter, {}, {"Flip"}}};
  EXPECT_EQ(model->GetStuntTrigger(VehicleType::Scooter, 0), "Flip");
  EXPECT_EQ(model->GetStuntTrigger(VehicleType::Scooter, 1), "");
  EXPECT_EQ(errors.take(), "Character oob 0\nCharacter oob 200\nUnable to get vehicle stunt trigger\n");

  const auto accessories = world.load<AccessoriesAsset>("XFiles/Accessories.asset");
  EXPECT_TRUE(accessories->HasAccessoryThisMechanic(AccessoryType::Cape, AccessoryMechanicFlags::Glide));
  EXPECT_FALSE(accessories->HasAccessoryThisMechanic(AccessoryType::Crown, AccessoryMechanicFlags::Glide));
  EXPECT_TRUE(accessories->HasAppearanceFlag(AccessoryType::Crown, AccessoryAppearanceFlags::None));
  EXPECT_FALSE(accessories->HasAppearanceFlag(AccessoryType::None, AccessoryAppearanceFlags::None));
}

// "+Name" and "-Name" set a bool, "Name=1" a float, "Name" a trigger; "/" is a frame, ">State" looks a moment later.
TEST(Courier, TheControllerFollowsWhatTheRunnerTellsIt) {
  Couriers world;
  for (const char* const story :
      {"Jump -OnGround >JumpRight Jump >Somersault LandQuickly >Dive +OnGround Roll >Roll Run >Run",
          "Run / Slide >Slide Jump -OnGround / Drop / +OnGround Land / / Run / Slide >Slide",
          "+ClimbCollide -OnGround >Bump -ClimbCollide +Climbing Climb >Climb +WallClimbStopped >Hang "
          "-WallClimbStopped >Climb -Climbing >Vault +OnGround Run >Run",
          "WallRunDirection=-1 +WallRun >WallRunLeft +WallRunJump >WallJump -WallRun -WallRunJump Land / Run >Run",
          "Zipline >Rope Zipline Drop -OnGround >Fall Zipline >Rope Zipline Run >Run",
          "-OnGround Drop >Fall +LiftingUp >Carried -LiftingUp +LiftFalling >Fall -LiftFalling +LiftBounce >Bounce "
          "-LiftBounce Run >Run",
          "-OnGround Drop / StumbleFall >Plummet +OnGround +Stumble >Stumble Run >Run -OnGround Drop >Fall +OnGround "
          "Land "
          "/ Run >Run",
          "BoostCollision >KnockedDown Run >Run OutOfStamina >OutOfBreath Run >Run",
          "Fidget / +Finish >Finish Idle >Cheer FidgetType=1 Fidget >Wave"}) {
    // A new courier for each story, so no trigger or bool is left over from the one before.
    const auto animator = world.place("Characters/Courier")->getComponent<engine::Animator>();
    std::istringstream words(std::string("Prepare >Ready +OnGround Run >Run ") + story);
    for (std::string word; words >> word;) {
      const std::size_t equals = word.find('=');
      // The first sign decides, so the minus in WallRunDirection=-1 is part of the number and does
      // not clear a bool.
      if (word == "/") {
        world.frames();
      } else if (word[0] == '>') {
        // The state is asked for after 20 frames, when blending has had time to end; a lone "/"
        // gives the triggers one frame to be noticed.
        world.frames(20);
        EXPECT_TRUE(animator->currentState().isName(word.substr(1))) << word << " in " << story;
      } else if (word[0] == '+' || word[0] == '-') {
        animator->setBool(word.substr(1), word[0] == '+');
      } else if (equals != word.npos) {
        animator->setFloat(word.substr(0, equals), std::stof(word.substr(equals + 1)));
      } else {
        animator->setTrigger(word);
      }
    }
  }
}

TEST(Courier, TheSecondHalfOfTheRunMirrorsTheFirstAndLeadsBackToIt) {
  Couriers world;
  const auto animator = world.place("Characters/Courier")->getComponent<engine::Animator>();
  const auto foot = [&](const std::string& side, float time) {
    // Jumps to a point of the clip and poses the bones there; the step of 0 lets no time pass.
    animator->play("Run", 0, time);
    animator->step(0);
    return animator->transform().find("Body/Hips/Leg" + side + "/Knee/Foot")->position();
  };
  // Turned over in x, the right foot at 0.45 must lie where the left one is at 0.95.
  for (const float time : {0.0f, 0.2f, 0.45f})
    EXPECT_LT(distance(foot("R", time) * engine::Vector3(-1, 1, 1), foot("L", time + 0.5f)), 0.001f);
  // A pose that does not move could pass the check above, so the foot must be elsewhere after half
  // a round.
  EXPECT_GT(distance(foot("R", 0), foot("R", 0.5f)), 0.5f);
  EXPECT_LT(distance(foot("R", 0.999f), foot("R", 0)), 0.02f);
}

// --- followers

TEST(Followers, TheShadowStaysOnTheGroundAndShrinksWithHeight) {
  Couriers world;
  const auto shadow = world.place("Templates/MainCharacterShadow");
  const auto controller = shadow->getComponent<ShadowController>();
  const auto spot = shadow->getComponentInChildren<engine::MeshRenderer>()->sharedMaterial();
  const float alpha = spot->getColor(engine::Material::mainColor).a;
  controller->Target = shadow->getComponent<SimpleTargetFollower>()->Target =
      SceneObject::create("Runner")->transform();
  // At half the height at which the shadow vanishes, size and alpha are half; x and z follow the
  // runner while y stays 0.
  controller->Target->setPosition({3, controller->ZeroScaleHeight / 2, 40});
  world.frames(60);
  EXPECT_EQ(shadow->transform().position(), engine::Vector3(3, 0, 40));
  EXPECT_NEAR(shadow->transform().localScale().x, 0.5f, 0.001f);
  EXPECT_FLOAT_EQ(spot->getColor(engine::Material::mainColor).a, alpha / 2);
}

TEST(Followers, EachAxisFollowsInItsOwnWay) {
  TestWorld world;
  const auto follower = SceneObject::create("Follower")->addComponent<TargetFollower>();
  engine::Transform& target = SceneObject::create("Target")->transform();
  follower->transform().setPosition({0, 0, -5});
  using Style = TargetFollower::UpdateStyle;
  follower->Settings = {.X = {Style::Instant, TargetFollower::UpdateInterval::Triggered},
      .Y = {.AxisStyle = Style::Smooth, .Smoothening = 20},
      .Z = {.AxisStyle = Style::InSeconds, .Offset = TargetFollower::OffsetType::Automatic, .Smoothening = 0.4f}};
  // The automatic offset is taken here, from -5 to 0, so the follower is placed before this call
  // and the target moved after it.
  follower->SetTarget(target);
  target.setPosition({3, 5, 8});
  world.frames(2);
  // X waits for a trigger. Y has gone 4 of its 5. Z heads for 8 - 5 = 3 and has covered half of
  // the 8 units.
  EXPECT_LT(distance(follower->transform().position(), {0, 4, -1}), 0.001f);
  follower->TriggerAll(false);
  world.frames();
  EXPECT_EQ(follower->transform().position().xy(), engine::Vector2(3, 5));

  target.setPosition({});
  // The start-up ride comes from above with a tilt: after 20 frames it is still 6 high and tilted
  // by 5 degrees, after 41 it is exactly at the target's height and rotation is switched off.
  follower->SetupStartupSettings();
  world.frames(20);
  EXPECT_NEAR(follower->transform().position().y, 6, 0.01f);
  EXPECT_NEAR(follower->transform().eulerAngles().x, 5, 0.01f);
  world.frames(21);
  EXPECT_EQ(follower->transform().position().y, 0);
  EXPECT_FALSE(follower->UpdateRotation);
}

}  // namespace
