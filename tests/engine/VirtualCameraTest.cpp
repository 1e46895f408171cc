/*
 * Checks which virtual camera is live and how a brain carries its view over to its own object and
 * camera. Tests create virtual cameras, change priorities or enabled states, run frames and read
 * the brain's position. The choice of the live camera counts at once, whereas the brain follows
 * only when a frame runs.
 */
#include "engine/base/Registration.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/graphics/CameraBrain.hpp"
#include "engine/graphics/ImpulseSource.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Time.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

using namespace engine;

namespace {

// The camera competes from its creation on, so the order of calls decides between equal
// priorities. The x tells afterwards which view is shown.
Ref<VirtualCamera> cameraAt(std::string_view name, float x) {
  const auto camera = SceneObject::create(name)->addComponent<VirtualCamera>();
  camera->transform().setPosition({x, 0, 0});
  return camera;
}

class PinnedHeight : public VirtualCameraExtension {
public:
  void afterBody(CameraState& state) override { state.position.y = 7; }
};
COMPONENT(PinnedHeight, VirtualCameraExtension);

}  // namespace

TEST(VirtualCamera, TheHighestIsLiveAndTheLatestWinsATie) {
  TestWorld world;
  const auto a = cameraAt("a", 0), b = cameraAt("b", 1);
  EXPECT_EQ(VirtualCamera::live(), b);
  a->setPriority(12);
  EXPECT_EQ(VirtualCamera::live(), a);
  b->setPriority(12);
  EXPECT_EQ(VirtualCamera::live(), b);
  a->setEnabled(false);
  // Switching it back on makes it the latest again, although its priority never changed.
  a->setEnabled(true);
  EXPECT_EQ(VirtualCamera::live(), a);
  // Going down and up counts as a new raise, while setting b to the 12 it already has does not.
  a->setPriority(0);
  a->setPriority(12);
  b->setPriority(12);  // not raised
  EXPECT_EQ(VirtualCamera::live(), a);
  a->object().setActive(false);
  EXPECT_EQ(VirtualCamera::live(), b);
}

TEST(CameraBrain, CutsToTheFirstAndBlendsToOthers) {
  TestWorld world;
  const auto brain = SceneObject::create("camera")->addComponent<CameraBrain>();
  brain->setDefaultBlendTime(0.4f);
  const auto x = [&brain] { return brain->transform().position().x; };
  const auto output = brain->object().addComponent<Camera>();
  const auto a = cameraAt("a", 2);
  a->setFieldOfView(50);
  world.frames();
  EXPECT_EQ(x(), 2);
  EXPECT_EQ(output->fieldOfView, 50);
  EXPECT_FALSE(brain->isBlending());

  const auto b = cameraAt("b", 10);
  b->setPriority(20);
  EXPECT_FALSE(brain->isBlending());  // acts late in the frame
  // The frame that notices the switch starts the blend at 0, so three frames make 0.2 of 0.4
  // seconds: halfway from 2 to 10 is 6.
  world.frames(3);
  EXPECT_TRUE(brain->isBlending());
  EXPECT_NEAR(x(), 6, 1e-3f);
  EXPECT_NEAR(output->fieldOfView, 55, 1e-3f);
  Time::setTimeScale(0);
  // The blend stands still with scaled time. Once the brain ignores the scale, two frames supply
  // the missing 0.2 seconds.
  world.frames(3);
  EXPECT_NEAR(x(), 6, 1e-3f);
  brain->setIgnoreTimeScale(true);
  world.frames(2);
  EXPECT_FALSE(brain->isBlending());
  EXPECT_EQ(x(), 10);

  auto cuts = createAsset<CameraBlends>();
  // The entry for b to a has a time of 0, so that switch cuts in spite of the default of 0.4.
  cuts->blends = {{"b", "a", 0}, {"", "", 100}};
  brain->setCustomBlends(cuts);
  a->setPriority(30);
  world.frames();
  EXPECT_EQ(x(), 2);
  EXPECT_FALSE(brain->isBlending());
  a->setEnabled(false);
  world.frames();
  EXPECT_TRUE(brain->isBlending());

  brain->setCustomBlends(nullptr);
  // With a disabled and b gone, no candidate is left. The blend had barely begun, so the view
  // rests near 2.
  destroyNow(Ref<SceneObject>(b->object()));
  world.frames();
  EXPECT_TRUE(brain->liveCamera() == nullptr);  // the view stays
  EXPECT_NEAR(x(), 2, 1e-3f);
}

TEST(CameraBrain, ShowsExtensionsAndFadingShakes) {
  TestWorld world;
  const auto camera = cameraAt("a", 0);
  const auto extension = camera->object().addComponent<PinnedHeight>();
  const auto brain = SceneObject::create("camera")->addComponent<CameraBrain>();
  const auto source = SceneObject::create("runner")->addComponent<ImpulseSource>();
  // Each call runs a frame before it reads, so calls are steps in time and cannot be merged or
  // reordered.
  const auto position = [&] {
    world.frames();
    return brain->transform().position();
  };
  source->generate();  // without a signal nothing shakes
  EXPECT_EQ(position(), Vector3(0, 7, 0));
  extension->setEnabled(false);
  EXPECT_EQ(position(), Vector3());

  auto signal = createAsset<CurveSignal>();
  signal->moveZ = Curve::constant(1);
  source->rawSignal = signal;
  source->sustainTime = 0.2f;
  source->decayTime = 0.4f;
  source->gain = 3;
  source->generate();
  // A constant 1 times the gain of 3, held through the sustain time.
  EXPECT_FLOAT_EQ(position().z, 3);
  EXPECT_FLOAT_EQ(position().z, 3);
  const float fading = position().z;
  // The second read is one frame later and must be lower, which shows that the shake is dying
  // down.
  EXPECT_GT(fading, position().z);
  EXPECT_GT(fading, 0);
  EXPECT_LT(fading, 3);
  // Seven frames since the impulse make 0.7 seconds, more than the 0.2 of sustain and 0.4 of decay
  // together.
  world.frames(3);
  EXPECT_EQ(position(), Vector3());
}
