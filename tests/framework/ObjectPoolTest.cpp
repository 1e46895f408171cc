/*
 * Checks the life of pooled objects: taken, given back, destroyed from outside, cleared away and
 * kept in order of depth. TakeItem hands out the item itself, while TakeItemReference gives a
 * handle that is alive only until that one use ends. Engine objects are destroyed at a frame, so
 * tests run one before they look at the handles. A second part checks the order and the removal of
 * EventChannel callbacks.
 */
#include "game/framework/core/ObjectPool.hpp"

#include "game/framework/core/EventChannel.hpp"
#include "game/framework/core/ObjectGlobalInfo.hpp"
#include "tests/support/TestMain.hpp"
#include "tests/support/TestWorld.hpp"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {

using testing::ElementsAre;

class ObjectPoolTest : public testing::Test {
protected:
  ObjectPoolTest() {
    MainBase::quitting = false;
    main = TestMain::create();
    const auto coin = engine::SceneObject::create("Coin");
    coin->addComponent<ObjectGlobalInfo>();
    pool = std::make_unique<ObjectPool>(coin->transform(), "coins", 4);
    pool->DefaultPosition = {-60, 0, 0};
    // Parked items stand apart by their id: the one with id 1 rests at y = 0 + 1 * 2, which is
    // where the first test finds it.
    pool->DefaultPositionOffsetPerItem = {0, 2, 0};
  }
  // Holds for each test: nothing may have been reported as an error. The body runs before the
  // members go, so pool and main are still there.
  ~ObjectPoolTest() override { EXPECT_THAT(main->reports, ElementsAre()); }

  TestWorld world;
  engine::Ref<TestMain> main;
  std::unique_ptr<ObjectPool> pool;
};

TEST_F(ObjectPoolTest, ReferencesNoticeTheReturn) {
  pool->AddItemToPool(true);
  const auto first = pool->TakeItemReference(true);
  const auto item = first.Item();
  ASSERT_TRUE(item);
  EXPECT_TRUE(item->MyTransform->object().activeSelf());
  EXPECT_EQ(item->MyTransform->name(), "Coin(pooled - active) id 1");
  item->ReturnToPool(true);
  EXPECT_FALSE(first.IsAlive());
  EXPECT_FALSE(item->MyTransform->object().activeSelf());
  EXPECT_EQ(item->MyTransform->position(), engine::Vector3(-60, 2, 0));

  const auto second = pool->TakeItemReference(true);
  EXPECT_EQ(second.Item(), item) << "the last one returned comes first";
  // It is the same item again, but a reference belongs to one taking. An old holder can't reach
  // the item in its new use.
  EXPECT_FALSE(first.IsAlive());
  EXPECT_TRUE(item->objectGlobalInfo->objectPoolItemReference.IsAlive());
}

TEST_F(ObjectPoolTest, MakesItemsWhenNoneIsFreeAndDestroysThem) {
  // The pool is empty, so an object is made on the spot. It is marked as not pooled, and giving it
  // back destroys it instead of parking it.
  const auto item = pool->TakeItem(true);
  const auto object = item->MyTransform;
  EXPECT_EQ(object->name(), "Coin(not pooled - active) id 1");
  object->getComponent<ObjectGlobalInfo>()->SetDeactive(true);  // as the level gives it back
  world.frames();
  EXPECT_FALSE(object);
  EXPECT_EQ(pool->CountAvailable(), 0);
  EXPECT_EQ(pool->CountInstantiatedDestroyed, 1);
}

