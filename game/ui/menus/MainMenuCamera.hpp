#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/framework/flow/RuntimeStatisticsBase.hpp"

#include <string>

class MenuCharController;

// Rules the scene of the main menu; none elsewhere. It shows the scenery of the selected race's location.
class MainMenuCamera : public engine::Behaviour {
public:
  static inline engine::Ref<MainMenuCamera> instance;
  static inline float BrinmoBaseWorldPosFarZ = 0;  // the last menu's BrinmoBaseZDepth

  engine::Ref<MenuCharController> MenuCharacterController;  // none while there is no character
  engine::Ref<engine::Transform> Theme_Background;          // the scenery becomes its child
  bool LoadingBackground = false;                           // the first scenery is on its way
  float BrinmoBaseZDepth = 0;                               // where the ground under the character ends

  // Loads its scenery, or the usual one where the location has none.
  void SetLocation(std::string location);
  // Through the cameras of the menu; `nextGameState` tells what it is shown or hidden for.
  void ShowMenuCharacter(bool show, GAMESTATE nextGameState);

  void onCreate() override;

  FIELDS(MenuCharacterController, Theme_Background, BrinmoBaseZDepth)

private:
  engine::Routine loadBackground(std::string location);

  engine::Ref<engine::SceneObject> LoadedBackground;
  std::string shownLocation;  // or on its way
};
