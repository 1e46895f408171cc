/*
 * Checks that TimerUpdater rewrites its label once per second, with frames fixed at 0.25 seconds
 * so that four steps make one interval.
 */
#include "game/ui/widgets/TimerUpdater.hpp"

#include "engine/app/Application.hpp"
#include "engine/scene/SceneObject.hpp"

#include <gtest/gtest.h>

TEST(TimerUpdater, CountsDownOncePerInterval) {
  engine::ApplicationSettings settings;
  settings.bootScene = "";
  settings.fixedFrameTime = 0.25f;
  engine::Application application(settings);
  application.step();

  const auto object = engine::SceneObject::create("timer");
  const auto label = object->addComponent<engine::Label>();
  const auto timer = object->addComponent<TimerUpdater>();
  timer->textToUpdate = label;
  label->setText("soon");
  for (int i = 0; i < 3; ++i) application.step();
  EXPECT_EQ(label->text(), "soon");

  std::int32_t left = 3665;
  timer->SetExternalTimerPasser([&] { return left; });
  // Written at once, without a step: 3665 = 61 * 60 + 5.
  EXPECT_EQ(label->text(), "61m 5s");
  left = -5;
  // Completes the second begun by the three steps above; negative time shows as zero.
  application.step();
  EXPECT_EQ(label->text(), "0m 0s");

  left = 3665;
  timer->timeDisplayFormat = TimerUpdater::TimeDisplayFormat::HoursMinutesSecondsFormat;
  for (int i = 0; i < 3; ++i) application.step();
  EXPECT_EQ(label->text(), "0m 0s");
  application.step();
  // The hours format drops the remaining 5 seconds.
  EXPECT_EQ(label->text(), "1h 1m");
}
