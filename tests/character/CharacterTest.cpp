/*
 * Plays scenes of a run with the real hero on the emptied road: what it wears and rides, which
 * lane it flees to, how it punches, dies, continues and finishes, and how the camera shakes. Most
 * tests start a mode, put the hero into a situation by a direct call and then let frames pass
 * until the result shows. Tests on Track halt the hero first, so that distances can be given from
 * one fixed place. The fixture fails a test that leaves errors behind, so expected ones are
 * checked and then forgotten.
 */
#include "OpenRoad.hpp"
#include "engine/animation/Animator.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/graphics/MeshRenderer.hpp"
#include "engine/graphics/VirtualCamera.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/level/objects/LevelTrigger.hpp"
#include "game/opponents/race/MultiplayerController.hpp"
#include "game/presentation/cameras/CameraController.hpp"
#include "game/runner/cutscenes/MissionEnding.hpp"
#include "game/runner/paths/PathSliceBuilder.hpp"
#include "game/runner/skills/EnergyController.hpp"
#include "game/services/analytics/Analytics.hpp"

using engine::Ref;
using engine::Vector3;

namespace {

using Body = OpenRoad;
using RunEnd = OpenRoad;

// Keeps the place of the halted hero in z, from which obstacles and expected distances are
// measured.
class Track : public OpenRoad {
protected:
  // The hero stands in the middle lane of a free run.
  void SetUp() override {
    OpenRoad::SetUp();
    start(PLAYMODE::free_run);
    // Without the halt the hero would run on while the lanes are scanned, and z would no longer be
    // its place.
    runner().isHaltAllMovement = true;
    z = runner().Position().z;
  }
  // Lanes are 3 metres apart, so lane -1 lies at x -3. The box is 2.7 wide and stays clear of the
  // neighbouring lanes. It begins at z + ahead and reaches depth metres further.
  Ref<LaneObject> obstacle(int lane, float ahead, float height = 10, float depth = 6) {
    const auto object =
        put(Gval::layer_Obstacle, {3.0f * static_cast<float>(lane), 0, z + ahead}, {2.7f, height, depth});
    const auto laneObject = object->addComponent<LaneObject>();
    laneObject->MyCollider = object->getComponent<engine::Collider>();
    laneObject->LaneObjectGraphics = engine::SceneObject::create("Graphics", object->transform())->transform();
    laneObject->CustomShape = true;
    laneObject->ObjectType = LaneObjectType::Obstacle_H2;
    return laneObject;
  }
  // Starts the path slices again 10 metres behind the hero and gives the builder time to work its
  // way forward. Obstacles have to be put down before this, or the slices will not know them.
  void scan() {
    PathSliceBuilder::Instance->ResetToNewYHeightAndZPos(0, z - 10);
    run(1.6f);
  }

  float z = 0;
};

}  // namespace

TEST_F(Body, WearsTheLastAccessoryAskedFor) {
  hero().LoadAccessory(AccessoryType::Gas_Mask);
  hero().LoadAccessory(AccessoryType::Cape);
  // Accessories arrive some frames after they are asked for. By now both loads would have
  // finished, so a Gas_Mask in the scene would mean that the first request was not dropped.
  world.seconds(0.3f);
  ASSERT_TRUE(hero().CapeAnimator);
  EXPECT_EQ(hero().CurrentAccessory->parent(), hero().CapeParent);
  EXPECT_FALSE(engine::Scenes::findByName("Gas_Mask"));

  const auto cloth = hero().CurrentAccessoryRenderer->getComponent<engine::MeshRenderer>();
  const auto shared = cloth->sharedMaterial();
  hero().InitMaterials();
  // The renderer now has a material of the hero's own, and the shared one serves as the key to
  // find it again.
  EXPECT_NE(cloth->sharedMaterial(), shared);
  EXPECT_EQ(hero().TryGetAlreadyInstantiatedMaterial(shared), cloth->sharedMaterial());

  hero().LoadAccessory(AccessoryType::Gas_Mask);
  hero().LoadAccessory(AccessoryType::None);
  // Taking off happens at once, while the load of the mask is still on its way. The wait below
  // gives it the chance to arrive wrongly.
  EXPECT_FALSE(hero().CurrentAccessory);
  world.seconds(0.3f);
  EXPECT_FALSE(hero().CurrentAccessory) << "None also stops a load";
}

TEST_F(Body, RidesAVehicleAndReplacesClips) {
  start(PLAYMODE::free_run);
  ResLoad::instance->GeneralConfigs->stuntVehicleSettings.vehicleInfos[0].vehicleHeightOffset = 0.2f;
  level().CreateEffectPool(ResLoad::EffectTemplates::Effect_Trick_Get_Vehicle, 1, level().transform(), 1);
  hero().LoadVehicle(VehicleType::Scooter, {}, {});
  // The type changes when the vehicle is there, not when it is asked for.
  ASSERT_TRUE(runUntil([] { return hero().currentVehicleType == VehicleType::Scooter; }));
  run(0.2f);
  EXPECT_EQ(hero().VehicleAnimator->transform().parent(), hero().VehicleParent);
  // The figure is lifted by the height offset of the vehicle, and comes back to exactly 0 without
  // one.
  EXPECT_FLOAT_EQ(hero().Visuals->localPosition().y, 0.2f);
  hero().LoadVehicle(VehicleType::None, {}, {});
  run(0.1f);
  EXPECT_FALSE(engine::Scenes::findByName("Scooter"));
  EXPECT_EQ(hero().Visuals->localPosition().y, 0);

  const auto clip = engine::createAsset<engine::AnimationClip>();
  clip->length = 7;
  hero().OverrideAnim("Slide", clip);
  // The clip is still asked for by the name of the one it replaces.
  EXPECT_EQ(hero().MyAnimator->clipLength("Slide"), 7);
}

