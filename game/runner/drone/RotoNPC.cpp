#include "game/runner/drone/RotoNPC.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(RotoNPC, engine::Behaviour);

void RotoNPC::onFrame() {
  if (fadeAway)
    FlyOff();
  else
    ProbeAhead();
}
