/*
 * Checks AnimatorExtensions: resetting parameters, looking them up by name, and the cache of
 * parameter tables behind GetAnimatorData. Each animator here gets a controller of its own, so the
 * cache can be filled one entry at a time.
 */
#include "game/util/scene/AnimatorExtensions.hpp"

#include "engine/animation/Animator.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

using engine::Animator;
using engine::AnimatorController;
using engine::Asset;
using engine::ParameterType;

namespace {

Asset<AnimatorController> controllerWith(std::vector<engine::AnimatorParameter> parameters) {
  const auto controller = engine::createAsset<AnimatorController>();
  controller->parameters = std::move(parameters);
  return controller;
}

engine::Ref<Animator> animate(const Asset<AnimatorController>& controller) {
  const auto animator = engine::SceneObject::create("Animated")->addComponent<Animator>();
  animator->setController(controller);
  return animator;
}

}  // namespace

TEST(AnimatorExtensions, ResetsParametersToTheirDefaults) {
  const TestWorld world;
  const auto animator = animate(controllerWith({{"Jump", ParameterType::Trigger},
      {"Lives", ParameterType::Int, 3},
      {"Speed", ParameterType::Float, 1.5f},
      {"Grounded", ParameterType::Bool, 1}}));
  animator->setTrigger("Jump");
  animator->setInt("Lives", 0);
  animator->setFloat("Speed", 9);
  animator->setBool("Grounded", false);

  // Clears triggers only: Lives keeps its 0 until ResetAllParameters brings back the controller's
  // default of 3.
  AnimatorExtensions::ResetAllTriggers(animator);
  EXPECT_FALSE(animator->getBool("Jump"));
  EXPECT_EQ(animator->getInt("Lives"), 0);
  animator->setTrigger("Jump");
  AnimatorExtensions::ResetAllParameters(animator);
  EXPECT_FALSE(animator->getBool("Jump"));
  EXPECT_EQ(animator->getInt("Lives"), 3);
  EXPECT_EQ(animator->getFloat("Speed"), 1.5f);
  EXPECT_TRUE(animator->getBool("Grounded"));

  EXPECT_TRUE(AnimatorExtensions::ContainsParameter(animator, "Jump"));
  EXPECT_TRUE(AnimatorExtensions::ContainsParameter(animator, "Speed"));
  EXPECT_FALSE(AnimatorExtensions::ContainsParameter(animator, "Slide"));
  EXPECT_TRUE(AnimatorExtensions::ContainsTrigger(animator, "Jump"));
  // Grounded exists but is a Bool, so the name alone is not enough.
  EXPECT_FALSE(AnimatorExtensions::ContainsTrigger(animator, "Grounded"));
}

// A table keeps what was there when it was made, which shows whether it is still the same one.
TEST(AnimatorExtensions, TheFortySecondControllerEmptiesTheCache) {
  const TestWorld world;
  std::vector<engine::Ref<Animator>> animators;
  for (int i = 0; i < 42; ++i) animators.push_back(animate(controllerWith({{"Jump"}})));
  const auto parametersSeen = [&](int index) {
    return AnimatorExtensions::GetAnimatorData(animators[index]).TotalParams();
  };
  // Fills the cache with 41 tables, which is as many as it keeps.
  for (int i = 0; i < 41; ++i) parametersSeen(i);
  // Changes the controllers behind the cache's back. A table still held goes on counting 1
  // parameter, while one built anew counts 0.
  animators[0]->controller()->parameters.clear();
  animators[40]->controller()->parameters.clear();
  EXPECT_EQ(parametersSeen(0), 1u);
  EXPECT_EQ(parametersSeen(40), 1u);

  // The 42nd controller drops the earlier tables, the oldest and the newest alike, so both are
  // built again from the emptied lists.
  parametersSeen(41);
  EXPECT_EQ(parametersSeen(0), 0u);
  EXPECT_EQ(parametersSeen(40), 0u);
}
