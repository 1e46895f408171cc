#include "engine/base/Files.hpp"
#include "tests/support/TestFolder.hpp"

#include <gtest/gtest.h>

#include <sys/wait.h>
#include <algorithm>
#include <array>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>

namespace fs = std::filesystem;

namespace {

const fs::path content = std::getenv("CONTENT_DIR") ? std::getenv("CONTENT_DIR") : "build/dev/content";

struct Outcome {
  int exitCode;
  std::string log;  // its standard error

  bool says(std::string_view text) const { return log.find(text) != std::string::npos; }
  auto lines() const { return std::count(log.begin(), log.end(), '\n'); }
};

Outcome run(const fs::path& program, const std::string& arguments) {
  FILE* const pipe = popen((program.string() + " " + arguments + " 2>&1 >/dev/null").c_str(), "r");
  Outcome outcome{-1, {}};
  std::array<char, 4096> buffer;
  while (const std::size_t size = std::fread(buffer.data(), 1, buffer.size(), pipe))
    outcome.log.append(buffer.data(), size);
  const int status = pclose(pipe);
  if (WIFEXITED(status)) outcome.exitCode = WEXITSTATUS(status);
  return outcome;
}

class Program : public testing::Test {
protected:
  const fs::path game = content.parent_path() / "game";
  const TestFolder ownFolder{content.parent_path()};  // beside the build, so that files can be linked
  const fs::path& folder = ownFolder.path;
};

}  // namespace

TEST_F(Program, HelpListsTheOptions) {
  const fs::path output = folder / "help";
  for (const char* const program : {"game", "races"})
    ASSERT_EQ(
        run("sh", "-c '" + (content.parent_path() / program).string() + " --help >>" + output.string() + "'").exitCode,
        0);
  const auto bytes = *engine::readFile(output);
  const std::string help(bytes.begin(), bytes.end());
  for (const char* const option :
      {"Brinbrin Run", "--data DIR", "--offscreen ", "--picture FILE.png", "--settings FILE", "--driver WHO"})
    EXPECT_NE(help.find(option), std::string::npos) << help;
}

TEST_F(Program, TheGameStartsWithNothingToReport) {
  for (int start = 0; start < 2; ++start) {
    const Outcome outcome = run(game, "--offscreen --step 20 --frames 400 --data " + (folder / "data").string());
    EXPECT_EQ(outcome.exitCode, 0);
    EXPECT_EQ(outcome.log, "");
  }
}

TEST_F(Program, WithoutADisplayItSaysSoAndEnds) {
  const Outcome outcome = run("env", "-i " + game.string() + " --frames 1 --data " + folder.string());
  EXPECT_EQ(outcome.exitCode, 1);
  EXPECT_TRUE(outcome.says("there is no display")) << outcome.log;
}

TEST_F(Program, WrongArgumentsAreOneClearLine) {
  std::ofstream(folder / "touches") << "# frame, phase, finger, x, y\n5, Began, 0, 10, 20\n6 Begun 0 10 20\n";
  const std::pair<std::string, std::string> cases[] = {
      {"--fast", "unknown option"},
      {"--frames", "needs a value"},
      {"--frames -1", "--frames must be a number"},
      {"--step 0", "--step must be a number"},
      {"--step 20ms", "--step must be a number"},
      {"--touches " + (folder / "touches").string(), "touches:3: a touch is"},
      {"--touches " + (folder / "none").string(), "cannot read the touches"},
      {"--data " + (game / "data").string(), "data folder"},  // below a file no folder can be made
  };
  for (const auto& [arguments, message] : cases) {
    const Outcome outcome = run(game, "--offscreen " + arguments);
    EXPECT_GT(outcome.exitCode, 0) << arguments;
    EXPECT_TRUE(outcome.says(message)) << arguments << ": " << outcome.log;
    EXPECT_EQ(outcome.lines(), 1) << arguments << ": " << outcome.log;
  }
}

TEST_F(Program, MistakesInTheSettingsAreOneClearLine) {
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
    std::ofstream(folder / "settings.json") << text;
    const Outcome outcome = run(game,
        "--offscreen --frames 0 --data " + folder.string() + " --settings " + (folder / "settings.json").string());
    EXPECT_EQ(outcome.exitCode, 2) << text;
    EXPECT_TRUE(outcome.says(message)) << text << ": " << outcome.log;
    EXPECT_EQ(outcome.lines(), 1) << text << ": " << outcome.log;
  }
  EXPECT_EQ(run(game, "--settings " + (folder / "none").string()).exitCode, 2);
}

