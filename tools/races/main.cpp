// Plays races with the real game and prints how they went: see README.md.

#include "game/framework/flow/Main.hpp"
#include "engine/app/Application.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/AboutGame.hpp"
#include "game/framework/flow/ProgramArguments.hpp"
#include "game/level/LevelController.hpp"
#include "game/meta/progress/GadgetProgressModule.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/opponents/race/MultiplayerController.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "tests/support/TestFolder.hpp"
#include "tools/races/BlindFinger.hpp"
#include "tools/races/RaceDirector.hpp"
#include "tools/races/RoundWatch.hpp"
#include "tools/races/ThreadTime.hpp"

#include <unistd.h>
#include <atomic>
#include <fstream>
#include <iomanip>
#include <iostream>
#include <random>

namespace fs = std::filesystem;

namespace {

// What the command line asks for; a field keeps its default if its option is not given. An empty
// data folder means a temporary one, and an empty picture folder means that nothing is drawn.
struct Options {
  enum class Driver { Autopilot, Last, Idle, Random, Skill };

  bool onlyCounts = false;
  std::int32_t race = 1;
  std::optional<std::int32_t> round;
  std::uint32_t seed = 1;
  std::uint32_t runs = 1;
  Driver driver = Driver::Autopilot;
  std::int32_t skill = 0;
  float step = 1 / 60.0f;  // seconds
  std::int32_t unlocked = 0;
  std::optional<std::int32_t> stats;
  std::string gadget;
  // If set, it replaces the race: round, unlocked, stats and gadget then have no influence on the
  // run.
  std::optional<std::int32_t> freeMetres;
  fs::path data, pictures;
};

void chooseDriver(Options& options, const std::string& name) {
  using enum Options::Driver;
  options.driver = name == "autopilot" ? Autopilot
                   : name == "last"    ? Last
                   : name == "idle"    ? Idle
                   : name == "random"  ? Random
                                       : Skill;
  // Any word other than the four names ends up here, so the label lists them for whoever has
  // mistyped one.
  if (options.driver == Skill)
    options.skill = parseNumber(name, 0, "--driver: autopilot, last, idle, random or a skill, which");
}

// The setters keep a reference to the options and write to them when they are called, so the
// options must outlive the table.
std::vector<ProgramOption> optionTable(Options& o) {
  using Text = const std::string&;
  return {
      {"--count", "", "Only print how many races there are", [&](Text) { o.onlyCounts = true; }},
      {"--race", "N", "Which race, from 1", [&](Text value) { o.race = parseNumber(value, 1, "--race"); }},
      {"--round",
          "N",
          "Only this round; otherwise all three, whatever their results",
          [&](Text value) { o.round = parseNumber(value, 1, "--round"); }},
      {"--free",
          "METRES",
          "A free run instead of a race",
          [&](Text value) { o.freeMetres = parseNumber(value, 1, "--free"); }},
      {"--runs", "N", "How often", [&](Text value) { o.runs = parseNumber(value, 1u, "--runs"); }},
      {"--seed",
          "N",
          "Of the first run; each further one takes the next",
          [&](Text value) { o.seed = parseNumber(value, 1u, "--seed"); }},
      {"--driver",
          "WHO",
          "autopilot, last (waits before the line for all bots), idle, random, or a skill from 0 to 100 that never "
          "boosts",
          [&](Text value) { chooseDriver(o, value); }},
      {"--unlocked",
          "N",
          "Open so many races, which picks the difficulty",
          [&](Text value) { o.unlocked = parseNumber(value, 1, "--unlocked"); }},
      {"--stats",
          "N",
          "Of the player, each; otherwise those of a middling bot",
          [&](Text value) { o.stats = parseNumber(value, 0, "--stats"); }},
      {"--gadget", "ID", "The player wears it, at its first level", [&](Text value) { o.gadget = value; }},
      {"--step",
          "MILLISECONDS",
          "The length of every frame",
          [&](Text value) { o.step = parseNumber(value, 0.001f, "--step") / 1000; }},
      {"--pictures",
          "DIR",
          "Draw, and write a picture there every two seconds",
          [&](Text value) { o.pictures = value; }},
      {"--data",
          "DIR",
          "Keep what the game stores in this folder",
          [&](Text value) { o.data = usableDataFolder(value); }},
      settingsOption(),
  };
}

std::int64_t megabytesHeld() {
  std::int64_t pages = 0, residentPages = 0;
  std::ifstream("/proc/self/statm") >> pages >> residentPages;
  // The second number in the file counts the resident pages, and the shift by 20 turns bytes into
  // megabytes: 25600 pages of 4096 bytes give 100. If the file cannot be read, the result is 0.
  return residentPages * sysconf(_SC_PAGESIZE) >> 20;
}

// Owns the game and plays what the options ask for. playAll() calls playRound() or playFreeRun()
// for each run; both let drive() run the frames and pass the watch it returns to report(). What
// makes going on pointless, such as a round that does not start, throws through require(). A fault
// within a run only clears allWell, and the next run follows.
class Races {
public:
  Races(const Options& options_, const engine::ApplicationSettings& settings)
      : options(options_),
        application(settings) {}
  // The hook refers to this object. It is removed before the members are destroyed, since the
  // application could still log while it shuts down.
  ~Races() { engine::setLogHook({}); }

