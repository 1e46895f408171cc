#pragma once

#include "game/ui/race/ResumeCountdown.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"

namespace engine {
class ClipPlayer;
class Label;
}  // namespace engine

// Pauses a race. Before the race goes on, a countdown runs, which the player can skip.
class UiCanvas_PauseMenu : public GUIPanel {
public:
  static inline bool MenuActive = false;  // a pause menu is open

  void init(const PanelArgs& args, const LinkedLoads& linkedLoads) override;
  void destroyed() override;
  // Starts the countdown. A second call continues the race at once.
  void closeButton_Clicked() override;
  void GiveUp_Clicked();
  // Stops the countdown and shows the buttons again.
  void ResetPanel();

  void onFrame() override;

  FIELDS(PauseLayout, likesWarning, ContinueRunTimerText, ContinueRunTimerAnim, SkipTimerRect, AutomaticContinueTime)

private:
  void showCountdown(bool counting);
  void showNumber();

  engine::Ref<engine::SceneObject> PauseLayout;
  engine::Ref<engine::SceneObject> likesWarning;  // visible in a race: other runs give no likes
  engine::Ref<engine::Label> ContinueRunTimerText;
  engine::Ref<engine::ClipPlayer> ContinueRunTimerAnim;  // plays for each number, in real time
  engine::Ref<engine::SceneObject> SkipTimerRect;        // button that skips the countdown; visible while this runs
  float AutomaticContinueTime = 3;                       // seconds

  bool continueClicked = false;
  ResumeCountdown countdown;
};
