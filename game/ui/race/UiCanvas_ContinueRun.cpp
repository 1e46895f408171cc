/*
 * Offers the player a way to continue the run and lets it lapse when the decision time is over.
 * init picks one kind of offer in continueState; accepting it leads to beginCountdown, and the end
 * of that countdown to ContinueRunClicked. onFrame drives either the decision timer or the
 * countdown, and rests while an advert is under way. Closing without a grant leaves the run as it
 * is here.
 */
#include "game/ui/race/UiCanvas_ContinueRun.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/config/FeatureOnOffAssetBase.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/config/SettingsBase.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/services/ads/AdToWatch.hpp"
#include "game/ui/menus/UIController.hpp"
#include "game/ui/race/UiCanvas_PauseMenu.hpp"
#include "game/ui/race/VideoButton.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/text/TextIds.hpp"

#include <algorithm>
#include <utility>

COMPONENT(UiCanvas_ContinueRun, GUIPanel);
OPERATION(UiCanvas_ContinueRun, SaveMeClicked);
OPERATION(UiCanvas_ContinueRun, ContinueRunClicked);
OPERATION(UiCanvas_ContinueRun, CloseClicked);

namespace {

constexpr std::int32_t ringFill = engine::Graphics::propertyId("_fillAmount");

std::int32_t continuesUsed() { return RuntimeStatisticsBase::Get(RUNTIMESTAT::KeepRunningUsed); }

// The price depends on the continues already used, and the last entry holds for all later ones:
// with 100, 200 and 300, the fourth continue costs 300 again.
std::int32_t continuePrice() {
  const std::vector<std::int32_t>& prices = ResLoad::instance->GeneralConfigs->ContinueRunCostsWithoutAds;
  if (!prices.empty()) return prices[std::min(static_cast<std::size_t>(continuesUsed()), prices.size() - 1)];
  Log::WriteError("ContinueRunCostsWithoutAds was null or length == 0");
  return 0;
}

}  // namespace

// --- the offer

void UiCanvas_ContinueRun::init(const PanelArgs&, const LinkedLoads&) {
  // The ring gets its own copy, so that changing the fill does not touch other users of the
  // material.
  TimerFillImage->setMaterial(TimerFillImage->material()->copy());
  TimerFillImage->material()->setFloat(ringFill, 1);
  UIController::instance->SetGameplayItemsVisibility(false);

  // Players without adverts get the offer for coins. The others first use up their free revives,
  // which are counted by the same statistic as the price, and then get the offer with an advert.
  if (DataHandler::instance->HasNoAds()) {
    offerForCoins();
  } else if (continuesUsed() < DataHandler::instance->HasFreeRevievesCount()) {
    continueState = ContinueState::Revive;
    ReviveButton->setActive(true);
  } else {
    continueState = ContinueState::ContinueWithAd;
  }
  // Comes last because it reads continueState to decide which buttons to show.
  checkAdAvailability();
}

void UiCanvas_ContinueRun::offerForCoins() {
  continueState = ContinueState::Coins;
  const std::int32_t price = continuePrice();
  ContinueWithCoinsButtonText->setText(price >= 1 ? std::to_string(price) : Loc::getString(Loc::ID::txt_free));
  ContinueRunWithCoinsButtonImage->setActive(price >= 1);
  ContinueWithCoinsButton->setActive(true);
}

// If adverts are switched off, continuing costs nothing.
void UiCanvas_ContinueRun::checkAdAvailability() {
  const bool ads = SettingsBase::_instance->featuresAssetBase->showAdsEnabled;
  const bool offered = continueState == ContinueState::ContinueWithAd;
  VideoButton::setAvailable(*ContinueRun_AdButton, ads && MainBase::instance->IsAdAvailable(), GrayscaleMat);
  // For an offer with an advert, exactly one of these two buttons is visible. For the other kinds
  // both are hidden.
  ContinueRun_AdButton->object().setActive(ads && offered);
  ContinueRunButton->setActive(!ads && offered);
}

std::string UiCanvas_ContinueRun::GetHeaderText() const { return Loc::getString(Loc::ID::txt_save_me); }

void UiCanvas_ContinueRun::EnablePanel(bool enable) { object().setActive(enable); }

void UiCanvas_ContinueRun::onFrame() {
  if (isClosing() || UiCanvas_PauseMenu::MenuActive) return;
  // Unscaled time goes on even while the time scale is 0.
  const float seconds = engine::Time::unscaledFrameTime();
  // The grant is tested first, because adStarted stays set after an advert has been watched and
  // would otherwise hold up the countdown.
  if (isGranted()) {
    if (countdown.advance(seconds)) showNumber();
    if (countdown.isOver()) CloseClicked();
  } else if (!adStarted) {
    passDecisionTime(seconds);
  }
}

