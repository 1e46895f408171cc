#pragma once

#include "game/ui/screens/GUIPanelBase.hpp"

#include <cstdint>

namespace engine {
class Label;
}

// Holds a race up. Going on counts down first, unless the player is in a hurry.
class UiCanvas_PauseMenu : public GUIPanel {
public:
  static inline bool MenuActive = false;  // one is open

  void init(const PanelArgs& args, const LinkedLoads& linkedLoads) override;
  void destroyed() override;
  // Counts down; a second press goes on at once.
  void closeButton_Clicked() override;
  void GiveUp_Clicked();

  void onFrame() override;

  FIELDS(PauseLayout, ContinueRunTimerText, SkipTimerRect, AutomaticContinueTime)

private:
  void countDown();

  engine::Ref<engine::SceneObject> PauseLayout;
  engine::Ref<engine::Label> ContinueRunTimerText;
  engine::Ref<engine::SceneObject> SkipTimerRect;  // goes on at once; works while the countdown runs
  float AutomaticContinueTime = 3;                 // seconds

  bool continueClicked = false;
  float continueRunTimer = 0;
  std::int32_t ceiledContinueTimer = 0;  // the number that is shown
};
