#pragma once

#include "engine/scene/Behaviour.hpp"

#include <cstdint>

namespace engine {
class Label;
}

// Shows the player's place at the finish line. The time is set, too, but the template's animation must make it visible.
class RaceResultView : public engine::Behaviour {
public:
  void init(std::int32_t finalPos, bool newRecord, float raceTime);

  void onCreate() override;

  FIELDS(PositionText, BestTimeText, RaceTimeText)

private:
  engine::Ref<engine::Label> PositionText, BestTimeText, RaceTimeText;
};
