#pragma once

#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/framework/flow/RuntimeStatisticsBase.hpp"

#include <optional>
#include <string>

class MenuCharController;
namespace engine {
class Texture;
}

// Controls the scene of the main menu, and exists only there. It shows the scenery for the location of the selected
// race.
class MainMenuCamera : public engine::Behaviour {
public:
  static inline engine::Ref<MainMenuCamera> instance;
  static inline float BrinmoBaseWorldPosFarZ = 0;  // BrinmoBaseZDepth of the last menu, which the level uses

  engine::Ref<MenuCharController> MenuCharacterController;  // null while there is no character
  engine::Ref<engine::Transform> Theme_Background;          // parent of the scenery
  bool LoadingBackground = false;                           // the first scenery is still loading
  float BrinmoBaseZDepth = 0;                               // z coordinate where the ground under the character ends

  // Loads the scenery of `location`, or a default one if it has none. Does nothing if it is shown already.
  void SetLocation(std::string location);
  // Shows or hides the character, and activates the menu's cameras. `nextGameState` is not used.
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
  std::optional<std::string> shownLocation;  // the location that is shown or still loading
};
