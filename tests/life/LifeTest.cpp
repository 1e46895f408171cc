// One player, from his first start on.

#include "tests/life/Life.hpp"

using enum Ending;
using enum ServerState;

namespace {

int numberFrom(const char* variable, int otherwise) {
  return std::getenv(variable) ? std::atoi(std::getenv(variable)) : otherwise;
}

}  // namespace

// LIFE_MINUTES=300 LIFE_SEED=2 for a long one.
TEST(Life, IsNeverStuckAndLosesNothing) {
  const auto minutes = static_cast<float>(numberFrom("LIFE_MINUTES", 24));
  Life life(numberFrom("LIFE_SEED", 1));

  // He installs the game in a tunnel. Its first start is cut short, and the battery dies in the tutorial.
  life.play({.minutes = 0, .server = Down, .ending = KilledWhileSaving});
  life.play({.minutes = 0.25f, .server = Down, .ending = Killed});
  // The next time he gets as far as his first winnings.
  life.play({.minutes = 1, .ending = KilledAmongRewards});
  // His phone is not kind to him.
  life.play({.minutes = 0.5f, .server = Silent, .ending = KilledWhileSaving});
  life.play({.minutes = 0.5f, .isHectic = true, .framesPerSecond = 60, .ending = Closed});
  life.play({.minutes = 0.5f, .ending = KilledWhileAway});
  // So it goes on, day after day.
  while (life.goesWell() && life.minutes() < minutes / 2) life.play(life.anySitting(4));
  // Once he does not close the game for as long again.
  life.play({.minutes = minutes / 2, .againstRecordedRuns = true, .measuresMemory = true, .ending = Quits});
  // What chance has kept from him comes in the end.
  while (life.goesWell() && !life.lacks().empty() && life.minutes() < minutes + 60) life.play(life.anySitting(3));
  // A last look: it is all still there.
  life.play({.minutes = 0, .ending = Quits});

  std::cout << life.summary();
  ASSERT_TRUE(life.goesWell());
  EXPECT_EQ(life.lacks(), "");
  EXPECT_FALSE(life.diary.memoryHasGrown()) << "three times in turn";
  EXPECT_GT(life.server->accounts[life.diary.books[Item::Account]].save.generation, 0);
  EXPECT_FALSE(life.server->runs.empty());
}

// Database, network and mesh merging at work together.
TEST(ThreadsLife, BeginsWell) {
  Life life(numberFrom("LIFE_SEED", 1));
  life.play({.minutes = 2, .ending = Closed});
  life.play({.minutes = 0.5f, .server = Silent, .ending = KilledWhileSaving});
  life.play({.minutes = 2, .againstRecordedRuns = true, .ending = Closed});
  std::cout << life.summary();
  EXPECT_TRUE(life.goesWell());
  EXPECT_GT(life.diary.books[Item::Account], 0) << "he never got online";
}

int main(int count, char** arguments) {
  if (count == 3 && arguments[1] == std::string_view("--sitting")) return Life::sit(arguments[2]);
  testing::InitGoogleTest(&count, arguments);
  return RUN_ALL_TESTS();
}
