#pragma once

#include "game/level/objects/LineAnchor.hpp"

// One end of a zipline. The trigger of the zipline is created below the end piece.
class Zipline : public LineAnchor {
public:
  // Removes the pieces of the previous level from the lists.
  static void Init();

private:
  Kind& kind() const override { return ropes; }
  static Kind ropes;
};
