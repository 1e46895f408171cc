#pragma once

#include "game/runner/movement/MovingObject.hpp"

// One way in which a character moves. The gestures of the player arrive here, with the distance of the swipe.
class MovementController : public MovingObject {
public:
  using MovementSettings = ::MovementSettings;

  virtual void MoveRight(float /*swipeDistance*/) {}
  virtual void MoveLeft(float /*swipeDistance*/) {}
  virtual void Jump(float /*swipeDistance*/) {}
  virtual void Slide(float /*swipeDistance*/) {}
  // True when it began to glide.
  virtual bool Hold() { return false; }
  virtual void Release() {}
};
