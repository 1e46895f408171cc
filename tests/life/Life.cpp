/*
 * Drives one simulated player through many sittings, each in a child process started from this
 * same program. `play` writes the sitting into the shared diary, starts the child, watches it in
 * `waitFor`, then judges its exit status and lets time pass. In the child `sit` plays until Closed
 * or Mishap is thrown or a signal comes. What the child needs to know must stand in the diary
 * before `startProcess`, for both sides map the same file.
 */
#include "tests/life/Life.hpp"

#include "game/util/time/DateTime.hpp"
#include "tests/life/Player.hpp"

#include <fcntl.h>
#include <spawn.h>
#include <sys/prctl.h>
#include <chrono>
#include <csignal>
#include <deque>
#include <fstream>
#include <thread>

using namespace std::chrono_literals;

namespace {

// Phone's own checks run between frames, so a frame that does not end can only be noticed from
// outside, in waitFor.
constexpr auto longestFrame = 100s;  // of real time

std::filesystem::path logOf(const std::filesystem::path& folder, int sitting) {
  return folder / ("sitting-" + std::to_string(sitting) + ".log");
}

std::string lastLines(const std::filesystem::path& file, std::size_t count) {
  std::deque<std::string> lines;
  std::ifstream input(file);
  for (std::string line; std::getline(input, line);) {
    lines.push_back(line);
    // Keeps a window of the newest lines: with a count of 2 the lines a, b, c leave b and c.
    if (lines.size() > count) lines.pop_front();
  }
  std::string text;
  for (const std::string& line : lines) text += line + '\n';
  return text;
}

template <class Visit> void forEachExperience(Visit visit) {
  for (int number = 0; number < engine::toInt(Experience::COUNT); ++number) visit(static_cast<Experience>(number));
}

}  // namespace

Life::Life(std::uint32_t seed) : folder(memoryFolder()), dice{std::mt19937(seed)}, diary(Diary::in(folder.path)) {
  diary.seed = seed;
  // The game's clock reads this value and not the machine's time, so every life starts on the same
  // date.
  diary.utcTicks = DateTime::parse("2025-01-08 10:00:00")->ticks;
  server.writeSettings(folder.path, server.address, ".game.test");
}

Sitting Life::anySitting(float minutes) {
  constexpr int frameRates[] = {20, 30, 30, 60};
  // One sitting in six lasts six seconds at most. The server is up in two of three: half by the
  // first throw, and a third of the other half.
  return {.minutes = dice.between(0, dice.oneIn(6) ? 0.1f : minutes),
      .server = dice.oneIn(2) ? ServerState::Up : static_cast<ServerState>(dice.below(3)),
      .againstRecordedRuns = diary.lacks(Experience::RecordedRun) || dice.oneIn(3),
      .isHectic = dice.oneIn(3),
      .framesPerSecond = frameRates[dice.below(std::size(frameRates))],
      .ending = static_cast<Ending>(dice.below(engine::enumTable<Ending>().entries().size()))};
}

// --- the test's side

