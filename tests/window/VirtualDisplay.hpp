#pragma once

#include "engine/base/Math.hpp"

#include <memory>
#include <string>

// An X server of its own, named in DISPLAY while this lives, and a person at it. There is no window manager: what
// one would do to the only window is done here. Every call returns when the server has carried it out.
class VirtualDisplay {
public:
  // Throws std::runtime_error when Xvfb does not start.
  VirtualDisplay(int width, int height);
  ~VirtualDisplay();

  // False while no program shows a window.
  bool findWindow();
  std::string windowTitle() const;
  engine::Vector2 windowSize() const;
  void resizeWindow(int width, int height);
  void giveFocus(bool toWindow);
  void minimiseWindow();
  // As with the cross in its title bar.
  void closeWindow();

  // Places are pixels of the window, y down.
  void moveMouse(engine::Vector2 place);
  void mouseButton(bool down);
  // By its name in X: "Left", "space", "Escape".
  void key(const char* name, bool down);
  bool isBlack(engine::Vector2 place) const;

private:
  struct Server;
  std::unique_ptr<Server> server;
};
