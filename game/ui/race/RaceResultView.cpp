/*
 * Fills the labels of the result: all three start hidden, and init shows the place and sets the
 * race time.
 */
#include "game/ui/race/RaceResultView.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/Label.hpp"
#include "game/ui/race/PlaceSuffix.hpp"
#include "game/ui/text/Loc.hpp"

#include <cstdio>

COMPONENT(RaceResultView, engine::Behaviour);

void RaceResultView::onCreate() {
  for (const auto label : {PositionText, BestTimeText, RaceTimeText}) label->object().setActive(false);
}

void RaceResultView::init(std::int32_t finalPos, bool /*newRecord*/, float raceTime) {
  PositionText->setText(std::to_string(finalPos) + "<size=50%>" + Loc::translated(placeSuffix(finalPos)));
  PositionText->object().setActive(true);

  // Rounds to milliseconds, then cuts to hundredths: 83.456 s becomes 8345 and reads 01:23:45. The
  // minutes start again at 0 after an hour.
  const std::int32_t hundredths = engine::toInt32(raceTime * 1000 + 0.5f) / 10;
  char time[32];
  std::snprintf(time, sizeof time, "%02d:%02d:%02d", hundredths / 6000 % 60, hundredths / 100 % 60, hundredths % 100);
  RaceTimeText->setText(time);
}