void Life::play(const Sitting& sitting) {
  if (!goesWell()) return;
  // Counted before the start, because the log's name and the child's dice are made from this
  // number.
  ++diary.sittings;
  diary.sitting = sitting;
  diary.expectsKill = false;
  setServer(diary.wantedServer = sitting.server);

  const int status = waitFor(startProcess());
  // A SIGKILL counts as planned only if the child has announced it in expectsKill; any other is a
  // failure.
  const bool wasKilled = WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL && diary.expectsKill;
  diary.wasKilled |= wasKilled;
  diary.wasKilledWhileSaving |= wasKilled && sitting.ending == Ending::KilledWhileSaving;
  if (status != 0 && !wasKilled) return fail("it has ended with the status " + std::to_string(status));
  if (const std::vector<std::string> complaints = server->complaints; !complaints.empty())
    return fail("the server complains of " + complaints.front());
  diary.note(wasKilled ? Experience::Kill : Experience::Restart);

  const float pause = dice.between(2, dice.oneIn(2) ? 60 : 100'000);
  // The game's clock moves on between sittings, by 2 seconds to about 28 hours, so the next start
  // finds that time gone by.
  diary.utcTicks += static_cast<std::int64_t>(pause) * DateTime::ticksPerSecond;
  diary.secondsAway += pause;
}

// Not by a fork: the server has threads.
pid_t Life::startProcess() const {
  std::string program = std::filesystem::read_symlink("/proc/self/exe"), option = "--sitting", path = folder.path;
  char* const arguments[] = {program.data(), option.data(), path.data(), nullptr};
  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  posix_spawn_file_actions_addopen(&files, 2, logOf(path, diary.sittings).c_str(), O_WRONLY | O_CREAT, 0600);
  pid_t process = 0;
  const int error = posix_spawn(&process, "/proc/self/exe", &files, nullptr, arguments, environ);
  posix_spawn_file_actions_destroy(&files);
  // posix_spawn returns its error instead of setting errno.
  if (error != 0) throw std::system_error(error, std::generic_category(), program);
  return process;
}

int Life::waitFor(pid_t process) {
  int status = 0;
  std::int64_t frames = diary.frames;
  auto lastFrame = std::chrono::steady_clock::now();
  for (; waitpid(process, &status, WNOHANG) == 0; std::this_thread::sleep_for(2ms)) {
    if (diary.wantedServer != diary.server) setServer(diary.wantedServer);
    server->frames.clear();
    if (std::exchange(frames, diary.frames) != frames) lastFrame = std::chrono::steady_clock::now();
    // SIGABRT rather than SIGKILL, so that play sees a failure even if a kill is expected. The
    // loop goes on until waitpid has collected the process.
    if (std::chrono::steady_clock::now() - lastFrame > longestFrame) kill(process, SIGABRT);
  }
  return status;
}

void Life::setServer(ServerState state) {
  // It drops the connections on which it was silent: the game would wait seconds of real time for them.
  if (diary.server == ServerState::Silent) {
    server->listens = false;
    std::this_thread::sleep_for(10ms);
  }
  server->listens = server->answersUdp = server->answersTcp = state != ServerState::Down;
  server->shakesHands = server->answersPings = state != ServerState::Silent;
  // Written last: Phone::changeServer waits for it before the game goes on, so the switches above
  // must already be set.
  diary.server = state;
}

void Life::fail(const std::string& why) {
  const std::filesystem::path kept = std::exchange(folder.path, {});
  ADD_FAILURE() << lastLines(logOf(kept, diary.sittings), 80) << "Seed " << diary.seed << ", sitting " << diary.sittings
                << ": " << why << ". Its data and logs are kept in " << kept;
}

std::string Life::lacks() const {
  std::string names;
  forEachExperience([&](Experience what) { names += diary.lacks(what) ? engine::nameOf(what) + " " : ""; });
  return names;
}

std::string Life::summary() const {
  const auto whole = [](double number) { return std::to_string(static_cast<std::int64_t>(number)); };
  std::string text = "Seed " + std::to_string(diary.seed) + ": " + whole(minutes()) + " minutes played and " +
                     whole(diary.secondsAway / 3600) + " hours away.";
  forEachExperience([&](Experience what) { text += " " + engine::nameOf(what) + " " + whole(diary.count(what)); });
  text += ". He has";
  for (const Item item : {Item::Likes, Item::Trophies, Item::Gold, Item::Power, Item::GadgetLevels, Item::Skins})
    text += " " + engine::nameOf(item) + " " + std::to_string(diary.books[item]);
  if (diary.lateMemory.components > 0)
    text += ". Memory went from " + diary.earlyMemory.text() + " to " + diary.lateMemory.text();
  return text + ".\n";
}

// --- the game's side

int Life::sit(const std::filesystem::path& folder) {
  // If the test dies, the kernel kills the child too, which would otherwise play on alone.
  prctl(PR_SET_PDEATHSIG, SIGKILL);
  Diary& diary = Diary::in(folder);
  // Declared outside the try so that the handlers can still use it; it is empty if its constructor
  // threw.
  std::optional<Phone> phone;
  try {
    phone.emplace(folder, diary);
    Player(*phone, diary).play();
  } catch (const Phone::Closed&) {
    phone->tell("has left the game in " + Phone::situation());
    return 0;
  } catch (const Mishap& mishap) {
    if (phone) {
      std::string seen;
      for (const Control& control : Control::all()) seen += control.name + ", ";
      phone->tell("sees " + seen + "in " + Phone::situation());
      phone->picture("mishap");
    }
    std::fprintf(stderr, "MISHAP: %s\n", mishap.what());
    // Skips destructors and exit handlers, which could still write to the data.
    std::_Exit(1);  // the folder stays as it is
  }
}
