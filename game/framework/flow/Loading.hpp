#pragma once

#include "engine/content/Archive.hpp"
#include "game/framework/flow/LoadingBase.hpp"

#include <optional>
#include <string>

namespace engine {
class Image;
}

// The game's start: it also shows the logo in the player's language.
class Loading : public LoadingBase {
public:
  static inline engine::Ref<Loading> instance;
  // The server registered a new account in this run.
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

  // The animation waits at this frame until the localized logo is there.
  static constexpr float animationPauseFrame = 145;
  enum class Animation : std::uint8_t { Plays, Held, Released } animationPaused = Animation::Plays;
  std::optional<std::string> loadLogoLanguage;
  engine::AssetLoad logoLoadRequest;
};
