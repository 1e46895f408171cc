#pragma once

#include "game/ui/screens/GUIPanelBase.hpp"

namespace engine {
class Label;
}

// Asks before a race is given up with all its likes. The game stands still meanwhile.
class UiCanvas_QuitRaceConfirmation : public GUIPanel {
public:
  // Gives the race up and goes home, from a level or from the menu; the screen need not be open.
  static void QuitRun();

  void init(const PanelArgs& args, const LinkedLoads& linkedLoads) override;
  void destroyed() override;

  FIELDS(likesCount)

private:
  engine::Ref<engine::Label> likesCount;
};
