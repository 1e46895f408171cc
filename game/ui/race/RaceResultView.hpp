#pragma once

#include "engine/scene/Behaviour.hpp"

#include <cstdint>

namespace engine {
class Label;
}

// The player's place, shown at the finish line. The time is written but left for the template's animation to reveal.
class RaceResultView : public engine::Behaviour {
public:
  void init(std::int32_t finalPos, bool newRecord, float raceTime);

  void onCreate() override;

  FIELDS(PositionText, BestTimeText, RaceTimeText)

private:
  engine::Ref<engine::Label> PositionText, BestTimeText, RaceTimeText;
};