  // Returns false if something went wrong in a race.
  bool playAll() {
    // The numbers of races and gadgets are known only once the game is up, so these options are
    // checked here and not when they are read.
    require(director.goHome(), "the game did not start");
    const std::int32_t raceCount = RaceModule::Instance()->RacesCount();
    if (options.onlyCounts) {
      std::cout << raceCount << std::endl;
      return true;
    }
    if (std::max(options.race, options.unlocked) > raceCount)
      throw BadArguments("there are " + std::to_string(raceCount) + " races");
    // A negative index means that the id is unknown. The director looks the gadget up without a
    // check of its own.
    if (!options.gadget.empty() && GadgetProgressModule::instance()->gadgetConfigAsset->GetIndex(options.gadget) < 0)
      throw BadArguments("there is no gadget " + options.gadget);
    // It draws the ids of the recorded runs. They must differ from those of earlier programs with the same data folder.
    Main::instance->RandomGenerator = engine::MersenneTwister(std::random_device()());
    // With seed 7 and 3 runs the seeds are 7, 8 and 9. All rounds of one run share its seed.
    for (std::uint32_t run = 0; run < options.runs; ++run) {
      if (options.freeMetres)
        playFreeRun(options.seed + run);
      else
        for (std::int32_t round = options.round.value_or(1); round <= options.round.value_or(RaceModule::RoundCount);
             ++round)
          playRound({.race = options.race,
              .round = round,
              .seed = options.seed + run,
              .unlocked = options.unlocked,
              .gadget = options.gadget.empty() ? nullptr : options.gadget.c_str(),
              .stats = options.stats});
    }
    return allWell;
  }

private:
  static void require(bool holds, const char* otherwise) {
    if (!holds) throw std::runtime_error(otherwise);
  }

  void nextFrame() {
    // Set again in every frame, because the game sets a log hook of its own when it starts.
    engine::setLogHook([this](std::string_view text, std::string_view stack, engine::LogType type) {
      // Counts errors and exceptions, and hands each message on to the game's log. The counter is
      // atomic, so that messages from other threads are counted correctly too.
      errors += type == engine::LogType::Error || type == engine::LogType::Exception;
      Log::HandleLog(text, stack, type);
    });
    application.step();
  }

  void playRound(const RaceDirector::Round& round) {
    constexpr float longestRound = 120;
    require(director.start(round), "the round did not start");
    const RoundWatch watch = drive(round, longestRound, [] { return LevelController::instance->runEndedCalled; });
    const bool hasEnded = LevelController::instance->runEndedCalled;
    const RaceModule& race = *RaceModule::Instance();
    // Without an end there is no final position, so the place at the moment when time ran out is
    // reported. It has to be read before the way back, which leaves the level.
    const std::int32_t place =
        hasEnded ? race.position : LevelController::instance->multiplayerController->CurrentPlacement();
    const bool qualified = hasEnded && race.IsQualify();
    // After an end the result screen stays open, from which start() can go on with the next round.
    // A run that was cut short is given up, and the next round starts from home.
    const bool isBack = hasEnded ? director.reachResult() : director.goHome();
    // Printed before the way back is judged, so that the line is not lost if that has failed.
    report(round, place, qualified, watch);
    require(isBack, "the game did not come back to the menu");
    // Running out of time is no failure if the player was resting in the last frame, for example
    // an idle one under a canopy.
    allWell &= hasEnded || watch.playerRests;
  }

  void playFreeRun(std::uint32_t seed) {
    // About 6.7 metres a second. A run of 1000 metres thus gets 150 seconds, and 10 more on top.
    constexpr float slowestSpeed = 800 / 120.0f;
    const RaceDirector::Round none{.race = 0, .round = 0, .seed = seed};
    const auto isFarEnough = [this] { return RaceDirector::player()->Position().z >= *options.freeMetres; };
    require(director.startFreeRun(seed), "the run did not start");
    const RoundWatch watch = drive(none, 10 + *options.freeMetres / slowestSpeed, isFarEnough);
    // Judged before goHome(), because isFarEnough() needs the player, who is gone outside of a
    // level.
    allWell &= isFarEnough() || watch.playerRests;
    const bool isBack = director.goHome();
    report(none, 0, false, watch);
    require(isBack, "the game did not come back to the menu");
  }

