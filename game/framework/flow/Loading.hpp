#pragma once

#include "engine/content/Archive.hpp"
#include "game/framework/flow/LoadingBase.hpp"

#include <optional>
#include <string>

namespace engine {
class Image;
}

// The start of the game. In addition to LoadingBase, it shows the logo in the player's language.
class Loading : public LoadingBase {
public:
  static inline engine::Ref<Loading> instance;
  // The server has registered a new account since the program started.
  bool newAccountCreated = false;

  void onCreate() override;
  void onStart() override { _Start(); }
  void onFrame() override { _Update(); }
  void onLateFrame() override { CheckLocalizedLogo(); }

  FIELDS(splashScreenImage, localizedLogoImage)

protected:
  bool InitSceneAllDone() override;
  engine::RoutineHandle LoadingDone() override;
  void OnPreAttPopup() override;
  void OnAfterAttPopup() override;

private:
  void CheckLocalizedLogo();

  engine::Ref<engine::Image> splashScreenImage;
  engine::Ref<engine::Image> localizedLogoImage;

  // The animation stops at this frame until the translated logo is loaded.
  static constexpr float animationPauseFrame = 145;
  enum class Animation : std::uint8_t { Plays, Held, Released } animationPaused = Animation::Plays;
  std::optional<std::string> loadLogoLanguage;
  engine::AssetLoad logoLoadRequest;
};
