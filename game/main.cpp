// The game program: its options, and the start of the application.

#include "engine/app/Application.hpp"
#include "engine/content/ArchiveFile.hpp"
#include "engine/time/Routine.hpp"
#include "engine/time/Scheduler.hpp"
#include "engine/ui/Touches.hpp"
#include "game/framework/flow/AboutGame.hpp"
#include "game/framework/flow/ProgramArguments.hpp"

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {

// `frame` counts from 0, the frame in which `drive` starts.
struct PlannedTouch {
  std::int64_t frame = 0;
  engine::TouchEvent touch;
};

// Filled by the callbacks from `optionTable`, then read by `run`. An empty path or optional means
// that the option was not given.
struct Options {
  fs::path data;
  std::optional<std::int64_t> frames;
  std::optional<float> step;  // seconds
  bool offscreen = false;
  fs::path picture;
  std::vector<PlannedTouch> touches;
};

// Reads one event per line: frame, phase, finger, x, y. Ignores empty lines and lines that begin with #.
std::vector<PlannedTouch> readTouches(const fs::path& file) {
  std::ifstream input(file);
  if (!input) throw BadArguments("cannot read the touches in " + file.string());
  std::vector<PlannedTouch> touches;
  std::string line;
  // `number` also counts the skipped lines, so an error names the line as an editor shows it.
  for (int number = 1; std::getline(input, line); ++number) {
    // The \r lets a blank line with a Windows line ending count as empty. The # must be the very
    // first character.
    if (line.find_first_not_of(" \t\r") == std::string::npos || line.starts_with('#')) continue;
    // With the commas turned into spaces, `>>` splits the line: "12, Began, 0, 100, 200" gives
    // five words.
    std::replace(line.begin(), line.end(), ',', ' ');
    std::istringstream words(line);
    PlannedTouch planned;
    std::string phaseName, rest;
    words >> planned.frame >> phaseName >> planned.touch.finger >> planned.touch.position.x >> planned.touch.position.y;
    const auto phase = engine::parse<engine::TouchPhase>(phaseName);
    // One failed read leaves the stream failed, so a single test covers all five values. Reading
    // `rest` succeeds only if there is a sixth word, which is an error too.
    if (!words || words >> rest || !phase || planned.frame < 0)
      throw BadArguments(file.string() + ":" + std::to_string(number) + ": a touch is: frame, phase, finger, x, y");
    planned.touch.phase = *phase;
    touches.push_back(planned);
  }
  // `drive` walks the list once from front to back and needs it ordered by frame. The sort is
  // stable so that touches of the same frame keep the order of the file, such as Began before
  // Ended.
  std::stable_sort(touches.begin(), touches.end(), [](auto& a, auto& b) { return a.frame < b.frame; });
  return touches;
}

// The callbacks hold a reference to `o`, which must outlive the returned table.
std::vector<ProgramOption> optionTable(Options& o) {
  using Text = const std::string&;
  return {
      {"--data", "DIR", "Folder of everything the game stores", [&](Text value) { o.data = value; }},
      settingsOption(),
      {"--offscreen", "", "Draw without a window, and play no sound", [&](Text) { o.offscreen = true; }},
      {"--frames",
          "N",
          "End properly after N frames",
          [&](Text value) { o.frames = parseNumber<std::int64_t>(value, 0, "--frames"); }},
      {"--step",
          "MILLISECONDS",
          "Give every frame this length, and run them as fast as they go",
          [&](Text value) { o.step = parseNumber(value, 0.001f, "--step") / 1000; }},
      {"--picture", "FILE.png", "Save the last frame as a picture", [&](Text value) { o.picture = value; }},
      {"--touches",
          "FILE",
          "Play touches, one a line: frame, phase (Began, Moved, Ended), finger, x, y",
          [&](Text value) { o.touches = readTouches(value); }},
  };
}

// Returns the default data folder, in $XDG_DATA_HOME or ~/.local/share.
fs::path userDataFolder() {
  constexpr const char* name = "brinbrin-run";
  const char* const data = std::getenv("XDG_DATA_HOME");
  // A relative path in XDG_DATA_HOME is ignored, and the home folder is used instead.
  if (data && fs::path(data).is_absolute()) return fs::path(data) / name;
  const char* const home = std::getenv("HOME");
  if (!home || !*home) throw std::runtime_error("there is no home folder for the data: name one with --data");
  return fs::path(home) / ".local/share" / name;
}

// Throws if an archive is missing or damaged, so that this is found at the start and not during a race.
void checkArchives(const fs::path& folder) {
  engine::ArchiveFile::readEarly(folder / "builtin");
  // The archive with the manifest has the same name as its folder: for "content" it is
  // "content/content".
  const auto manifest = engine::ArchiveFile::readEarly(folder / folder.filename());
  const auto entry = manifest->find(engine::manifestPath);
  if (!entry) throw std::runtime_error((folder / folder.filename()).string() + " lists no archives");
  const auto text = manifest->read(manifest->entries()[*entry]);
  for (const auto& listed : engine::readManifest({reinterpret_cast<const char*>(text.data()), text.size()}))
    engine::ArchiveFile::readEarly(folder / listed.name, &listed.hash);
}

// Called when the operating system asks the program to end, also while no frames run because the window is minimised.
void quitOn(int /*signal*/) {
  // The handlers stay installed after `run` has destroyed the application, hence the check before
  // `instance` is used.
  if (engine::Application::exists()) engine::Application::instance().quit();
}

// Runs beside the game and passes each planned touch to the application.
engine::Routine drive(std::vector<PlannedTouch> touches) {
  // The coroutine owns its copy of the list, so `next` stays valid while it is suspended.
  auto next = touches.begin();
  for (std::int64_t frame = 0;; ++frame) {
    // Plants every touch that is due: with frames 0, 3 and 3, one goes out in frame 0 and two in
    // frame 3.
    for (; next != touches.end() && next->frame <= frame; ++next)
      engine::Application::instance().plantTouch(next->touch);
    co_await engine::nextFrame;
  }
}

// Prepares the settings, checks the archives, and only then creates the application, so a damaged
// archive ends the program before that.
void run(const Options& options) {
  engine::ApplicationSettings settings;
  // Finds the content beside the executable, whatever the working directory is.
  settings.contentFolder = fs::read_symlink("/proc/self/exe").parent_path() / "content";
  // `userDataFolder` is called only without --data, so a missing HOME does not matter if a folder
  // was named.
  settings.dataFolder = usableDataFolder(options.data.empty() ? userDataFolder() : options.data);
  settings.fixedFrameTime = options.step;
  if (options.step) settings.randomSeed = 1;  // the same inputs give the same frames
  settings.display = options.offscreen ? engine::ApplicationSettings::Display::Offscreen
                                       : engine::ApplicationSettings::Display::Window;
  settings.sound = !options.offscreen;
  describeGame(settings);
  checkArchives(settings.contentFolder);

  engine::Application application(settings);
  std::signal(SIGINT, quitOn);
  std::signal(SIGTERM, quitOn);
  // Declared after `application` and therefore destroyed before it, as the routine in it uses the
  // application.
  engine::Scheduler driver;
  driver.start(drive(options.touches));
  application.run(options.frames);
  // The picture is taken while the application still exists, after its last frame.
  if (!options.picture.empty() && !application.writePicture(options.picture))
    throw std::runtime_error("cannot write the picture " + options.picture.string());
}

}  // namespace

// `options` lives here because both the option callbacks and the final lambda refer to it. The
// first argument, the program's own name, is skipped.
int main(int count, char** arguments) {
  Options options;
  return runProgram("game",
      "Brinbrin Run, a running race through the city. Swipe with finger or mouse, or use the arrow keys and Space.",
      optionTable(options),
      {arguments + 1, arguments + count},
      [&] {
        run(options);
        return 0;
      });
}
