#pragma once

#include "engine/app/Application.hpp"

// What the engine has to know about this game, whichever program runs it.
inline void describeGame(engine::ApplicationSettings& settings) {
  settings.productName = "Brinbrin Run";

  // The one list of the classes whose per-frame or late callbacks come earlier or later than those of others, with all
  // that derive from them. "…" stands for the rest, in the order of their creation.
  settings.frameOrder = {
      "MainBase",  // sets the frame clock that all others read
      "…",
      "SmartFollower",  // follows a runner that has made its step
  };
  settings.lateOrder = {
      "CameraBrain",  // places the cameras that others turn to
      "…",
      "ViewMatrixSetter",
  };
}
