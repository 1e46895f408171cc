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

// Everything outside the program that the game can see. A test sets what it needs and leaves the rest.
struct ApplicationSettings {
  std::filesystem::path contentFolder;  // archives and builtin content
  std::filesystem::path dataFolder;     // all that is stored
  std::string bootScene = "boot";       // builtin; empty: an empty scene
  std::string productName = "game";
  std::string version = "1.0";
  // How the program came onto the device, and the package that brought it; whoever packages it says so.
  std::string installMode = "DeveloperBuild";
  std::string installerName;

  // Classes whose per-frame and late callbacks come first, in this order; after "…" those that come last. All others
  // run in between in the order of their creation.
  std::vector<std::string_view> frameOrder;
  std::vector<std::string_view> lateOrder;

  // Gives every frame this length instead of the real one and runs them as fast as they go; the same inputs then give
  // the same frames.
  std::optional<float> fixedFrameTime;
  enum class Display : std::uint8_t { None, Offscreen, Window } display = Display::None;
  int screenWidth = 540;
  int screenHeight = 960;
  float dotsPerInch = 200;
  // Samples a pixel; more than one smooth the edges. Empty: four, but one in a window whose driver draws in software.
  std::optional<int> samples;
  bool sound = false;

  std::optional<std::uint32_t> randomSeed;
  // UTC ticks of 100 ns since the year 1; empty: the system's clock.
  std::function<std::int64_t()> utcClock;
  std::optional<std::int64_t> localOffsetTicks;
  std::optional<std::string> language;  // "en"; empty: the system's
  std::optional<std::string> country;
};

// The running program: made once in a process, it owns scenes, clocks and devices, and steps the frames.
class Application {
public:
  // Opens devices and folders; what cannot be opened throws std::runtime_error with one clear line.
  explicit Application(ApplicationSettings settings);
  ~Application();
  Application(const Application&) = delete;

  // The running one. There must be one.
  static Application& instance();
  static bool exists();
  const ApplicationSettings& settings() const;

  // One whole frame. The first loads the boot scene.
  void step();
  // Steps until somebody quits, at most `frames` when given; paced to the target frame rate unless the frame length is
  // fixed.
  void run(std::optional<std::int64_t> frames = std::nullopt);

  // The length of all frames from now on; empty: the real one. A test lets time pass with it.
  void setFixedFrameTime(std::optional<float> seconds);

  // The quit callbacks follow at the end of the frame, then the teardown.
  void quit();
  bool isQuitting() const;
  // As the system does it: the callbacks come before the next frame's.
  void pause(bool paused);
  void focus(bool focused);
  // Told when the system runs short of memory; removing one that is not there does nothing.
  std::uint32_t addLowMemoryHandler(std::function<void()> handler);
  void removeLowMemoryHandler(std::uint32_t id);
  void notifyLowMemory();

  // Fingers and keys of the coming frame, as if the device had sent them.
  void plantTouch(const TouchEvent& touch);
  void plantBackKey();
  // What the screen shows now; false when nothing is drawn or the file cannot be written.
  bool writePicture(const std::filesystem::path& file);

private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace engine
