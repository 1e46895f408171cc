/*
 * Starts the built game and races programs as separate processes and judges them from outside: by
 * exit code, output, log and the files they leave. Wrong arguments and settings must end with 2
 * and one line in the log, apart from a data folder that cannot be made, which gives 1, as do a
 * missing display and a folder in use. Each test has its own folder for data and settings. Some
 * start a program repeatedly on the same data, since a first start finds nothing there and a later
 * one what was left.
 */
#include "engine/base/Files.hpp"
#include "game/persistence/database/SQLite.hpp"
#include "tests/program/RunProgram.hpp"
#include "tests/support/ProgramFolder.hpp"
#include "tests/support/TestFolder.hpp"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <sstream>
#include <string>

namespace fs = std::filesystem;

namespace {

class Program : public testing::Test {
protected:
  const fs::path game = programFolder() / "game", races = programFolder() / "races";
  const TestFolder ownFolder{programFolder()};  // beside the build, so that files can be linked
  const fs::path& folder = ownFolder.path;
};

}  // namespace

TEST_F(Program, HelpListsTheOptions) {
  std::string help;
  // The two help texts are joined, so an option may be listed by either program.
  for (const fs::path& program : {game, races}) {
    const Outcome outcome = runProgram(program, {"--help"});
    EXPECT_EQ(outcome.exitCode, 0);
    help += outcome.output;
  }
  for (const char* const option :
      {"Brinbrin Run", "--data DIR", "--offscreen ", "--picture FILE.png", "--settings FILE", "--driver WHO"})
    EXPECT_NE(help.find(option), std::string::npos) << help;
}

TEST_F(Program, TheGameStartsWithNothingToReport) {
  // The first start has to make the data folder, the second one has to read what the first left;
  // neither may log anything.
  for (int start = 0; start < 2; ++start) {
    const Outcome outcome =
        runProgram(game, {"--offscreen", "--step", "20", "--frames", "400", "--data", folder / "data"});
    EXPECT_EQ(outcome.exitCode, 0);
    EXPECT_EQ(outcome.log, "");
  }
}

TEST_F(Program, WithoutADisplayItSaysSoAndEnds) {
  // env -i starts the game with an empty environment, so variables that name a display, such as
  // DISPLAY, are gone. env itself is found through PATH, as its name has no folder.
  const Outcome outcome = runProgram("env", {"-i", game, "--frames", "1", "--data", folder});
  EXPECT_EQ(outcome.exitCode, 1);
  EXPECT_TRUE(outcome.says("there is no display")) << outcome.log;
}

TEST_F(Program, WrongArgumentsAreOneClearLine) {
  std::ofstream(folder / "touches") << "# frame, phase, finger, x, y\n5, Began, 0, 10, 20\n6 Begun 0 10 20\n";
  const struct {
    std::string option;
    std::vector<std::string> value;
    std::string message;
    int exitCode = 2;
  } cases[] = {
      {"--fast", {}, "unknown option"},
      {"--frames", {}, "needs a value"},
      {"--frames", {"-1"}, "--frames must be a number"},
      {"--step", {"0"}, "--step must be a number"},
      {"--step", {"20ms"}, "--step must be a number"},
      {"--touches", {folder / "touches"}, "touches:3: a touch is"},
      {"--touches", {folder / "none"}, "cannot read the touches"},
      {"--data", {game / "data"}, "data folder", 1},  // below a file no folder can be made
      {"--data", {folder / std::string(250, 'a') / std::string(250, 'b')}, "path of the data folder"},
  };
  for (const auto& [option, value, message, exitCode] : cases) {
    std::vector<std::string> arguments{"--offscreen", option};
    arguments.insert(arguments.end(), value.begin(), value.end());
    const Outcome outcome = runProgram(game, arguments);
    EXPECT_EQ(outcome.exitCode, exitCode) << message;
    EXPECT_TRUE(outcome.says(message)) << message << ": " << outcome.log;
    EXPECT_EQ(outcome.lines(), 1) << message << ": " << outcome.log;
  }
}