TEST_F(ObjectPoolTest, WhatIsDestroyedInUseNeverComesBack) {
  pool->AddItemToPool(true);
  pool->AddItemToPool(true);
  const auto reference = pool->TakeItemReference(true);
  engine::destroy(engine::Ref(&reference.Item()->MyTransform->object()));
  // With one of two items in use, this is the other, which is still parked. The pool has to notice
  // later that it is gone and make a new object for TakeItem.
  engine::destroy(engine::Ref(&pool->PooledItems[0]->MyTransform->object()));
  world.frames();
  EXPECT_FALSE(reference.IsAlive());
  EXPECT_TRUE(pool->AliveObjects.empty());
  EXPECT_TRUE(pool->TakeItem(true)->MyTransform) << "nor what was destroyed while it was parked";
}

TEST_F(ObjectPoolTest, ClearTakesTheObjectsInUseAlongSilently) {
  pool->AddItemToPool(true);
  pool->AddItemToPool(true);
  const auto reference = pool->TakeItemReference(true);
  const auto used = reference.Item()->MyTransform;
  const auto parked = pool->PooledItems[0]->MyTransform;
  pool->Clear();
  // References die at once with Clear, the objects themselves only in the next frame.
  EXPECT_FALSE(reference.IsAlive());
  world.frames();
  EXPECT_FALSE(used || parked);

  const auto again = pool->TakeItem(true)->MyTransform;
  pool.reset();  // without Clear: the object lives on, on its own
  // The object outlives its pool and must not reach back to it when it is destroyed.
  engine::destroy(engine::Ref(&again->object()));
  world.frames();
}

TEST_F(ObjectPoolTest, KeepsTheObjectsInUseOrderedByDepth) {
  std::vector<ObjectPool::ItemPtr> items;
  for (const float z : {10.0f, 20.0f, 30.0f, 25.0f}) {
    items.push_back(pool->TakeItem(true));
    items.back()->MyTransform->setPosition({0, 0, z});
  }
  const auto depths = [this] {
    std::vector<float> found;
    for (const auto& item : pool->AliveObjects) found.push_back(item->MyTransform->position().z);
    return found;
  };
  // Moves only this item to its place, so it has to be called after each change of position. The
  // fourth was taken last and stands behind 30; with its depth of 25 it goes before it.
  EXPECT_TRUE(items[3]->FixPositionInPool());
  EXPECT_THAT(depths(), ElementsAre(10, 20, 25, 30));
  items[2]->MyTransform->setPosition({0, 0, 5});
  items[2]->FixPositionInPool();
  EXPECT_THAT(depths(), ElementsAre(5, 10, 20, 25));
  items[0]->MyTransform->setPosition({0, 0, 25});
  items[0]->FixPositionInPool();
  EXPECT_THAT(depths(), ElementsAre(5, 20, 25, 25));
  EXPECT_EQ(pool->AliveObjects.back(), items[0]) << "behind its equals";
  items[1]->ReturnToPool(true);
  // An item that was given back is no longer among the objects in use and has no place to correct.
  EXPECT_FALSE(items[1]->FixPositionInPool());
}

TEST(EventChannelTest, CallsInTheOrderOfRegistration) {
  std::string called;
  const auto add = [&called](GlobalEvent event, char name) {
    return EventChannel::AddEvent(
        event, [&called, name] { called += name; }, "test");
  };
  EXPECT_EQ(add(GlobalEvent::RoundStart, 'a'), 1);
  EXPECT_EQ(add(GlobalEvent::MultiplayerLoad, 'b'), 2);
  const std::int32_t last = add(GlobalEvent::RoundStart, 'c');
  EventChannel::Invoke(GlobalEvent::RoundStart);
  EventChannel::Invoke(GlobalEvent::QualifierEnd);
  // Numbers run on over all events, so this one belongs to RoundStart and removes nothing from
  // MultiplayerLoad. After 'a' is removed as number 1, the second round calls only 'c': "ac" and
  // then "c".
  EventChannel::RemoveEvent(GlobalEvent::MultiplayerLoad, last);
  EventChannel::RemoveEvent(GlobalEvent::RoundStart, 1);
  EventChannel::Invoke(GlobalEvent::RoundStart);
  EXPECT_EQ(called, "acc");
}

}  // namespace
