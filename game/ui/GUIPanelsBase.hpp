#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/ui/GUIPANEL.hpp"

#include <string>

// Opens and closes the screens.
class GUIPanelsBase : public engine::Behaviour {
public:
  static inline engine::Ref<GUIPanelsBase> instance;

  GUIPANEL ongoingPanelLoad = GUIPANEL::None;

  virtual void CloseAllGUIPanels(GUIPANEL panelAskingForClose, bool closeImmediate) = 0;
  // Lets all screens but one take presses or not.
  virtual void SetGraphicsRaycaster(bool enable, GUIPANEL ignorePanel, bool changeVisibility) = 0;
  // The open screens, for error reports.
  virtual std::string ActivePanelsDebug() const = 0;
};
