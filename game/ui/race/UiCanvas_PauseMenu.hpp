#pragma once

#include "game/ui/race/ResumeCountdown.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"

namespace engine {
class ClipPlayer;
class Label;
}  // namespace engine

// Holds a race up. Going on counts down first, unless the player is in a hurry.
class UiCanvas_PauseMenu : public GUIPanel {
public:
  static inline bool MenuActive = false;  // one is open

  void init(const PanelArgs& args, const LinkedLoads& linkedLoads) override;
  void destroyed() override;
  // Counts down; a second press goes on at once.
  void closeButton_Clicked() override;
  void GiveUp_Clicked();
  // From the countdown back to the buttons.
  void ResetPanel();

  void onFrame() override;

  FIELDS(PauseLayout, ContinueRunTimerText, ContinueRunTimerAnim, SkipTimerRect, AutomaticContinueTime)

private:
  void showCountdown(bool counting);
  void showNumber();

  engine::Ref<engine::SceneObject> PauseLayout;
  engine::Ref<engine::Label> ContinueRunTimerText;
  engine::Ref<engine::ClipPlayer> ContinueRunTimerAnim;  // of each number; in real time
  engine::Ref<engine::SceneObject> SkipTimerRect;        // goes on at once; works while the countdown runs
  float AutomaticContinueTime = 3;                       // seconds

  bool continueClicked = false;
  ResumeCountdown countdown;
};