TEST_F(Program, MistakesInTheSettingsAreOneClearLine) {
  // The lengths are near misses: the puzzlePrefix here has 30 characters instead of 31. "only ten
  // é" has ten characters but eleven bytes in UTF-8, so a check that only counted bytes would let
  // it through.
  const std::pair<std::string, std::string> cases[] = {
      {R"({"feature": {}})", "feature"},
      {R"({"features": {"flying": true}})", "flying"},
      {R"({"features": {"networking": "yes"}})", "settings.json"},
      {R"({"features": {"networking": null}})", "networking"},
      {R"({"features": [true]})", "names with values"},
      {R"({"network": {"hots": "a"}})", "hots"},
      {R"({"network": {"port": 65535}})", "port"},
      {R"({"network": {"certificates": "missing.pem"}})", "missing.pem"},
      {R"({"network": {"certificates": "settings.json"}})", "PEM"},
      {R"({"network": {"puzzlePrefix": "thirty letters are one too few"}})", "31 ASCII characters"},
      {R"({"network": {"replyKey": "…"}})", "20 ASCII characters"},
      {R"({"network": {"gatewaySuffix": "example.com"}})", "gatewaySuffix"},
      {R"({"saveDataSalt": 5})", "settings.json"},
      {R"({"saveDataSalt": "…"})", "11 ASCII characters"},
      {R"({"saveDataSalt": "only ten é"})", "11 ASCII characters"},
      {R"({"features": )", "settings.json"},
  };
  for (const auto& [text, message] : cases) {
    // The stream is a temporary, so the file is written out and closed before the program starts.
    // Opening it also drops the text of the previous case.
    std::ofstream(folder / "settings.json") << text;
    const Outcome outcome =
        runProgram(game, {"--offscreen", "--frames", "0", "--data", folder, "--settings", folder / "settings.json"});
    EXPECT_EQ(outcome.exitCode, 2) << text;
    EXPECT_TRUE(outcome.says(message)) << text << ": " << outcome.log;
    EXPECT_EQ(outcome.lines(), 1) << text << ": " << outcome.log;
  }
  EXPECT_EQ(runProgram(game, {"--settings", folder / "none"}).exitCode, 2);
}

TEST_F(Program, OneCopyAtATimeUsesADataFolder) {
  const std::vector<std::string> arguments{"--offscreen", "--step", "20", "--frames", "1", "--data", folder};
  {
    // Held only within this block. The same arguments must work once the lock is released, which
    // shows that the lock alone stopped the first start.
    const engine::FolderLock otherCopy(folder);
    const Outcome outcome = runProgram(game, arguments);
    EXPECT_EQ(outcome.exitCode, 1);
    EXPECT_TRUE(outcome.says("another copy")) << outcome.log;
    EXPECT_EQ(outcome.lines(), 1) << outcome.log;
  }
  EXPECT_EQ(runProgram(game, arguments).exitCode, 0);
}

TEST_F(Program, DamagedContentEndsItBeforeAnythingIsStored) {
  // The linked program uses the content folder beside it, so the test can damage a copy. The
  // undamaged copy must work first, or the failures below would prove nothing.
  fs::create_hard_link(game, folder / "game");
  fs::copy(contentFolder(), folder / "content");
  const std::vector<std::string> arguments{"--offscreen", "--step", "20", "--frames", "1", "--data", folder / "data"};
  ASSERT_EQ(runProgram(folder / "game", arguments).exitCode, 0);
  fs::remove_all(folder / "data");

  for (const std::string name : {"builtin", "bundleresources", "content"}) {
    const auto whole = *engine::readFile(folder / "content" / name);
    auto damaged = whole;
    // Flips one bit and keeps the size, so the length of the file cannot give the damage away.
    damaged.back() ^= 1;
    engine::replaceFile(folder / "content" / name, damaged);
    const Outcome outcome = runProgram(folder / "game", arguments);
    // Greater than 0 rather than just different from it, because runProgram reports a crash by a
    // signal as -1.
    EXPECT_GT(outcome.exitCode, 0) << name;
    EXPECT_TRUE(outcome.says(name + " is damaged")) << outcome.log;
    EXPECT_EQ(outcome.lines(), 1) << outcome.log;
    fs::remove(folder / "content" / name);
    EXPECT_TRUE(runProgram(folder / "game", arguments).says(name + " is missing"));
    engine::replaceFile(folder / "content" / name, whole);
  }
  // The data of the good start was removed above, so a folder here would come from one of the
  // failed starts.
  EXPECT_FALSE(fs::exists(folder / "data"));
}

