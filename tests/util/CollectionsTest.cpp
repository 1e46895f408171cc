/*
 * Checks the small containers through their public members, including the storage behind them, so
 * a change of layout fails as well as a change of behaviour. Misuse runs in a lambda whose
 * std::out_of_range is turned into its message, so the wording and the numbers are compared too.
 */
#include "engine/base/Json.hpp"
#include "game/util/collections/Array.hpp"
#include "game/util/collections/FixedList.hpp"
#include "game/util/collections/MultiKeyDictionary.hpp"
#include "game/util/collections/SmallDictionary.hpp"
#include "game/util/text/FixedString.hpp"

#include <gtest/gtest.h>

#include <memory>

namespace {

std::string messageOf(const std::function<void()>& misuse) {
  try {
    misuse();
  } catch (const std::out_of_range& error) {
    return error.what();
  }
  return "no error";
}

std::shared_ptr<int> pointTo(int value) { return std::make_shared<int>(value); }

struct Nicknames {
  std::vector<String_5_Array> parts;
  FIELDS(parts)
};

}  // namespace

TEST(FixedList, KeepsItsOrderAndRefusesMisuse) {
  List_int_4 list;
  for (const int value : {1, 2, 3}) list.Add(value);
  list.Insert(2, 9);
  EXPECT_EQ(list.v, (std::array{1, 2, 9, 3}));
  EXPECT_EQ(messageOf([&] { list.Add(5); }), "List full 4");
  EXPECT_EQ(messageOf([&] { list.Insert(0, 5); }), "List full 4");
  list.RemoveAt(0);
  // Removal moves the later entries down and clears the place left over. Index 3 still exists in
  // the array but is refused below, because the count is now 3.
  EXPECT_EQ(list.v, (std::array{2, 9, 3, 0}));
  EXPECT_EQ(messageOf([&] { list[3] = 1; }), "Index out of range 3 count 3");
  EXPECT_EQ(messageOf([&] { list.RemoveAt(-1); }), "Index out of range -1 count 3");
}

TEST(FixedString, HoldsWhatFits) {
  EXPECT_EQ(String_5("ABCDEFG").ToString(), "ABCDE");
  // Length counts characters, not UTF-8 bytes: ä takes two bytes here but counts once.
  const String_5 text = "äB";
  EXPECT_EQ(text.Length(), 2);
  EXPECT_TRUE(text == "äB" && text != "äBC" && text != "" && String_5() == "");
  EXPECT_EQ(messageOf([&] { (void)text[2]; }), "Index out of range 2 max 1");
}

TEST(FixedString, HashesAreTheStoredOnes) {
  EXPECT_EQ(String_4().GetHashCode(), 5381);
  EXPECT_EQ(String_16("AB").GetHashCode(), (5381 * 33 + 65) * 33 + 66);
  // Both lanes start at 5381. The first takes A and the second B, and joining them wraps around in
  // unsigned arithmetic.
  const auto twoLanes = [](std::uint32_t h1, std::uint32_t h2) {
    return static_cast<std::int32_t>(h1 + h2 * 1566083941u);
  };
  EXPECT_EQ(String_5().GetHashCode(), twoLanes(5381, 5381));
  EXPECT_EQ(String_5("AB").GetHashCode(), twoLanes((5381 * 33) ^ 65, (5381 * 33) ^ 66));
}

TEST(FixedString, IsATextInContent) {
  Nicknames names;
  engine::fromJson(R"({"parts":["Swift","Fox"]})", names);
  ASSERT_EQ(names.parts.size(), 2u);
  EXPECT_EQ(names.parts[1].value, "Fox");
  Nicknames copy;
  engine::fromJson(engine::toJson(names), copy);
  EXPECT_EQ(copy.parts[0].value, "Swift");
}

TEST(Array, GrowsByDoublingAndReadsNoneElsewhere) {
  Array<std::shared_ptr<int>> array(20);
  // 20 doubles to 40 and then 80 until index 45 fits.
  array.Set(45, pointTo(1));
  EXPECT_EQ(array.Values.size(), 80u);
  EXPECT_EQ(*array[45], 1);
  EXPECT_FALSE(array[100] || array[-1]);
  array.Set(-1, pointTo(2));
  Array<std::shared_ptr<int>> empty(0);
  // Doubling zero would stay at zero, so an empty array needs another way to start growing.
  empty.Set(2, pointTo(3));
  EXPECT_EQ(empty.Values.size(), 4u);
}

TEST(SmallDictionary, ReusesThePlacesOfRemovedEntries) {
  Int16SmallDictionary<std::shared_ptr<int>> map(2);
  for (const int key : {5, 6, 7}) map.Add(static_cast<std::int16_t>(key), pointTo(key));
  EXPECT_EQ(map.Capacity(), 4);
  EXPECT_EQ(*map.Get(7), 7);
  // Remove returns the place it freed and leaves its second argument there as the key. So key 0 is
  // found and Count stays 3, until AddOverride puts 8 into that same place.
  EXPECT_EQ(map.Remove(6, 0), 1);
  EXPECT_EQ(map.Remove(6, 0), -1);
  EXPECT_FALSE(map.Get(6));
  EXPECT_TRUE(map.Contains(0));
  EXPECT_EQ(map.Count, 3);
  map.AddOverride(8, pointTo(8));
  EXPECT_EQ(map.GetKeyFromIndex(1), 8);
  EXPECT_EQ(map.Count, 3);

  Int32SmallDictionary<std::shared_ptr<int>> empty(0);
  empty.AddOverride(1, pointTo(1));
  EXPECT_EQ(*empty.Get(1), 1);
}

TEST(MultiKeyDictionary, FindsByBothKeys) {
  MultiKeyDictionary<int, std::string, int> map;
  map[1]["a"] = 5;
  EXPECT_TRUE(map.ContainsKey(1, "a"));
  EXPECT_FALSE(map.ContainsKey(1, "b") || map.ContainsKey(2, "a"));
}
