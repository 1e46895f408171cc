#pragma once

#include "game/ui/screens/GUIPanelBase.hpp"

namespace engine {
class Label;
}

// Asks for confirmation before the player gives up a race and loses its likes. The game is paused meanwhile.
class UiCanvas_QuitRaceConfirmation : public GUIPanel {
public:
  // Gives the race up and opens the home screen, from a level or from the menu. The dialog need not be open.
  static void QuitRun();

  void init(const PanelArgs& args, const LinkedLoads& linkedLoads) override;
  void destroyed() override;

  FIELDS(likesCount)

private:
  engine::Ref<engine::Label> likesCount;
};
