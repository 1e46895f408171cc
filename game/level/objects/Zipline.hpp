#pragma once

#include "game/level/objects/LineAnchor.hpp"

// An end of a rope to ride. The rope's trigger hangs below the end piece.
class Zipline : public LineAnchor {
public:
  // Forgets the pieces of the level before.
  static void Init();

private:
  Kind& kind() const override { return ropes; }
  static Kind ropes;
};
