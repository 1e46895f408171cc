#pragma once

#include <memory>
#include <string>

namespace engine {

struct Rect;

// The one window of the program, with a graphics context that is current on this thread.
class Window {
public:
  // Throws std::runtime_error if there is no display.
  Window(const std::string& title, int width, int height);
  ~Window();
  Window(const Window&) = delete;

  // Handles the window's events. Mouse and fingers become touches on the game's screen, and Escape the back key.
  // Closing the window quits the game, minimising it pauses the game, and changes of focus are passed on.
  void takeEvents();
  void show();
  void resize(int width, int height, bool fullScreen);
  // The pixels of the window that show the game's screen, which keeps its proportions whatever the size of the window.
  Rect screenArea() const;

private:
  struct System;
  std::unique_ptr<System> system_;
};

}  // namespace engine
