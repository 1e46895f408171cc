#pragma once

#include "engine/scene/Behaviour.hpp"
#include "engine/ui/PointerEvent.hpp"

#include <vector>

namespace devtools {

// Plays press, drag and click for the first finger: enough for demos and tests of single screens, which do without the
// game's own input.
class PointerPlayer : public engine::Behaviour {
public:
  void onFrame() override;

private:
  void press();
  void move(engine::Vector2 from);
  void release(bool clicks);

  engine::PointerEvent event_;
  std::vector<engine::PointerHit> hits_;
};

}  // namespace devtools
