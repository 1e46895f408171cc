// What is seen of the gadgets. With PICTURES=folder each is drawn, at rest and in use.
#include "engine/animation/Animator.hpp"
#include "engine/graphics/Mesh.hpp"
#include "engine/graphics/Texture.hpp"
#include "engine/ui/Image.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/meta/progress/GadgetProgressModule.hpp"
#include "game/opponents/race/MultiplayerController.hpp"
#include "game/presentation/characters/CharacterRenderer.hpp"
#include "game/runner/skills/GadgetData.hpp"
#include "game/runner/skills/GadgetSystem.hpp"
#include "game/runner/skills/PlayerSkills.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "tests/runner/Course.hpp"

#include <gmock/gmock.h>

#include <algorithm>

namespace {

// A pose that is still being blended in or out does not count, so a true answer means that the
// layer has settled on it.
bool showsGadgetPose(const char* pose) {
  constexpr int gadgetLayer = 2;
  const engine::Animator& animator = *Course::hero().MyAnimator;
  return animator.currentState(gadgetLayer).isName(pose) && !animator.inTransition(gadgetLayer);
}

// Counts the gadget's part among the skinned meshes of the first level of detail. It must be there
// exactly once, so a part that is put on twice fails like one that is missing.
bool wearsGadget(const char* id) {
  const auto& worn = Course::hero().characterRenderer->lodGroups.front().combineSkinnedMeshes;
  const auto& part = ResLoad::instance->GeneralConfigs->GadgetData->GetGadget(id)->gadgetPart;
  return std::ranges::count(worn, part) == 1;
}

// Returns the picture on the race display, or null if it shows no gadget.
engine::Asset<engine::Sprite> shownPicture() {
  const auto display = GUIPanels::instance->GetInstance(GUIPANEL::UiCanvas_GamePlay);
  // An inactive parent hides the icon as well, which is why the whole hierarchy is asked and not
  // the icon's own flag.
  const auto icon = display->transform().find("Content/Race/Gadget/Icon")->getComponent<engine::Image>();
  return icon->object().activeInHierarchy() ? icon->sprite() : nullptr;
}

}  // namespace

TEST(Gadgets, AreWornAndShowTheirPoseOnlyDuringTheirMovement) {
  using enum SWIPETYPE;
  // Each row gives the track and the swipes that bring about the movement in which the pose is
  // due. EQ_20005 has two rows, as it shows one pose on a tower and another along a wall.
  const struct {
    const char* id;
    const char* pose;
    std::vector<std::string> picture;
    std::vector<Course::Swipe> swipes;
  } cases[] = {
      {"EQ_20001", "Skateboard", {"."}, {}},
      {"EQ_20002", "GripGloves", {"T"}, {}},
      {"EQ_20003", "WallSkates", {"WWWW", ".", "."}, {{1, Left}}},
      {"EQ_20004", "SpringBoots", {"."}, {}},
      {"EQ_20005", "GeckoSuit", {"T"}, {}},
      {"EQ_20005", "GeckoOnWall", {"WWWW", ".", "."}, {{1, Left}}},
      {"EQ_20006", "JetPack", {"."}, {}},
  };
  Course course(PLAYMODE::multiplayer);
  for (const auto& c : cases) {
    SCOPED_TRACE(c.pose);
    // The gadget is given at the start of a race, so each row goes home and starts a new one.
    ASSERT_TRUE(course.director.goHome() && course.startRace({.gadget = c.id}));
    EXPECT_TRUE(wearsGadget(c.id));
    EXPECT_EQ(shownPicture(),
        ResLoad::LoadBundleAsset<engine::Sprite>("Sprites/Meta/" + std::string(c.id), ResLoad::ImageExtension));
    const GadgetConfigValue row = GadgetProgressModule::instance()->gadgetConfigAsset->Get(c.id);
    // The table holds percents: a defaultBoost of 5 must arrive as 0.05.
    EXPECT_FLOAT_EQ(course.hero().gadgetSystem->boostingValue, row.defaultBoost / 100) << "as when it is won";
    for (const auto& bot : course.level().multiplayerController->characterSceneObjects)
      bot->getComponent<BasicRunnerController>()->isHaltAllMovement = true;  // out of the picture
    course.seconds(1);
    course.lay(c.picture);
    // Stops at the first frame on which the pose has settled. It must still be there 0.2 s later,
    // so a pose that merely flashes past fails.
    course.play(20, c.swipes, [&] { return showsGadgetPose(c.pose); });
    course.seconds(0.2f);
    EXPECT_TRUE(showsGadgetPose(c.pose));
    course.picture(c.pose);

    course.lay({"."});
    // Ends in the middle of a jump, a movement for which no row expects a pose.
    course.play(8, {{0, Up}});
    EXPECT_TRUE(showsGadgetPose("Unused"));
    course.picture(std::string(c.pose) + "Unused");
  }
  EXPECT_THAT(course.errors(), testing::IsEmpty());
}

TEST(Gadgets, TheBoardLiesUnderTheFeetWhileTheHeroHasBreathAndStaysBehindInTheRace) {
  Course course(PLAYMODE::multiplayer);
  ASSERT_TRUE(course.director.goHome() && course.startRace({.gadget = "EQ_20001"}));
  course.seconds(1);
  const engine::Transform& hips = *course.hero().MainModel->find("Hips");
  const engine::Transform& board = *hips.find("Board");
  EXPECT_NEAR(board.forward().y, 1, 0.01f) << "its deck is up";
  for (const char* const foot : {"LegL/Knee/Foot", "LegR/Knee/Foot"})
    EXPECT_NEAR(hips.find(foot)->position().y, board.position().y, 0.08f);

  // Without stamina the pose must go although the race continues. Half a second leaves time for
  // the blend, during which showsGadgetPose would say no to any pose.
  course.level().playerSkills->SetStamina(0);
  course.seconds(0.5f);
  EXPECT_TRUE(showsGadgetPose("Unused"));

  ASSERT_TRUE(course.director.goHome());
  ASSERT_TRUE(course.startFreeRun());
  course.seconds(0.5f);
  // Fails if either is left over from the race: the gadget's system or its part on the body.
  EXPECT_FALSE(course.hero().gadgetSystem || wearsGadget("EQ_20001"));
  EXPECT_EQ(course.runner().gadgetSpeedModifier, 1);
}
