/*
 * Boots the street scene with a fixed frame time and checks by animation state that a touch makes
 * the runner jump and land again.
 */
#include "engine/animation/Animator.hpp"
#include "engine/app/Application.hpp"
#include "engine/scene/Scenes.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Touches.hpp"

#include <gtest/gtest.h>

#include <cstdlib>

using namespace engine;

TEST(DemoStreet, TheRunnerRunsAndJumpsWhenTheButtonIsTouched) {
  ApplicationSettings settings;
  // CONTENT_DIR must be set, since getenv gives null otherwise.
  settings.contentFolder = std::getenv("CONTENT_DIR");
  settings.bootScene = "street";
  settings.fixedFrameTime = 0.05f;
  Application application(settings);
  const auto steps = [&](int count) {
    for (int i = 0; i < count; ++i) application.step();
  };
  // Frames last 0.05 s, so this is 1.5 s of running.
  steps(30);
  const auto runner = Scenes::findByName("Runner")->getComponent<Animator>();
  EXPECT_TRUE(runner->currentState().isName("Run"));
  EXPECT_NE(Scenes::findByName("Way")->getComponentInChildren<Label>()->text(), "0 m");

  application.plantTouch({TouchPhase::Began, {270, 92}});
  steps(1);
  application.plantTouch({TouchPhase::Ended, {270, 92}});
  // 0.3 s after the release he is in the air; another second sees him running again.
  steps(6);
  EXPECT_TRUE(runner->currentState().isName("Jump"));
  steps(20);
  EXPECT_TRUE(runner->currentState().isName("Run"));
}
