#pragma once

#include "engine/app/Application.hpp"

#include <filesystem>

namespace engine {

// What the application calls to draw, and to read the events of its window.
class Drawing {
public:
  // Throws std::runtime_error with a message of one line if the display cannot be opened. With `Display::None` nothing
  // is drawn, but frames still move particles and the like.
  static void open(const ApplicationSettings& settings);
  static void close();
  // Passes the events of the window since the last call to touches, keys and the application. Called before the frame
  // uses its input.
  static void takeEvents();
  // Called after `onLateFrame`. Without a window, cameras and canvases are drawn only when somebody looks at the
  // picture, so frames pass as fast as without any display.
  static void drawFrame();
  static bool writePicture(const std::filesystem::path& file);
};

}  // namespace engine
