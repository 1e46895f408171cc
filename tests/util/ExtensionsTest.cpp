/*
 * Exercises small helpers for text, vectors, lists and scene transforms. Some of them change their
 * argument in place, so the tests look at what is left in the argument as well as at the returned
 * value. Only the transform test needs a running world, because its objects live in a scene.
 */
#include "game/util/collections/ListExtensions.hpp"
#include "game/util/maths/VectorExtensions.hpp"
#include "game/util/scene/TransformExtensions.hpp"
#include "game/util/text/StringExtensions.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

#include <algorithm>
#include <numeric>

TEST(StringExtensions, ClipsAtACharacter) {
  using namespace stringExtensions;
  const struct {
    // In a.c.e the first function cuts at the first dot and the other two at the last one. Without
    // a dot both clips give an empty text, while reading from the end gives all of it.
    const char *text, *fromStart, *fromEnd, *readFromEnd;
  } cases[] = {{"ab.cd", "cd", "ab", "cd"},
      {"a.bcd", "bcd", "", "a.bcd"},  // not looked for in the first two
      {"a.c.e", "c.e", "a.c", "e"},
      {"abcd.", "", "abcd", ""},
      {"abcde", "", "", "abcde"},
      {"", "", "", ""}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.text);
    EXPECT_EQ(ClipFromStart(c.text, '.'), c.fromStart);
    EXPECT_EQ(ClipFromEnd(c.text, '.'), c.fromEnd);
    EXPECT_EQ(ReadFromEndUntil(c.text, '.'), c.readFromEnd);
  }
  // The 2 asks for the second dot from the end.
  EXPECT_EQ(ClipFromEnd("ab.c.", '.', 2), "ab");
  EXPECT_EQ(RemovePrefix("Enemy_Crab", "Enemy_"), "Crab");
  EXPECT_EQ(RemovePrefix("Enemy_", "Enemy_"), "Enemy_");
  EXPECT_EQ(ToStringQuoted("") + ToStringQuoted({}), "''null");
}

TEST(StringExtensions, SplitsWithoutAnEmptyEnd) {
  const struct {
    // An empty piece at the front or in the middle is reported; one after the last comma is not.
    const char *text, *segments;
  } cases[] = {{"a,,b,", "[a][][b]"}, {",a", "[][a]"}, {"", ""}, {"a", "[a]"}};
  for (const auto& c : cases) {
    std::string segments;
    stringExtensions::ForEachSplit(
        c.text, ',', [&](std::string_view segment) { segments.append("[").append(segment).append("]"); });
    EXPECT_EQ(segments, c.segments);
  }
}

TEST(VectorExtensions, LimitsComponentsAndWritesThemDown) {
  engine::Vector3 v{1, 2.5f, -3};
  // SetMax keeps the larger of component 2 and 0, so -3 becomes 0. SetMin keeps the smaller of 1
  // and 5, so x stays 1.
  Vector3Extensions::SetMax(v, 2, 0);
  Vector3Extensions::SetMin(v, 0, 5);
  EXPECT_THROW(Vector3Extensions::SetMax(v, 3, 0), std::out_of_range);
  std::string builder = "at ";
  EXPECT_EQ(Vector3Extensions::ToStringFull(v, builder), "at (1, 2.5, 0)");
  EXPECT_EQ(builder, "");
}

TEST(ListExtensions, ShufflesWithoutLosingAnything) {
  std::vector<int> list(50);
  std::iota(list.begin(), list.end(), 0);
  const std::vector<int> ordered = list;
  EXPECT_NE(ListExtensions::Shuffle(list), ordered);
  EXPECT_TRUE(std::ranges::is_permutation(list, ordered));
  EXPECT_EQ(IndexSafeHelper::NullAndIndexSafeGet(ordered, 7), 7);
  EXPECT_EQ(IndexSafeHelper::NullAndIndexSafeGet(ordered, -1), 0);
  EXPECT_EQ(IndexSafeHelper::NullAndIndexSafeGet(ordered, 50), 0);
}

TEST(TransformExtensions, FindsTheNearestLevelFirst) {
  const TestWorld world;
  const auto make = [](const char* name, engine::Ref<engine::Transform> parent = {}) {
    return engine::Ref(engine::SceneObject::create(name, parent)->transform());
  };
  const auto root = make("root"), first = make("first", root), second = make("second", root);
  // A depth-first walk would meet this one first, but it lies a level deeper than the child of
  // root, which has to win.
  make("wanted", first);
  const auto wanted = make("wanted", root);
  EXPECT_EQ(TransformExtensions::FindDeep(root, "wanted"), wanted);
  EXPECT_EQ(TransformExtensions::FindDeep(root, "root"), root);
  EXPECT_FALSE(TransformExtensions::FindDeep(second, "wanted"));

  SceneObjectExtensions::SetLayerRecursively(root->object(), 7);
  EXPECT_EQ(first->child(0)->object().layer(), 7);
  SceneObjectExtensions::DestroyChildrenAfter(root, 1);
  TransformExtensions::DestroyAllChildren(first);
  EXPECT_EQ(first->childCount(), 0);
}
