#pragma once

#include "engine/app/System.hpp"

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct TouchEvent;

// Everything outside the program that the game can see. A test sets what it needs and leaves the rest as it is.
struct ApplicationSettings {
  std::filesystem::path contentFolder;  // archives and builtin content
  std::filesystem::path dataFolder;     // everything that the game stores
  std::string bootScene = "boot";       // a builtin scene; empty: start with an empty scene
  std::string productName = "game";
  std::string version = "1.0";
  // How the program was installed, and by which package. Whoever packages the program sets them; analytics report them.
  std::string installMode = "DeveloperBuild";
  std::string installerName;

  // Classes whose `onFrame` and `onLateFrame` are called first, in this order. Classes after the entry "…" are called
  // last. All others are called in between, in the order of their creation.
  std::vector<std::string_view> frameOrder;
  std::vector<std::string_view> lateOrder;

  // The length in seconds that every frame gets instead of the real one. Frames then run as fast as possible, and the
  // same inputs give the same frames.
  std::optional<float> fixedFrameTime;
  enum class Display : std::uint8_t { None, Offscreen, Window } display = Display::None;
  int screenWidth = 540;
  int screenHeight = 960;
  float dotsPerInch = 200;
  // Samples per pixel; more than one smooth the edges. Unset: four, but one in a window whose driver draws in software.
  std::optional<int> samples;
  bool sound = false;

  std::optional<std::uint32_t> randomSeed;
  // Returns UTC in ticks of 100 ns since the year 1. Unset: the system's clock.
  std::function<std::int64_t()> utcClock;
  std::optional<std::int64_t> localOffsetTicks;
  std::optional<std::string> language;  // such as "en"; unset: the system's
  std::optional<std::string> country;
};

// The running program: it owns scenes, clocks and devices, and runs the frames. Only one can exist at a time.
class Application {
public:
  // Opens devices and folders. Throws std::runtime_error with a message of one line if that fails.
  explicit Application(ApplicationSettings settings);
  ~Application();
  Application(const Application&) = delete;

  // Returns the running application. Throws std::logic_error if there is none.
  static Application& instance();
  static bool exists();
  const ApplicationSettings& settings() const;

  // Runs one whole frame. The first one loads the boot scene.
  void step();
  // Runs frames until `quit` is called, or at most `frames` of them. They keep to the target frame rate, or with a
  // fixed frame time run as fast as possible.
  void run(std::optional<std::int64_t> frames = std::nullopt);

  // Changes `fixedFrameTime` for all later frames; nullopt returns to real time. Tests let time pass with it.
  void setFixedFrameTime(std::optional<float> seconds);

  // Ends `run` after this frame, at whose end `onQuit` is called.
  void quit();
  bool isQuitting() const;
  // Pause the program or change its focus as the system would. The callbacks run at the beginning of the next frame.
  void pause(bool paused);
  void focus(bool focused);
  // Adds a function that is called when the system runs short of memory, and returns its id. Removing an unknown id
  // does nothing.
  std::uint32_t addLowMemoryHandler(std::function<void()> handler);
  void removeLowMemoryHandler(std::uint32_t id);
  void notifyLowMemory();

  // Adds a touch or the back key to the next frame, as if the device had sent it.
  void plantTouch(const TouchEvent& touch);
  void plantBackKey();
  // Saves what the screen shows now as a PNG. Returns false if nothing is drawn or the file cannot be written.
  bool writePicture(const std::filesystem::path& file);

private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace engine
