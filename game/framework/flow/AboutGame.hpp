#pragma once

#include "engine/app/Application.hpp"

// Sets what the engine must know about the game, for every program that runs it.
inline void describeGame(engine::ApplicationSettings& settings) {
  settings.productName = "Brinbrin Run";

  // The classes whose callbacks for every frame, or whose late ones, must run before or after those of other classes.
  // Derived classes are included. "…" stands for all other classes, in the order in which their components were
  // created.
  settings.frameOrder = {
      "MainBase",  // sets the frame clock that the other classes read
      "…",
      "SmartFollower",  // follows the runner, who must have moved in this frame
  };
  settings.lateOrder = {
      "CameraBrain",  // moves the cameras, whose positions other classes use
      "…",
      "InvertMasker",  // lights what the presses of this frame have led to
      "ViewMatrixSetter",
  };
}
