#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/framework/RuntimeStatisticsBase.hpp"

class MenuCharController;

// Rules the scene of the main menu; none elsewhere.
class MainMenuCamera : public engine::Behaviour {
public:
  static inline engine::Ref<MainMenuCamera> instance;

  engine::Ref<MenuCharController> MenuCharacterController;  // none while there is no character
  bool LoadingBackground = false;                           // the background of the theme is on its way
  float BrinmoBaseZDepth = 0;                               // where the ground under the character ends

  // Through the cameras of the menu; `nextGameState` tells what it is shown or hidden for.
  void ShowMenuCharacter(bool show, GAMESTATE nextGameState);

  void onCreate() override;

  FIELDS(MenuCharacterController, BrinmoBaseZDepth)
};
