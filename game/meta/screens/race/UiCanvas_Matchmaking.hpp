#pragma once

#include "game/ui/screens/GUIPanelBase.hpp"

#include <cstdint>
#include <string>

namespace engine {
class Animator;
class Label;
}  // namespace engine

// The lobby, which covers the loading of a round. It chooses the opponents' names and skins, and shows them one by one.
// Its template keeps it from closing until the level allows that.
class UiCanvas_Matchmaking : public GUIPanel {
public:
  // Seconds until the last opponent is found.
  float TotalWaitTime() const { return accumulatedDelay; }

  void init(const PanelArgs& args, const LinkedLoads& linkedLoads) override;
  // Starts the music of the race.
  void closing() override;

  FIELDS(
      raceIndexText, raceNameText, runnersText, qualifyText, ReachTopText, qualifyingAnim, runnerCell, playerCellColor)

private:
  void ShowCells();
  engine::Routine DelayedShowCell(float delay);
  void showRunner();

  engine::Ref<engine::Label> raceIndexText, raceNameText, runnersText, qualifyText, ReachTopText;
  engine::Ref<engine::Animator> qualifyingAnim;
  engine::Ref<engine::SceneObject> runnerCell;  // copied for each runner who is found
  engine::Color playerCellColor;

  std::int32_t numberOfOpponents = 0;
  float accumulatedDelay = 0;
  std::int32_t runnerCount = 1;  // runners found, including the player
  std::string format;            // format of `runnersText`: runners found, all runners
};
