#pragma once

#include "engine/base/Enum.hpp"
#include "tests/life/Books.hpp"
#include "tests/support/MemoryUse.hpp"

#include <array>
#include <atomic>
#include <cstdint>
#include <filesystem>

// A silent server takes connections and answers nothing.
ENUM(ServerState, std::uint8_t, Up, Down, Silent)

// How a sitting ends when its time is up.
ENUM(Ending,
    std::uint8_t,
    Quits,   // by the game's own question, at home
    Closed,  // by the system, wherever he is
    Killed,
    KilledWhileAway,
    KilledAmongRewards,  // the next that come
    KilledWhileSaving)   // by the next write to the disk

// One run of the program.
struct Sitting {
  float minutes = 1;
  ServerState server = ServerState::Up;  // at first
  bool againstRecordedRuns = false;
  bool isHectic = false;        // absences, changes of the server and slips of the finger follow each other closely
  bool measuresMemory = false;  // after a third of its time, at its end and, if it has grown, as long again
  int framesPerSecond = 30;
  Ending ending = Ending::Quits;
};

// clang-format off
// What no life may lack.
ENUM(Experience, std::uint8_t,
     AgeQuestion, TutorialSwipe, Lesson, FreeRun, Round, RecordedRun, Pause, GivingUp, Defeat, Victory, Bag, Upgrade,
     Skin, VictoryRoad, Events, Gift, WatchedAdvert, SkippedAdvert, Settings, Language, BackKey, StrayTap,
     ShortAbsence, LongAbsence, Login, ServerDown, ServerSilent, Restart, Kill, COUNT)
// clang-format on

// All that the test remembers of a life. It lies in a file that the test and the game's process both map, so a kill
// loses none of it.
struct Diary {
  // Makes the file when there is none.
  static Diary& in(const std::filesystem::path& folder);

  std::uint32_t seed = 0;
  int sittings = 0;  // with this one
  Sitting sitting;
  bool wasKilled = false, wasKilledWhileSaving = false;  // since the books were last kept
  std::atomic<bool> expectsKill = false;

  std::atomic<std::int64_t> utcTicks = 0;
  std::atomic<std::int64_t> frames = 0;
  double secondsPlayed = 0;
  double secondsAway = 0;

  // The game's process asks, the test follows.
  std::atomic<ServerState> wantedServer{}, server{};

  Books books;
  MemoryUse earlyMemory, lateMemory;  // in the sitting that measures it
  bool memoryHasGrown() const {
    return lateMemory.bytes > earlyMemory.bytes + 1'000'000 || lateMemory.components > earlyMemory.components + 10;
  }

  void note(Experience what) { ++counts[engine::toInt(what)]; }
  int count(Experience what) const { return counts[engine::toInt(what)]; }
  bool lacks(Experience what) const { return count(what) == 0; }

private:
  std::array<int, engine::toInt(Experience::COUNT)> counts{};
};