TEST_F(Program, TheSameArgumentsGiveTheSameRaces) {
  const auto lines = [&] {
    const Outcome outcome = runProgram(
        races, {"--race", "2", "--round", "3", "--seed", "7", "--runs", "2", "--driver", "50", "--step", "33"});
    EXPECT_EQ(outcome.exitCode, 0);
    EXPECT_EQ(outcome.lines(), 1) << outcome.log;  // a warning that there is no record of this race yet
    std::vector<std::string> withoutMeasures;
    std::istringstream input(outcome.output);
    // The text from "meanMicros" on is cut off, because measured times differ between runs that
    // are otherwise the same.
    for (std::string line; std::getline(input, line);)
      withoutMeasures.push_back(line.substr(0, line.find("meanMicros")));
    return withoutMeasures;
  };
  const auto first = lines();
  ASSERT_EQ(first.size(), 2u);
  // The second run has seed 8: the seed given is that of the first run, and the next one counts
  // up.
  EXPECT_TRUE(first[1].starts_with(R"({"race": 2, "round": 3, "seed": 8, "place": )")) << first[1];
  EXPECT_EQ(lines(), first);
}

// A won final leaves a prize to be paid out, and the prize the lesson of the first training bag.
TEST_F(Program, RacesStartsOnAFolderInWhichAPrizeOrALessonIsDue) {
  const fs::path data = folder / "data";
  for (int start = 0; start < 3; ++start) {
    const Outcome outcome = runProgram(races, {"--round", "3", "--seed", "3", "--data", data});
    EXPECT_EQ(outcome.exitCode, 0) << "start " << start << '\n' << outcome.log;
    // Skipped after the first start, so that the second one meets the folder just as races left
    // it. The third meets it after the game has run on it. Only the exit codes of races are
    // checked.
    if (start > 0) runProgram(game, {"--offscreen", "--step", "20", "--frames", "400", "--data", data});
  }
}

TEST_F(Program, RacesStoresTheRunOfEveryRunnerInEveryRound) {
  std::ofstream(folder / "settings.json") << R"({"features": {"saveBotGhostDatas": true}})";
  for (int start = 0; start < 2; ++start) {
    const Outcome outcome =
        runProgram(races, {"--driver", "last", "--settings", folder / "settings.json", "--data", folder / "data"});
    EXPECT_EQ(outcome.exitCode, 0) << outcome.log;
  }
  SQLite database;
  std::vector<SQLite::Row> runs;
  ASSERT_TRUE(database.open(folder / "data/db.sqlite"));
  ASSERT_TRUE(database.executeSelect("SELECT runId FROM GhostData;", nullptr, runs));
  database.close();
  // The three rounds have 8, 6 and 4 runners, 18 runs in all. Two starts must give 36, so the
  // second adds to the first.
  EXPECT_EQ(runs.size(), 2u * (8 + 6 + 4));
}

TEST_F(Program, RacesRefusesWhatItCannotPlay) {
  const std::vector<std::string> cases[] = {
      {"--round", "4"}, {"--race", "1000"}, {"--driver", "sleepy"}, {"--seed"}, {"--laps", "2"}, {"--gadget", "EQ_1"}};
  for (const std::vector<std::string>& arguments : cases) {
    const Outcome outcome = runProgram(races, arguments);
    EXPECT_EQ(outcome.exitCode, 2) << arguments.front();
    EXPECT_TRUE(outcome.says("races: ")) << arguments.front();
  }
}

TEST_F(Program, FairRaceFailsWithoutRacesToMeasure) {
  const auto measure = [&] {
    const Outcome outcome = runProgram(folder / "tools/fair-race", {"1", "1"});
    EXPECT_EQ(outcome.exitCode, 1);
    EXPECT_EQ(outcome.output, "");
    EXPECT_TRUE(outcome.says("fair-race: ")) << outcome.log;
    EXPECT_EQ(outcome.lines(), 1) << outcome.log;
  };
  fs::create_directories(folder / "tools");
  // The tool is copied so that it finds the build folder made by this test: at first none at all,
  // later one with a false races program.
  fs::copy_file(programFolder() / "../../tools/fair-race", folder / "tools/fair-race");
  measure();
  fs::create_directories(folder / "build/dev");
  const fs::path idle = folder / "build/dev/races";  // knows a race, but plays none
  // Prints 1 if its first argument is --count and nothing otherwise, and succeeds both times. So
  // the tool learns of one race but gets no result for it.
  std::ofstream(idle) << "#!/bin/sh\n[ \"$1\" != --count ] || echo 1\n";
  fs::permissions(idle, fs::perms::owner_all);
  measure();
}
