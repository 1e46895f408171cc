/*
 * Sets up the engine's devices and clocks and drives the frames. `run` repeats `step`, which fixes
 * the order in which input, callbacks, physics, routines, animation, layout, drawing and loading
 * follow each other. Quitting, pausing and focus are recorded as flags or notices and told to the
 * game at set points of a step, not from within the call. The constructor registers the object in
 * `running`, where `instance` finds it, and the destructor clears that again after the callbacks
 * and devices have ended.
 */
#include "engine/app/Application.hpp"

#include "engine/animation/AnimationSteps.hpp"
#include "engine/audio/AudioSystem.hpp"
#include "engine/base/Files.hpp"
#include "engine/base/Log.hpp"
#include "engine/base/Random.hpp"
#include "engine/content/Preferences.hpp"
#include "engine/content/SceneLoading.hpp"
#include "engine/graphics/Drawing.hpp"
#include "engine/physics/Contacts.hpp"
#include "engine/scene/FrameLists.hpp"
#include "engine/scene/ObjectMaker.hpp"
#include "engine/time/Clocks.hpp"
#include "engine/time/FrameSteps.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/CanvasContents.hpp"
#include "engine/ui/DeviceInput.hpp"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <stdexcept>
#include <system_error>
#include <thread>
#include <utility>

namespace engine {

namespace {

Application* running = nullptr;

std::filesystem::path usableFolder(const std::filesystem::path& folder) {
  std::error_code error;
  std::filesystem::create_directories(folder, error);
  // An existing folder passes `create_directories` even if it is read-only, so a real write has to
  // show that it can be used. A probe left from an earlier run is no error.
  const auto probe = folder / ".probe";
  if (!error) std::filesystem::create_directory(probe, error);
  if (error) throw std::runtime_error("cannot write to the data folder " + folder.string() + ": " + error.message());
  std::filesystem::remove(probe, error);
  return folder;
}

}  // namespace

struct Application::Parts {
  struct LowMemoryHandler {
    std::uint32_t id;
    std::function<void()> call;
  };
  struct Notice {
    enum class Kind : std::uint8_t { Pause, Focus } kind;
    bool on;
  };

  ApplicationSettings settings;
  std::optional<FolderLock> dataLock;  // two running copies would overwrite each other's saves
  bool started = false;
  std::atomic<bool> quitting = false;  // a signal handler may set it
  bool quitTold = false;
  bool paused = false;
  std::vector<Notice> notices;  // for the next frame
  std::vector<LowMemoryHandler> lowMemoryHandlers;
  std::uint32_t lastHandler = 0;

  // A paused program sleeps only if it has a window: nothing else could wake it up.
  bool sleeps() const {
    return paused && !quitting && notices.empty() && settings.display == ApplicationSettings::Display::Window;
  }

