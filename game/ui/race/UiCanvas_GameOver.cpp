/*
 * Builds the screen at the end of a free run or multiplayer race and hides the change to it behind
 * a flash. Filling in the content and revealing it are separate steps: init sets texts, buttons
 * and layout, then show starts a routine that swaps the panels while the flash is at full
 * strength. The play mode stored in init later decides whether a restart is allowed. Both video
 * buttons share one function and therefore one click lock.
 */
#include "game/ui/race/UiCanvas_GameOver.hpp"

#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/config/FeatureOnOffAssetBase.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/config/SettingsBase.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/services/ads/AdToWatch.hpp"
#include "game/ui/race/VideoButton.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/text/TextIds.hpp"

COMPONENT(UiCanvas_GameOver, GUIPanel);
OPERATION(UiCanvas_GameOver, RestartRunClicked);
OPERATION(UiCanvas_GameOver, CloseClicked);
OPERATION(UiCanvas_GameOver, DoubleCoinsWithAd_Clicked);
OPERATION(UiCanvas_GameOver, DoubleEnergyWithAd_Clicked);
OPERATION(UiCanvas_GameOver, RunClicked);

void UiCanvas_GameOver::init(const PanelArgs&, const LinkedLoads&) {
  // This comes before the test of the mode because show fades the flash in every mode.
  FlashPanel->object().setActive(true);
  playmode = Main::instance->RuntimeStatisticsValues->PlayMode();
  if (playmode != PLAYMODE::free_run && playmode != PLAYMODE::multiplayer) return;

  FreeRunHeaderText->setText(Loc::getString(Loc::ID::txt_great_job));
  FreeRunRect_RunBonusCoinsRect->setActive(coinBonusToAdd > 0);
  FreeRunRect_RunBonusCoinsText->setText(Loc::getString(Loc::ID::txt_run_bonus) + " " + std::to_string(coinBonusToAdd));
  setUpDoubleButtons();
  chooseLayout();
  FreeRunRect->setActive(true);
}

void UiCanvas_GameOver::setUpDoubleButtons() {
  const bool noAds = DataHandler::instance->HasNoAds();
  // Availability is read once here for the look of the buttons; watchAd asks again at the click.
  if (SettingsBase::_instance->featuresAssetBase->showAdsEnabled && !MainBase::instance->IsAdAvailable() && !noAds)
    for (const auto button : {FreeRunRect_DoubleCoinsButton, FreeRunRect_DoubleEnergyButton})
      VideoButton::setAvailable(*button, false, Grayscale);
  FreeRunRect_DoubleCoinsButtonAdImage->setActive(!noAds);
  FreeRunRect_DoubleEnergyButtonAdImage->setActive(!noAds);
}

void UiCanvas_GameOver::chooseLayout() {
  // Neither branch turns the other layout off, so the result relies on both being inactive at the
  // start.
  if (ResLoad::instance->GeneralConfigs->CheckFlag(GeneralConfigsAsset::BOOLEANFLAGS::MissionEnergyDisabled)) {
    FreeRunLeaderboardLayout->setActive(true);
    FreeRunRect_NextMissionButton->setActive(false);
  } else {
    FreeRunRect_RestartButton->setSprite(OrangeButtonSprite);
    FreeRunEnergyLayout->setActive(true);
    FreeRunEnergy_StuntScoreRect->setActive(true);
  }
}

void UiCanvas_GameOver::show() { startRoutine(flash()); }

engine::Routine UiCanvas_GameOver::flash() {
  // The copy lives in the coroutine, so both fades use the same settings.
  const auto settings = ResLoad::instance->GeneralConfigs->uiSettings;
  co_await fadeFlash(0, 1, settings.MissionWinFlashOnDuration);
  // The flash is at alpha 1 here, which covers the swap of the two panels.
  GUIPanels::instance->CloseGUIPanel(GUIPANEL::UiCanvas_GamePlay);
  PanelActivatedRect->setActive(true);
  co_await fadeFlash(1, 0, settings.MissionWinFlashOffDuration);
}

engine::Routine UiCanvas_GameOver::fadeFlash(float from, float to, float seconds) {
  // Half way through a fade from 0 to 1 the alpha is 0.5. With a duration of 0 the body never
  // runs, so nothing is divided by zero.
  for (float elapsed = 0; elapsed < seconds; elapsed += engine::Time::frameTime()) {
    FlashPanel->setAlpha(engine::lerp(from, to, elapsed / seconds));
    co_await engine::nextFrame;
  }
  // The loop ends before it reaches the exact end value, so that is set here.
  FlashPanel->setAlpha(to);
}

void UiCanvas_GameOver::RestartRunClicked(const std::string&) {
  if (playmode == PLAYMODE::free_run && !isClosing()) Main::instance->loadMenu("0", GAMESTATE::Game);
}

void UiCanvas_GameOver::CloseClicked() { Main::instance->loadMenu("", GAMESTATE::MainMenu); }

void UiCanvas_GameOver::DoubleCoinsWithAd_Clicked() { watchAd(AdPlacement::double_coins); }
void UiCanvas_GameOver::DoubleEnergyWithAd_Clicked() { watchAd(AdPlacement::double_energy); }

void UiCanvas_GameOver::watchAd(AdPlacement placement) {
  // Unscaled time lets the lock run out even if game time is slowed or stopped.
  const double now = engine::Time::unscaledTime();
  if (isClosing() || now < clicksLockedUntil || DataHandler::instance->HasNoAds()) return;
  // The lock is set before the search for an ad, so a click that finds none also counts. After a
  // click at 10.0 s, the next one is accepted from 11.0 s.
  clicksLockedUntil = now + 1;
  if (SettingsBase::_instance->featuresAssetBase->showAdsEnabled && MainBase::instance->IsAdAvailable())
    MainBase::instance->WatchAd(placement, AdType::video, "", false);
}
