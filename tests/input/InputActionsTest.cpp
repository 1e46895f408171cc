/*
 * Plants touches frame by frame and compares what a recording runner was told, or what the model
 * preview did, with the expected result. The race tests press with pressAt and move with drag,
 * which share the position in at, so a finger goes on from where the last call left it. Taking the
 * runner's calls also empties them, so an expectation covers just the steps since the one before.
 * The preview tests read a summed zoom and the point of a sphere that lies under a finger.
 */
#include "TestFingers.hpp"
#include "engine/base/Registration.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/physics/Collider.hpp"
#include "engine/ui/DeviceInput.hpp"
#include "engine/ui/Image.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/level/LevelController.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "tests/support/StandIns.hpp"

using namespace engine;

namespace {

class RaceGestures : public TestFingers {
protected:
  // The config asset and a level that counts as initialized are in place before the state becomes
  // Game, and three frames pass before a test plants its first touch.
  RaceGestures() {
    const auto resources = SceneObject::create("Resources")->addComponent<ResLoadBase>();
    resources->GeneralConfigs = createAsset<GeneralConfigsAsset>();
    SceneObject::create("Level")->addComponent<IdleLevel>()->InitializeState = LevelInitializeState::Done;
    runner = RecordingRunner::createPlayer();
    main->SetGameState(GAMESTATE::Game);
    world.frames(3);
  }
  // So many pixels in each frame, and the calls that the runner has got by then.
  std::string drag(Vector2 step, int frames, int id = 0) {
    // The position moves before the touch is planted, so the first frame is already one step from
    // the press: after a press at x 200, three steps of 10 give 210, 220 and 230.
    for (int i = 0; i < frames; ++i) move(at += step, id);
    return std::exchange(runner->calls, {});
  }
  void pressAt(Vector2 position, int id = 0) { press(at = position, id); }

  Ref<RecordingRunner> runner;
  // One position for all fingers. A test that goes back to an earlier finger has to set this to
  // where that finger was.
  Vector2 at;
};

}  // namespace

TEST_F(RaceGestures, SwipesAreMeasuredInCentimetersAndSeconds) {
  const struct {
    float dotsPerInch;
    Vector2 step;
    int frames;
    const char* calls;
  } cases[] = {
      {200, {10, 0}, 3, "right "},
      {200, {-10, 2}, 3, "left "},
      {200, {2, 10}, 3, "jump "},
      {200, {0, -10}, 3, "slide "},
      {400, {10, 0}, 3, ""},  // half as far on this screen
      {0, {10, 0}, 3, ""},    // unknown: 150 dots a centimetre
      {0, {20, 0}, 3, "right "},
      {200, {3, 3}, 60, ""},        // slow, however far
      {200, {10, 0}, 20, "right "}  // one swipe, however long
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(testing::Message() << test.dotsPerInch << " dpi, " << test.step.x << " " << test.step.y);
    device::setScreen(540, 960, test.dotsPerInch);
    // Puts the fallback back before onStart works out the density again, so that a row with 0 dpi
    // does not depend on the row before it.
    input->ScreenDotsPerCentimeter = 150;
    input->onStart();
    pressAt({200, 500});
    EXPECT_EQ(drag(test.step, test.frames), test.calls);
    lift(at);
  }
}

TEST_F(RaceGestures, OneFingerSwipesAgainAfterAPauseAndAnotherAtOnce) {
  pressAt({200, 500});
  EXPECT_EQ(drag({10, 0}, 3), "right ");
  EXPECT_EQ(drag({10, 0}, 10), "");
  pressAt({200, 100}, 1);
  EXPECT_EQ(drag({0, 10}, 3, 1), "jump ");
  lift(at, 1);
  // A third of a second at rest lets finger 0 begin a new swipe, although it was not lifted.
  world.frames(20);
  // Finger 0 stopped at 200 + 3 * 10 + 10 * 10 = 330, while the shared position has since followed
  // finger 1.
  at = {330, 500};
  EXPECT_EQ(drag({-10, 0}, 3), "left ");
}

TEST_F(RaceGestures, AFlickCountsWhenTheFingerIsLifted) {
  for (const TouchPhase end : {TouchPhase::Ended, TouchPhase::Canceled}) {
    press({200, 500});
    // The whole distance comes with the last touch, without a move before it. Ended still makes a
    // swipe of it, Canceled drops it.
    finger(end, {200, 550});
    EXPECT_EQ(std::exchange(runner->calls, {}), end == TouchPhase::Ended ? "jump " : "");
  }
}

