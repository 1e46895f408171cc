#pragma once

#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/framework/flow/RuntimeStatisticsBase.hpp"

#include <string>

class MenuCharController;
namespace engine {
class Texture;
}

// Rules the scene of the main menu; none elsewhere. It shows the scenery of the selected race's location.
class MainMenuCamera : public engine::Behaviour {
public:
  static inline engine::Ref<MainMenuCamera> instance;
  static inline float BrinmoBaseWorldPosFarZ = 0;  // BrinmoBaseZDepth of the last menu, for the level

  engine::Ref<MenuCharController> MenuCharacterController;  // none while there is no character
  engine::Ref<engine::Transform> Theme_Background;          // the scenery becomes its child
  bool LoadingBackground = false;                           // the first scenery is on its way
  float BrinmoBaseZDepth = 0;                               // where the ground under the character ends

  // Loads its scenery, or the usual one where the location has none, unless it is shown already.
  void SetLocation(std::string location);
  // Through the cameras of the menu; `nextGameState` tells what it is shown or hidden for.
  void ShowMenuCharacter(bool show, GAMESTATE nextGameState);

  void onCreate() override;
  void onStart() override;

  FIELDS(MenuCharacterController, Theme_Background, useImageBasedFog, fogParameters, fogTexture, BrinmoBaseZDepth)

private:
  engine::Routine loadBackground(std::string location);
  void applyFog() const;

  bool useImageBasedFog = false;
  engine::Vector4 fogParameters;
  engine::Asset<engine::Texture> fogTexture;

  engine::Ref<engine::SceneObject> LoadedBackground;
  std::string shownLocation;  // or on its way
};
