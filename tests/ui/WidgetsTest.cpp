/*
 * Covers small interface pieces: number and time texts, helpers for children and sprites, and the
 * particle effects. The effects animate icons that already exist as children of their object, so
 * rectangleWithIcons sets how many they have to work with.
 */
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Image.hpp"
#include "game/ui/cells/UiContent_RaceResultCell.hpp"
#include "game/ui/particles/UiConfettiSystem.hpp"
#include "game/ui/particles/UiContent_PickUp.hpp"
#include "game/ui/particles/UiParticleSystem.hpp"
#include "game/ui/widgets/NullSafeHelper.hpp"
#include "game/ui/widgets/TemplateHelper.hpp"
#include "game/util/text/NumberText.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

namespace {

engine::Ref<engine::SceneObject> rectangleWithIcons(int count) {
  const auto root = engine::SceneObject::create("Effect");
  root->addComponent<engine::RectTransform>();
  for (int i = 0; i < count; ++i) {
    const auto icon = engine::SceneObject::create("Icon", &root->transform());
    icon->addComponent<engine::CanvasGroup>();
    icon->addComponent<engine::Image>();
  }
  return root;
}

}  // namespace

TEST(Widgets, WriteTimesAndNumbers) {
  // Hundredths are cut off and not rounded, so 59.999 stays below a minute as "59:99" and 83.456
  // ends in 45. Minutes appear from 60 seconds on.
  const std::pair<float, std::string> times[] = {
      {59.999f, "59:99"}, {60, "1:00:00"}, {0.5f, "00:50"}, {83.456f, "1:23:45"}};
  for (const auto& [seconds, text] : times) EXPECT_EQ(UiContent_RaceResultCell::EndTimeText(seconds), text);
  const std::pair<int, std::string> numbers[] = {
      {999, "999"}, {-999, "-999"}, {-1000, "-1,000"}, {1234567, "1,234,567"}};
  for (const auto& [number, text] : numbers) EXPECT_EQ(NumberText::grouped(number), text);
}

TEST(Widgets, HelpersSpareWhatIsKeptAndTolerateWhatIsMissing) {
  TestWorld world;
  engine::Transform& list = rectangleWithIcons(4)->transform();
  const engine::Ref<engine::Transform> first = list.child(0);
  TemplateHelper::DestroyChildrenExceptions(&list, {first});
  // The children are gone only after a frame, so the count is taken after it.
  world.frames();
  EXPECT_EQ(list.childCount(), 1);
  EXPECT_TRUE(first);
  EXPECT_NO_THROW(NullSafeHelper::NullSafeSetSprite({}, {}));
}

TEST(PickUp, TellsEachArrivalOnceHoweverLongTheFrames) {
  TestWorld world;
  const auto effect = rectangleWithIcons(2)->addComponent<UiContent_PickUp>();
  // A very short stay at the goal, which a frame may step over; the arrival must still be told.
  effect->atGoalDuration = 0.01f;
  int arrivals = 0;
  effect->onGoal = [&] { ++arrivals; };
  const engine::Vector2 goals[] = {{500, 0}, {0, 700}, {1, 1}};
  // Three are asked for but there are two icons, so two fly and the third goal is not used.
  EXPECT_EQ(effect->Play(3, 0.05f, goals), 2);
  world.frames(7);
  const auto icon = effect->GetParticles().at(1);
  EXPECT_LE(icon->position().y, 0) << "thrown into the lower half";
  EXPECT_EQ(icon->getComponent<engine::CanvasGroup>()->alpha(), 1);
  world.frames(14);
  EXPECT_EQ(arrivals, 1);
  world.frames(20);
  EXPECT_EQ(arrivals, 2);
  // The second icon ends exactly on the second goal, and faded out.
  EXPECT_EQ(icon->position().xy(), goals[1]);
  EXPECT_EQ(icon->getComponent<engine::CanvasGroup>()->alpha(), 0);
}

TEST(UiParticles, AreUsedAgainAndConfettiFalls) {
  TestWorld world;
  const auto emitter = rectangleWithIcons(1)->addComponent<UiParticleSystem>();
  // The rate is far above what one icon can serve, so it is wanted again as soon as it is free.
  emitter->rateOverTime = 100;
  emitter->lifeTime = 0.25f;
  std::string alive;
  for (int frame = 0; frame < 6; ++frame) {
    world.frames();
    alive += emitter->getComponentInChildren<engine::Image>()->enabled() ? '#' : '.';
  }
  // The icon shows for three frames, is off for one when its life has run out, and is then used
  // again.
  EXPECT_EQ(alive, "###.##");

  const auto confetti = rectangleWithIcons(1)->addComponent<UiConfettiSystem>();
  const auto paper = confetti->transform().child(0);
  EXPECT_FALSE(paper->object().activeSelf());
  confetti->force = 100;
  confetti->gravity = 100;
  confetti->Play();
  // The force carries the paper above its start first; gravity has pulled it below by the later
  // check.
  world.frames(4);
  EXPECT_GT(paper->localPosition().y, 0);
  world.frames(30);
  EXPECT_LT(paper->localPosition().y, 0);
}
