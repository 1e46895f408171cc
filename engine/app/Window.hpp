#pragma once

#include <memory>
#include <string>

namespace engine {

struct Rect;

// The one window of the program, with a graphics context that is current on this thread.
class Window {
public:
  // Throws std::runtime_error when there is no display to open it on.
  Window(const std::string& title, int width, int height);
  ~Window();
  Window(const Window&) = delete;

  // Mouse and fingers become touches of the game's screen, Escape the back key; closing the window quits, and losing
  // the focus or being hidden reaches the game as such.
  void takeEvents();
  void show();
  void resize(int width, int height, bool fullScreen);
  // The pixels that show the game's screen. It keeps its shape whatever size the player gives the window.
  Rect screenArea() const;

private:
  struct System;
  std::unique_ptr<System> system_;
};

}  // namespace engine
