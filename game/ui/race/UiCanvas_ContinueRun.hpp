#pragma once

#include "engine/content/Asset.hpp"
#include "game/ui/race/ResumeCountdown.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"

#include <cstdint>
#include <string>

enum class AdPlacement : std::uint8_t;
enum class PopupType : std::uint8_t;

namespace engine {
class Animator;
class Image;
class Label;
class Material;
}  // namespace engine

// Offers a runner who was stopped to continue, for a video, a free revive or coins. The time for the offer is real
// time.
class UiCanvas_ContinueRun : public GUIPanel {
public:
  ENUM_IN_CLASS(ContinueState, std::int32_t, Continue, ContinueWithAd, ShowOffer, Revive, Coins)

  ContinueState continueState{};
  bool timerWaited = false;  // the time for the offer is over

  // Accepts the offer.
  void SaveMeClicked();
  // Continues the run now.
  void ContinueRunClicked();
  // Continues the run if that was granted; otherwise declines the offer.
  void CloseClicked();
  // Ends the offer, unless it was accepted.
  void TimerWaited();

  void AdWatched(AdPlacement adPlacement);
  void AdClosedButNotWatched();
  // Called when a popup or an offer above this screen has closed.
  void PopupClosed(GUIPANEL panel, PopupType popupType, bool unused = false);
  void EnablePanel(bool enable);
  std::string GetHeaderText() const;

  void init(const PanelArgs& args, const LinkedLoads& linkedLoads) override;
  void closing() override;
  void onFrame() override;

  // clang-format off
  FIELDS(TimerDuration, TimerFillImage, ClosePanelArea, GrayscaleMat, ContinueRun_AdButton, ReviveButton,
      ContinueRunButton, ContinueWithCoinsButton, ShowOfferButton, ContinueRunWithCoinsButtonImage,
      ContinueWithCoinsButtonText, AutomaticContinueTime, ContinueLayout, ContinueRunTimerText, ContinueRunTimerAnim)
  // clang-format on

private:
  bool isGranted() const { return adWatched || reviveOrCoinsUsed; }
  void offerForCoins();
  void checkAdAvailability();
  void passDecisionTime(float seconds);
  void beginCountdown();
  void showNumber();

  float TimerDuration = 5;                          // seconds for the decision
  engine::Ref<engine::Image> TimerFillImage;        // its material is filled through the property "_fillAmount"
  engine::Ref<engine::SceneObject> ClosePanelArea;  // skips the countdown
  engine::Asset<engine::Material> GrayscaleMat;
  engine::Ref<engine::Image> ContinueRun_AdButton;
  engine::Ref<engine::SceneObject> ReviveButton, ContinueRunButton, ContinueWithCoinsButton, ShowOfferButton;
  engine::Ref<engine::SceneObject> ContinueRunWithCoinsButtonImage;
  engine::Ref<engine::Label> ContinueWithCoinsButtonText;
  float AutomaticContinueTime = 3;  // seconds of the countdown
  engine::Ref<engine::SceneObject> ContinueLayout;
  engine::Ref<engine::Label> ContinueRunTimerText;
  engine::Ref<engine::Animator> ContinueRunTimerAnim;

  bool adStarted = false;
  bool adWatched = false;
  bool reviveOrCoinsUsed = false;
  bool sfxON = false;
  float timerCalc = 0;  // seconds of the decision time that have passed
  float adPollTimer = 1;
  ResumeCountdown countdown;
};