void UiCanvas_ContinueRun::passDecisionTime(float seconds) {
  timerCalc += seconds;
  if (timerCalc >= TimerDuration) return TimerWaited();
  // The ring shows the time left: after 2 of 5 seconds it is filled to 0.6.
  TimerFillImage->material()->setFloat(ringFill, 1 - timerCalc / TimerDuration);
  adPollTimer -= seconds;
  if (adPollTimer > 0) return;
  // Looks for an advert about once a second, as one may become available while the player decides.
  adPollTimer = 1;
  checkAdAvailability();
}

// --- accepting the offer

void UiCanvas_ContinueRun::SaveMeClicked() {
  if (adStarted || isGranted() || GUIPanels::instance->isPanelActiveOrLoading(GUIPANEL::UiCanvas_OfferView)) return;
  if (continueState == ContinueState::ContinueWithAd) {
    // Stops the decision timer until AdClosedButNotWatched clears it, so the offer cannot lapse
    // during the advert.
    adStarted = true;
    const bool race = Main::instance->RuntimeStatisticsValues->PlayMode() == PLAYMODE::multiplayer;
    MainBase::instance->WatchAd(AdPlacement::continue_run, AdType::video, "", race);
  } else if (continueState == ContinueState::Revive) {
    reviveOrCoinsUsed = true;
    beginCountdown();
  }
}

void UiCanvas_ContinueRun::AdWatched(AdPlacement adPlacement) {
  if (adPlacement != AdPlacement::continue_run && adPlacement != AdPlacement::continue_run_multiplayer) {
    Log::WriteError("Uknown adPlacement on continue run ad watched");
    // An unexpected placement grants nothing. The offer returns as if the advert had been closed
    // early.
    return AdClosedButNotWatched();
  }
  adWatched = true;
  beginCountdown();
}

void UiCanvas_ContinueRun::AdClosedButNotWatched() {
  // timerCalc is kept, so the player has the rest of the decision time and not a new one.
  adStarted = false;
  checkAdAvailability();
}

void UiCanvas_ContinueRun::PopupClosed(GUIPANEL panel, PopupType popupType, bool) {
  if (panel == GUIPANEL::UiCanvas_Popup && popupType == PopupType::OutOfCoins) return;
  if (panel != GUIPANEL::UiCanvas_OfferView) return Log::WriteError("Unhandled popup close on ContinueRunPanel");
  // Goes straight on to the advert if one is ready. Otherwise the panel changes to the offer with
  // an advert, whatever it offered before, and the buttons of the other kinds must go.
  if (continueState == ContinueState::ContinueWithAd && MainBase::instance->IsAdAvailable()) return SaveMeClicked();
  continueState = ContinueState::ContinueWithAd;
  for (const auto other : {ShowOfferButton, ReviveButton, ContinueWithCoinsButton}) other->setActive(false);
  checkAdAvailability();
}

void UiCanvas_ContinueRun::beginCountdown() {
  countdown = ResumeCountdown(AutomaticContinueTime);
  ContinueLayout->setActive(false);
  ContinueRunTimerText->object().setActive(true);
  ClosePanelArea->setActive(true);
  // The number is rounded up, so a countdown of 3 seconds starts with 3 and shows 1 during the
  // last second.
  showNumber();
  // The sound loops, so a second one must not start. closing ends it.
  if (!sfxON) sfxON = AudioSystem::instance->CreateLoopingEffectSound(AudioEffectLoopingClips::SFX_Countdown, 1);
}

void UiCanvas_ContinueRun::showNumber() {
  ContinueRunTimerText->setText(std::to_string(countdown.number()));
  ContinueRunTimerAnim->play("Default");
}

// --- the end

void UiCanvas_ContinueRun::ContinueRunClicked() {
  // Both a tap and the end of the countdown lead here, so a panel that is already closing must not
  // continue the run or count it again.
  if (isClosing()) return;
  LevelController::instance->MainCharacterController_->ContinueRun();
  UIController::instance->SetGameplayItemsVisibility(true);
  Close();
  RuntimeStatisticsBase::Add(RUNTIMESTAT::KeepRunningUsed, 1);
}

void UiCanvas_ContinueRun::CloseClicked() {
  // Once the continue is granted, closing means going on at once, not giving up.
  if (isGranted())
    ContinueRunClicked();
  else
    Close();
}

void UiCanvas_ContinueRun::TimerWaited() {
  // RaceHold::end calls this as well as the decision timer, so the flag lets the first call close
  // the panel. A granted continue is not lost by a late call.
  if (!isGranted() && !std::exchange(timerWaited, true)) Close();
}

void UiCanvas_ContinueRun::closing() {
  if (sfxON) AudioSystem::instance->ClearLoopingEffectSound();
}