  // Sets up the chosen driver and lets frames pass until isOver() holds or the time is up. It
  // needs a level with a player in it. An idle player gets neither autopilot nor finger.
  RoundWatch drive(const RaceDirector::Round& round, float mostSeconds, const std::function<bool()>& isOver) {
    using enum Options::Driver;
    if (options.driver == Autopilot || options.driver == Last) RaceDirector::startAutopilot();
    if (options.driver == Skill) RaceDirector::startAutopilotWithoutBoost(options.skill);
    BlindFinger finger(application, round.seed);
    RoundWatch watch(options.driver == Idle || options.driver == Random);
    const double end = engine::Time::unscaledTime() + mostSeconds;
    for (std::int32_t nextPicture = 0; !isOver() && engine::Time::unscaledTime() < end;) {
      if (options.driver == Random) finger.act();
      // Nothing but the frame itself lies between the two readings, so the work of the watch and
      // of the pictures is not counted.
      const double before = threadMicroseconds();
      nextFrame();
      watch.afterFrame(static_cast<float>(threadMicroseconds() - before));
      if (options.driver == Last) RaceDirector::letAllPass();
      // The exchange passes on the second that was due and sets the next one, so the names carry
      // 0, 2, 4 and so on.
      if (!options.pictures.empty() && watch.seconds >= nextPicture)
        writePicture(round, std::exchange(nextPicture, nextPicture + 2));
    }
    // Ends a touch that is still down, so that it does not reach into the menus or the next round.
    finger.lift();
    RaceDirector::player()->MainController->StopAutopilot();
    return watch;
  }

  void writePicture(const RaceDirector::Round& round, std::int32_t second) {
    std::ostringstream name;
    // Gives names such as race2-round1-seed7-004.png. The width applies only to the second, and
    // its zeros keep the pictures of a round in order when sorted by name.
    name << "race" << round.race << "-round" << round.round << "-seed" << round.seed << '-' << std::setfill('0')
         << std::setw(3) << second << ".png";
    fs::create_directories(options.pictures);
    require(application.writePicture(options.pictures / name.str()), "cannot write a picture");
  }

  void report(const RaceDirector::Round& round, std::int32_t place, bool qualified, const RoundWatch& watch) {
    std::string states;
    for (const MOVEMENTSTATE state : watch.states)
      states += (states.empty() ? "\"" : ", \"") + engine::nameOf(state) + '"';
    // Reads and clears in one step, so that an error logged meanwhile goes into the next line
    // instead of getting lost. Errors from the way to the start and back count as well.
    const std::int32_t newErrors = errors.exchange(0);
    std::cout << std::boolalpha << std::fixed << std::setprecision(1) << R"({"race": )" << round.race
              << R"(, "round": )" << round.round << R"(, "seed": )" << round.seed << R"(, "place": )" << place
              << R"(, "qualified": )" << qualified << R"(, "seconds": )" << watch.seconds << R"(, "metres": )"
              << std::lround(watch.metres) << R"(, "states": [)" << states << R"(], "stuck": )"
              << watch.stuck + watch.faultCount(SolidsFault::HangsOnWall) << R"(, "through": )"
              << watch.faultCount(SolidsFault::PassesThrough) << R"(, "inside": )"
              << watch.faultCount(SolidsFault::StaysInside) << R"(, "onAir": )"
              << watch.faultCount(SolidsFault::RunsOnAir) << R"(, "paidTwice": )"
              << watch.faultCount(SolidsFault::IsPaidTwice) << R"(, "errors": )" << newErrors << R"(, "meanMicros": )"
              << watch.meanMicros() << R"(, "slowMicros": )" << watch.slowMicros() << R"(, "megabytes": )"
              << megabytesHeld() << '}' << std::endl;
    // Once false it stays false, so one bad run decides the result of the whole program.
    allWell &= watch.allWell() && newErrors == 0;
  }

  const Options& options;
  std::atomic<std::int32_t> errors = 0;  // since the last line
  bool allWell = true;
  engine::Application application;
  // The frames in which the director waits go through nextFrame() too, so errors on the way
  // through the menus are also counted.
  RaceDirector director{[this] { nextFrame(); }};
};

bool run(const Options& options) {
  // An empty optional compares as less than any number, so leaving out the round passes.
  if (options.round > RaceModule::RoundCount) throw BadArguments("a race has three rounds");
  // Lives until the races are over, because the game may keep its data in it.
  const TestFolder temporary;
  engine::ApplicationSettings settings;
  // Found beside the program file, whatever the current folder is.
  settings.contentFolder = fs::read_symlink("/proc/self/exe").parent_path() / "content";
  settings.dataFolder = options.data.empty() ? temporary.path : options.data;
  settings.fixedFrameTime = options.step;
  settings.randomSeed = options.seed;
  settings.language = "en";
  if (!options.pictures.empty()) settings.display = engine::ApplicationSettings::Display::Offscreen;
  describeGame(settings);
  return Races(options, settings).playAll();
}

}  // namespace

// The introduction is switched off before run() creates the application. The options are declared
// out here because the table fills them and the last function then reads them. The program ends
// with 0 if all went well and with 1 if a run had a fault.
int main(int count, char** arguments) {
  RaceDirector::skipTheIntroduction();
  Options options;
  return runProgram("races",
      "Plays the real game as fast as it goes and prints a line for each round.",
      optionTable(options),
      {arguments + 1, arguments + count},
      [&] { return run(options) ? 0 : 1; });
}