TEST_F(Program, OneCopyAtATimeUsesADataFolder) {
  const std::string arguments = "--offscreen --step 20 --frames 1 --data " + folder.string();
  {
    const engine::FolderLock otherCopy(folder);
    const Outcome outcome = run(game, arguments);
    EXPECT_EQ(outcome.exitCode, 1);
    EXPECT_TRUE(outcome.says("another copy")) << outcome.log;
    EXPECT_EQ(outcome.lines(), 1) << outcome.log;
  }
  EXPECT_EQ(run(game, arguments).exitCode, 0);
}

TEST_F(Program, DamagedContentEndsItBeforeAnythingIsStored) {
  fs::create_hard_link(game, folder / "game");
  fs::copy(content, folder / "content");
  const std::string arguments = "--offscreen --step 20 --frames 1 --data " + (folder / "data").string();
  ASSERT_EQ(run(folder / "game", arguments).exitCode, 0);
  fs::remove_all(folder / "data");

  for (const std::string name : {"builtin", "bundleresources", "content"}) {
    const auto whole = *engine::readFile(folder / "content" / name);
    auto damaged = whole;
    damaged.back() ^= 1;
    engine::replaceFile(folder / "content" / name, damaged);
    const Outcome outcome = run(folder / "game", arguments);
    EXPECT_GT(outcome.exitCode, 0) << name;
    EXPECT_TRUE(outcome.says(name + " is damaged")) << outcome.log;
    EXPECT_EQ(outcome.lines(), 1) << outcome.log;
    fs::remove(folder / "content" / name);
    EXPECT_TRUE(run(folder / "game", arguments).says(name + " is missing"));
    engine::replaceFile(folder / "content" / name, whole);
  }
  EXPECT_FALSE(fs::exists(folder / "data"));
}

TEST_F(Program, TheSameArgumentsGiveTheSameRaces) {
  const auto lines = [&](const std::string& arguments) {
    const fs::path output = folder / "lines";
    const std::string command = (content.parent_path() / "races").string() + " " + arguments + " >" + output.string();
    const Outcome outcome = run("sh", "-c '" + command + "'");
    EXPECT_EQ(outcome.exitCode, 0);
    EXPECT_EQ(outcome.lines(), 1) << outcome.log;  // a warning that there is no record of this race yet
    std::vector<std::string> withoutMeasures;
    std::ifstream input(output);
    for (std::string line; std::getline(input, line);)
      withoutMeasures.push_back(line.substr(0, line.find("meanMicros")));
    return withoutMeasures;
  };
  const std::string arguments = "--race 2 --round 3 --seed 7 --runs 2 --driver 50 --step 33";
  const auto first = lines(arguments);
  ASSERT_EQ(first.size(), 2u);
  EXPECT_TRUE(first[1].starts_with(R"({"race": 2, "round": 3, "seed": 8, "place": )")) << first[1];
  EXPECT_EQ(lines(arguments), first);
}

// A won final leaves a prize to be paid out, and the prize the lesson of the first training bag.
TEST_F(Program, RacesStartsOnAFolderInWhichAPrizeOrALessonIsDue) {
  const std::string data = " --data " + (folder / "data").string();
  for (int start = 0; start < 3; ++start) {
    const Outcome outcome = run(content.parent_path() / "races", "--round 3 --seed 3" + data);
    EXPECT_EQ(outcome.exitCode, 0) << "start " << start << '\n' << outcome.log;
    if (start > 0) run(game, "--offscreen --step 20 --frames 400" + data);
  }
}

TEST_F(Program, RacesRefusesWhatItCannotPlay) {
  for (const char* arguments : {"--round 4", "--race 9", "--driver sleepy", "--seed", "--laps 2"}) {
    const Outcome outcome = run(content.parent_path() / "races", arguments);
    EXPECT_EQ(outcome.exitCode, 2) << arguments;
    EXPECT_TRUE(outcome.says("races: ")) << arguments;
  }
}
