#pragma once

#include "engine/app/Application.hpp"

#include <filesystem>

namespace engine {

// How the application drives everything that is seen.
class Drawing {
public:
  // Throws std::runtime_error with one clear line when the display cannot be had. Without one, frames still move what
  // must go on.
  static void open(const ApplicationSettings& settings);
  static void close();
  // What the window has sent since the last call reaches touches, keys and the application. Before the frame's input.
  static void takeEvents();
  // After the late callbacks. Without a window, cameras and canvases are drawn only when somebody looks at the picture:
  // frames then pass as fast as without any display.
  static void drawFrame();
  static bool writePicture(const std::filesystem::path& file);
};

}  // namespace engine