TEST_F(Track, ASafeLaneIsTheOwnOneOrElseTheFreerNeighbour) {
  // The middle lane is blocked from 8 to 14 metres ahead and the left one from 30 on, while the
  // right one is free.
  obstacle(0, 8);
  obstacle(-1, 30);
  scan();
  EXPECT_NEAR(MainCharacterController::LaneSafeDistanceLeft(1, 1, z, true, 0), 8, 0.01f);
  // Ten metres further on the place lies inside the obstacle, which gives -1 instead of a
  // distance.
  EXPECT_EQ(MainCharacterController::LaneSafeDistanceLeft(1, 1, z + 10, true, 0), -1);
  // The 8 metres of the own lane are fewer than the 10 asked for, so a neighbour is chosen, and
  // the right one has more room than the left with its 30.
  EXPECT_EQ(hero().GetSafestLane(hero().transform(), 0, 10).lane, 1);
  runner().Movement = {0, 0, 0.3f};
  EXPECT_EQ(hero().GetSafeLaneBoxCast(10).lane, 1);

  // The second call must not move the hero again, since the lane it now stands in is safe.
  for (int twice = 0; twice < 2; ++twice) {
    hero().MoveToSafeLane(true, true);
    EXPECT_EQ(runner().Position().x, 3);
    EXPECT_EQ(runner().Position().z, z);
  }
  runner().isHaltAllMovement = false;
  // More than 20 metres take the hero past the obstacle of the middle lane, without being pushed
  // aside or lifted.
  EXPECT_GT(run(1.5f), 20);
  EXPECT_NEAR(runner().Position().x, 3, 0.01f);
  EXPECT_NEAR(runner().Position().y, 0, 0.05f);
}

TEST_F(Track, AContinueSpotLiesBehindTheHole) {
  // The hole spans all three lanes from z - 2 to z + 10, so the hero stands over it and the next
  // firm spot is about z + 11.
  const auto hole = put(Gval::layer_Trigger, {0, -1, z - 2}, {9, 1.4f, 12});
  hole->addComponent<LevelTrigger>()->GlobalType = GLOBALTYPE::Hole;
  scan();
  hero().MoveToSafeContinueSpot(20);
  EXPECT_NEAR(runner().Position().z, z + 11, 1);

  // The search for a free height gives up after a limited number of steps: the hero ends 10 above
  // the 2 it was sent to, and an error is logged.
  hero().WarpToPos({0, 2, z}, 1, 1, 1);
  EXPECT_TRUE(world.logged("Safety counter tripped. pos "));
  EXPECT_EQ(runner().Position().y, 12);
  world.forgetErrors();
}

TEST_F(Track, APunchSendsAWaveDownTheOwnLane) {
  GeneralConfigsAsset& tuning = *ResLoad::instance->GeneralConfigs;
  tuning.BooleanFlags |= engine::toInt(GeneralConfigsAsset::BOOLEANFLAGS::EnableDestructionRange);
  // The wave reaches 20 metres for this character, and the far obstacle begins right at that
  // distance.
  tuning.destructionRange.destructionRanges = {{Character::Mabbet, 20}};
  level().CreateEffectPool(ResLoad::EffectTemplates::Effect_ObstacleDestroy_Shockwave, 1, level().transform(), 1);
  const auto near = obstacle(0, 1, 2, 1), far = obstacle(0, 20, 2, 1), beside = obstacle(1, 10, 2, 1);
  // It stands between near and far in the same lane. The wave has to pass it without moving it and
  // still reach the far one.
  const auto solid = obstacle(0, 12, 2, 1);
  solid->destroyType = LaneObjectDestroyType::Indestructible;
  run(0.5f);

  EXPECT_FALSE(runner().PerformPunch(solid));
  hero().HeadOnCollision(near);
  EXPECT_TRUE(hero().FullHitOn);
  EXPECT_TRUE(near->IsFlyingOff());
  EXPECT_FALSE(far->IsFlyingOff());
  // Near flies off at once, but far only some frames later, because the wave travels.
  EXPECT_TRUE(runUntil([&] { return far->IsFlyingOff(); }, 1));
  EXPECT_FALSE(beside->IsFlyingOff() || solid->IsFlyingOff());
  run(2);
  EXPECT_FALSE(hero().FullHitOn);
}