TEST_F(RaceGestures, HoldsUntilTheFingerIsGone) {
  actions->ProcessHolds = true;
  for (const TouchPhase end : {TouchPhase::Ended, TouchPhase::Canceled}) {
    pressAt({200, 500});
    EXPECT_EQ(drag({10, 0}, 3), "") << "it may still become a hold";
    EXPECT_EQ(drag({0, 0}, 10), "hold ");
    EXPECT_EQ(drag({10, 0}, 3), "") << "a hold is not interrupted";
    finger(end, at);
    EXPECT_EQ(std::exchange(runner->calls, {}), "release ");
  }
  ResLoadBase::_instance->GeneralConfigs->swipeSettings.SwipeCanInterruptHold = true;
  pressAt({200, 500});
  EXPECT_EQ(drag({0, 0}, 10), "hold ");
  EXPECT_EQ(drag({10, 0}, 3), "right ");
  lift(at);
  EXPECT_EQ(std::exchange(runner->calls, {}), "") << "nothing counts during the cooldown of a swipe";
  // No release was heard after the swipe, so the flag is cleared by hand before the next hold
  // begins.
  runner->MainController->IsHolding = false;

  pressAt({200, 500});
  EXPECT_EQ(drag({0, 0}, 10), "hold ");
  actions->ProcessHolds = false;
  lift(at);
  EXPECT_EQ(std::exchange(runner->calls, {}), "") << "holds are switched off";
  runner->MainController->IsHolding = false;
  actions->ProcessHolds = true;

  // With this the swipe comes at once instead of waiting for a possible hold, and the same finger
  // can still hold afterwards.
  actions->ProcessHoldAfterSwipe = true;
  pressAt({200, 500});
  EXPECT_EQ(drag({10, 0}, 3), "right ");
  EXPECT_EQ(drag({0, 0}, 10), "hold ");
}

TEST_F(RaceGestures, ForgetsFingersThatWereDownWhenTheStateChanged) {
  pressAt({200, 500});
  main->SetGameState(GAMESTATE::MainMenu);
  main->SetGameState(GAMESTATE::Game);
  // The finger is still down, but its press belongs to the time before the change, so it needs a
  // lift and a new press to count.
  EXPECT_EQ(drag({10, 0}, 3), "");
  lift(at);
  pressAt({200, 500});
  EXPECT_EQ(drag({10, 0}, 3), "right ");
}

namespace {

struct ZoomReader : InputActions {
  float zoom = 0;
  // Adds up, because a zoom arrives in pieces, from the moves of either finger.
  void zoomCamera(float by) override { zoom += by; }
};
COMPONENT(ZoomReader, InputActions);

class ModelGestures : public TestFingers {
protected:
  ModelGestures() {
    MainBase::ActiveCamera = SceneObject::create("Camera")->addComponent<Camera>();
    MainBase::ActiveCamera->transform().setPosition({0, 0, -5});
    main->SetGameState(GAMESTATE::ModelPreview);
  }
};

}  // namespace

TEST_F(ModelGestures, TwoFingersZoomUntilOneIsLifted) {
  const auto reader = input->object().addComponent<ZoomReader>();
  press({200, 500});
  press({300, 500}, 1);
  press({500, 900}, 2);  // one too many
  move({400, 900}, 2);
  EXPECT_EQ(reader->zoom, 0);
  move({400, 500}, 1);
  // Each finger moves 100 pixels outwards in its own frame, so the gap grows from 100 to 300. Over
  // a diagonal of about 1101 pixels the growth of 200 gives a zoom of about 27.2.
  move({100, 500}, 0);
  const float diagonal = std::hypot(540.0f, 960.0f);
  EXPECT_NEAR(reader->zoom, 150 * 200 / diagonal, 1e-3f);
  lift({400, 500}, 1);
  reader->zoom = 0;
  move({300, 500}, 0);
  EXPECT_EQ(reader->zoom, 0);
}

TEST_F(ModelGestures, TheSphereFollowsTheFinger) {
  const auto sphere = SceneObject::create("RotationSphere");
  sphere->addComponent<SphereCollider>();
  // Gives the point of the surface under a pixel in the sphere's own space. It stays the same
  // while the sphere turns exactly with the finger.
  const auto under = [&](Vector2 pixel) {
    const Ray ray = MainBase::ActiveCamera->screenPointToRay(pixel);
    return sphere->transform().inverseTransformPoint(Physics::rayCast(ray.origin, ray.direction).point);
  };
  const Vector3 touched = under({270, 480});
  press({270, 480});
  move({285, 500});
  move({300, 490});
  EXPECT_NEAR(distance(under({300, 490}), touched), 0, 1e-3f);
}