  void tellNotices() {
    // Emptied before the loop, so that a notice added by a callback waits for the next frame.
    for (const Notice notice : std::exchange(notices, {})) {
      if (notice.kind == Notice::Kind::Focus) {
        tellFocus(notice.on);
        continue;
      }
      AudioSystem::pause(notice.on);
      tellPause(notice.on);
      // Flushed after the callbacks, so that what these store on a pause is saved as well.
      if (notice.on) Preferences::flush();
    }
  }
  void tellQuitOnce() {
    // Reached from the end of a step and from the destructor, whichever comes first.
    if (std::exchange(quitTold, true)) return;
    tellQuit();
    Preferences::flush();
  }
};

Application::Application(ApplicationSettings settings) : parts_(std::make_unique<Parts>()) {
  if (running) throw std::logic_error("there is an application already");
  ClassInfo::complete();
  if (!settings.dataFolder.empty()) parts_->dataLock.emplace(usableFolder(settings.dataFolder));
  parts_->settings = std::move(settings);
  const ApplicationSettings& s = parts_->settings;
  FrameLists::setOrder(s.frameOrder, s.lateOrder);
  Random::seed(s.randomSeed ? *s.randomSeed : [] {
    std::uint32_t seed;
    secureRandom(&seed, sizeof seed);
    return seed;
  }());
  Clocks::start(s.fixedFrameTime);
  // Set before the devices open, so that code called from there can use `instance`. If opening
  // throws, the destructor does not run, so the handler has to clear it.
  running = this;
  try {
    if (!s.contentFolder.empty()) SceneLoading::openBuiltin();
    AudioSystem::open(s.sound);
    device::setScreen(s.screenWidth, s.screenHeight, s.dotsPerInch);
    Drawing::open(s);
  } catch (...) {
    running = nullptr;
    throw;
  }
}

Application::~Application() {
  parts_->quitting = true;
  parts_->tellQuitOnce();
  endRoutinesAndTweens();
  SceneFrame::clear();
  AnimationSteps::clear();
  endRoutinesAndTweens();  // what the last callbacks have started
  AudioSystem::close();
  Drawing::close();
  running = nullptr;
}

void Application::step() {
  Parts& parts = *parts_;
  Clocks::stepFrame();
  Drawing::takeEvents();
  device::beginFrame();
  if (!std::exchange(parts.started, true) && !parts.settings.bootScene.empty())
    SceneLoading::boot(parts.settings.bootScene);
  // After the events, so that a pause or focus change they bring is told in this same frame.
  parts.tellNotices();
  AudioSystem::step(Time::unscaledFrameTime());

  stepTweens();
  Contacts::step();
  FrameLists::runStarts(false);
  FrameLists::runFrames();
  stepRoutines();
  FrameLists::runStarts(true);
  AnimationSteps::run();
  FrameLists::runLateFrames();
  SceneFrame::runDestroys();
  FrameLists::runStarts(true);
  AnimationSteps::showNew();
  CanvasContents::arrangeAll();
  Drawing::drawFrame();

  SceneLoading::run();
  SceneFrame::freeDestroyed();
  Preferences::endFrame();
  // Comes last, so that the frame in which `quit` was called is finished first.
  if (parts.quitting) parts.tellQuitOnce();
}

void Application::run(std::optional<std::int64_t> frames) {
  for (std::int64_t frame = 0; !isQuitting() && (!frames || frame < *frames); ++frame) {
    step();
    // While asleep no frame runs; events are taken about 20 times a second. A quit or a new notice
    // ends the sleep, and the next step tells the notice.
    while (parts_->sleeps()) {
      std::this_thread::sleep_for(std::chrono::milliseconds(50));
      Drawing::takeEvents();
    }
    if (!Clocks::isFixed()) Clocks::waitForFrame();
  }
}

Application& Application::instance() {
  if (!running) throw std::logic_error("there is no application");
  return *running;
}
bool Application::exists() { return running != nullptr; }
const ApplicationSettings& Application::settings() const { return parts_->settings; }

void Application::setFixedFrameTime(std::optional<float> seconds) { Clocks::setFixedFrameTime(seconds); }
void Application::quit() { parts_->quitting = true; }
bool Application::isQuitting() const { return parts_->quitting; }
void Application::pause(bool paused) {
  // A repeated state adds no notice. A pause and its end between two frames add two, told in that
  // order.
  if (std::exchange(parts_->paused, paused) != paused) parts_->notices.push_back({Parts::Notice::Kind::Pause, paused});
}
void Application::focus(bool focused) { parts_->notices.push_back({Parts::Notice::Kind::Focus, focused}); }

void Application::plantTouch(const TouchEvent& touch) { device::addTouch(touch); }
void Application::plantBackKey() { device::addKey(Key::Escape, true); }
bool Application::writePicture(const std::filesystem::path& file) { return Drawing::writePicture(file); }

std::uint32_t Application::addLowMemoryHandler(std::function<void()> handler) {
  // Ids count up from 1 and are not used again after a removal.
  parts_->lowMemoryHandlers.push_back({++parts_->lastHandler, std::move(handler)});
  return parts_->lastHandler;
}

void Application::removeLowMemoryHandler(std::uint32_t id) {
  std::erase_if(parts_->lowMemoryHandlers, [id](const auto& handler) { return handler.id == id; });
}

void Application::notifyLowMemory() {
  for (const auto& handler : std::vector(parts_->lowMemoryHandlers)) {  // a handler may remove itself
    // A handler that throws is logged and does not keep the others from running.
    try {
      handler.call();
    } catch (...) {
      logCurrentException("low-memory handler");
    }
  }
}

}  // namespace engine