TEST_F(RunEnd, ADeadHeroIsHeldUntilItContinues) {
  start(PLAYMODE::free_run);
  hero().SetState(MainCharacterController::CharacterState::Dead);
  EXPECT_EQ(run(0.5f), 0);

  int lapsed = 0;
  // The cancelled timer must not call back, and the cancelling must not stop the timer started
  // after it. Together that makes one call.
  hero().startRoutine(hero().ContinueTimer([&] { ++lapsed; }, 0.2f, false, false));
  hero().CancelContinueTimer();
  run(0.3f);
  hero().startRoutine(hero().ContinueTimer([&] { ++lapsed; }, 0.2f, false, false));
  run(0.3f);
  EXPECT_EQ(lapsed, 1);

  hero().ContinueRun();
  hero().SetInvulnerable(1);
  // Being invulnerable shows as full power. It still holds after 0.9 seconds of the 1 asked for
  // and is over by 2.4.
  EXPECT_TRUE(level().energyController->IsPowerMaxed());
  run(0.9f);
  EXPECT_TRUE(hero().IsInvulnerable());
  run(1.5f);
  EXPECT_FALSE(hero().IsInvulnerable());
  EXPECT_GT(run(1), 19);

  hero().EndRun();
  EXPECT_TRUE(runUntil([] { return isOpen(GUIPANEL::UiCanvas_GameOver); }));
  EXPECT_EQ(level().runEndedResult, Analytics::GAME_RESULT::death);
}

TEST_F(RunEnd, ADeathInARaceLeadsToThePodiumAndABotEndsNothing) {
  start(PLAYMODE::multiplayer);
  const auto bot = level().multiplayerController->characterSceneObjects.front()->getComponent<BasicRunnerController>();
  // Resuming and ending a run belong to the player. From a bot both calls are reported, and the
  // run goes on.
  bot->ResumeRun();
  bot->EndRun();
  EXPECT_THAT(world.errors(),
      testing::ElementsAre(testing::HasSubstr("Non-player controller tried to ResumeRun"),
          testing::HasSubstr("Non-player controller tried to EndRun")));
  EXPECT_FALSE(level().runEndedCalled);
  world.forgetErrors();

  runner().PlayDeathAnim(CollisionAnimType::Fly_Back);
  hero().EndMultiplayerRun();
  EXPECT_TRUE(runUntil([] { return isOpen(GUIPANEL::UiCanvas_MultiplayerPodiumScreen); }));
}

TEST_F(Track, ShakesAndOffsetsMoveTheViewAndGiveItBack) {
  CameraController& cameras = *CameraController::instance;
  run(2);
  // Taken after two seconds, when the camera has come to rest behind the halted hero. The shakes
  // are measured against it.
  const Vector3 rest = cameras.mainCamera->transform().position();
  const auto shift = [&] { return engine::distance(cameras.mainCamera->transform().position(), rest); };
  // Goes through the types by number up to COUNT, so a new type is tested too. Each must move the
  // view by a centimetre within 0.3 seconds and give it back before the next begins. The plus
  // prints the type as a number, not as a character.
  for (std::uint8_t type = 0; type < engine::toInt(CameraShakeType::COUNT); ++type) {
    cameras.ShakeCamera(CameraShakeType{type});
    EXPECT_TRUE(runUntil([&] { return shift() > 0.01f; }, 0.3f)) << +type;
    run(2.3f);
    EXPECT_LT(shift(), 0.001f) << +type;
  }

  cameras.EnableMenuCameras();
  cameras.ActivateMainMenuCamera();
  run(0.1f);
  EXPECT_TRUE(cameras.IsTransitioning());
  const Vector3 home = cameras.ActiveCamera->transform().position();
  cameras.AddOffset(Vector3::up, 1.5f);
  run(0.75f);
  // The offset swings out and back within its 1.5 seconds: at half time the camera is a full metre
  // higher, and at the end it is home again.
  EXPECT_NEAR(cameras.ActiveCamera->transform().position().y, home.y + 1, 0.01f);
  run(1);
  EXPECT_EQ(cameras.mainCamera->transform().position(), home);
}

TEST_F(RunEnd, AMissionEndsInItsCutscene) {
  start(PLAYMODE::free_run);
  const auto goal = engine::SceneObject::create("Goal");
  // The goal stands in the right lane. Finding the hero at x 3 shows that it was taken to the
  // goal, since nothing here steers it.
  goal->transform().setPosition({3, 0, 0});
  goal->addComponent<MissionEnding>()->timelineType = TimelineType::Mission_1_Saving_Zurorav;
  hero().WinConditionReached(MainCharacterController::EndGameSituation::MultiplayerWin);
  ASSERT_TRUE(runUntil([] { return isOpen(GUIPANEL::UiCanvas_GameOver); }));
  EXPECT_EQ(runner().Position().x, 3);
  EXPECT_FALSE(goal->activeSelf());
  // For the cutscene the model hangs on the rig of the timeline, yet it must stay near the runner.
  EXPECT_EQ(hero().MainModel->parent()->name(), "Rig");
  EXPECT_NEAR(hero().MainModel->position().z, runner().Position().z, 1);
}
