/*
 * Adds the translated logo, the menu music and the reports about the ATT popup to the start
 * sequence of LoadingBase. CheckLocalizedLogo runs late in each frame and does its work while
 * logo_show has the animation playing. It moves from Plays to Held to Released, or straight to
 * Released if the picture arrives early.
 */
#include "game/framework/flow/Loading.hpp"

#include "engine/animation/ClipPlayer.hpp"
#include "engine/app/Application.hpp"
#include "engine/base/Registration.hpp"
#include "engine/graphics/Sprite.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Image.hpp"
#include "game/framework/config/SettingsBase.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/persistence/tables/SettingSave.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/services/analytics/Analytics.hpp"

using engine::Time;

COMPONENT(Loading, LoadingBase);

void Loading::onCreate() {
  _Awake();
  instance = this;
}

bool Loading::InitSceneAllDone() { return ResLoad::instance->FirstLoadDone; }

engine::RoutineHandle Loading::LoadingDone() {
  if (DataHandler::instance->isMusicEnabled()) AudioSystem::instance->playBackgroundMusic(BackgroundMusic::Menu);
  return LoadingBase::LoadingDone();
}

void Loading::OnPreAttPopup() { Analytics::Instance->PopupShown("ATTPopup"); }
void Loading::OnAfterAttPopup() { Analytics::Instance->PopupPressed("ATTPopup", "INVALID"); }

void Loading::CheckLocalizedLogo() {
  if (!logoAnimationOngoing) return;
  // The language is a setting in the database, so it can't be read before this phase is done.
  const bool settingsLoaded = CurrentProgress >= LoadProgress::LoadDatabase2;
  if (!settingsLoaded) {
    for (const engine::Ref<engine::Image> image : {splashScreenImage, localizedLogoImage})
      image->setColor(engine::Color::white.withAlpha(0));
  } else if (!loadLogoLanguage) {
    std::string language = SettingsBase::_instance->GetSettingDevice(Quennet::Database::KeyValueDevice::Lang);
    if (language.empty()) language = engine::System::systemLanguage();
    // English needs no request, so the hold at the pause frame is released within the same call.
    if (!language.empty() && language != "English")
      logoLoadRequest =
          engine::Builtin::loadAsync("Sprites/SplashScreenLogo/" + language, engine::classInfo<engine::Sprite>());
    loadLogoLanguage = std::move(language);
  }

  const engine::ClipPlayer& logo = *logos->getComponent<engine::ClipPlayer>();
  // Turns the clip's time into a frame number: at 30 frames per second, frame 145 comes after
  // about 4.83 seconds.
  if (animationPaused == Animation::Plays && logo.time() * logo.frameRate() >= animationPauseFrame) {
    animationPaused = Animation::Held;
    Time::setTimeScale(0);
  }
  if (animationPaused == Animation::Held && settingsLoaded && !logoLoadRequest) {
    animationPaused = Animation::Released;
    Time::setTimeScale(1);
  }
  if (logoLoadRequest && logoLoadRequest.done()) {
    if (const auto picture = engine::assetCast<engine::Sprite>(logoLoadRequest.asset()))
      localizedLogoImage->setSprite(picture);
    // A picture that is ready before the pause frame prevents the hold. If the animation is
    // already held, clearing the request below lets the next call release it and restore the time
    // scale.
    if (animationPaused != Animation::Held) animationPaused = Animation::Released;
    logoLoadRequest = {};
  }
}
