/*
 * Shows the selected race and plays the tally of likes after a race. init books the likes in the
 * save and starts the icons, while show draws the race and the progress, and is called again when
 * the tally ends. Both rely on likesToAdd: the saved total already contains these likes, so each
 * display subtracts what is still flying. Arriving icons call AddLike, which starts the counting
 * and ends the tally with the last icon. closing can interrupt all this at any point, so it
 * silences the sound and returns the input filter itself.
 */
#include "game/ui/menus/UiCanvas_Home.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Registration.hpp"
#include "engine/time/Routine.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/progress/RaceUnlocker.hpp"
#include "game/meta/progress/UnclaimedWinnings.hpp"
#include "game/meta/screens/home/NavigationBar.hpp"
#include "game/meta/screens/home/Teacher.hpp"
#include "game/meta/screens/home/UiContent_Stats.hpp"
#include "game/meta/screens/home/VictoryRoadSummary.hpp"
#include "game/opponents/race/RacesAsset.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/persistence/save/UserDataBase.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/presentation/cameras/CameraController.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/ui/events/EventHandlerBase.hpp"
#include "game/ui/menus/MainMenuCamera.hpp"
#include "game/ui/menus/UIController.hpp"
#include "game/ui/particles/UiContent_PickUp.hpp"
#include "game/ui/race/RaceIndexHelper.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/ui/shop/UiCanvas_OfferView.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/tutorials/TutorialSystem.hpp"
#include "game/ui/widgets/UiContent_Breadcrumbs.hpp"
#include "game/util/Tools.hpp"
#include "game/util/text/NumberText.hpp"

#include <algorithm>
#include <utility>

using Quennet::Input::ID;

COMPONENT(UiCanvas_Home, GUIPanel);
OPERATION(UiCanvas_Home, MoveIndex);
OPERATION(UiCanvas_Home, ButtonStartFreeRunClicked);
OPERATION(UiCanvas_Home, ButtonStartMissionClicked);
OPERATION(UiCanvas_Home, Button_Offer_Clicked);
OPERATION(UiCanvas_Home, ShowCharTuto);
OPERATION(UiCanvas_Home, MultiplayerTutorialTargets);
OPERATION(UiCanvas_Home, DoVictoryRoad);

namespace {

void countOpening(bool firstOfTheRun) {
  UserDataBase& userData = *MainBase::UserDataInstance();
  if (firstOfTheRun) {
    userData.modifyInt(IntValues::DailyLaunchCount, 1);
    userData.setIntFlag(IntValueFlag::DailyFirstBootDone, true);
  }
  userData.modifyInt(IntValues::DailyHomeOpenedCount, 1);
}

void showHomeTab() {
  NavigationBar::Change(NavigationBarButtonType::Home);
  NavigationBar::SetVisible(true);
}

}  // namespace

void UiCanvas_Home::init(const PanelArgs&, const LinkedLoads&) {
  AudioSystem::instance->ClearLoopingEffectSound();
  RaceIndexHelper::debugIndex = -1;
  Main::instance->GameStarting = false;
  if (CameraController::instance) CameraController::instance->ActivateMainMenuCamera();
  showHomeTab();
  // The goal and the callback must be in place before bankLikes, because its routine starts these
  // icons.
  for (const auto pickUp : {pickUp_Left, pickUp_Right}) {
    pickUp->goal = UIController::instance->LikeTransform;
    pickUp->onGoal = [this] { AddLike(); };
  }
  const RaceModule& race = *RaceModule::Instance();
  if (race.IsRaceCompleted || race.IsDebugLikesCurrent) bankLikes();
  // The likes are saved by now. With 500 saved and 40 still to fly, the bar starts at 460.
  UIController::instance->UpdateLikesText(-likesToAdd);
}

void UiCanvas_Home::show() {
  const RacesAsset::Race& race = RaceModule::Instance()->Race();
  const bool isUnlocked = RaceUnlocker::IsUnlocked(race);
  showRace(isUnlocked);
  showProgress();
  CharacterToUpgrade = DataHandler::instance->SelectedCharacter();
  // The exchange returns the old value, so the first show leaves the camera alone and later ones
  // move it to the place of the race.
  if (!std::exchange(isFirstShow, false) && MainMenuCamera::instance)
    MainMenuCamera::instance->SetLocation(race.location);
  // showRace has used the flag to choose the unlocking animation. Clearing it here makes the next
  // show use a resting state again.
  isLikesAdded = false;

  // PanelActivatedOnce is static, so a launch is counted once per program run, even if the screen
  // is created again.
  countOpening(!std::exchange(PanelActivatedOnce, true));
  PanelOpenedFromDailyMissionLocalNotification = false;
  // A locked race has no button that the tutorial could point at.
  if (isUnlocked) startGadgetLesson();
  // Updates the waiting state of the Teacher at once instead of with the next frame.
  onFrame();
}

void UiCanvas_Home::closing() {
  // This must come before the routines are stopped. countUp would otherwise end without reaching
  // its own call that silences the loop, and filling would no longer tell that it was running.
  if (filling.isRunning()) AudioSystem::instance->ClearLoopingEffectSound();
  stopAllRoutines();
  for (const auto pickUp : {pickUp_Left, pickUp_Right}) pickUp->Stop();
  giveInputBack();
  Teacher::SetWaiting(false);
  // The icons have been stopped, so the bar shows the full saved total without an offset.
  UIController::instance->UpdateLikesText();
}

void UiCanvas_Home::onFrame() {
  if (!isClosing()) Teacher::SetWaiting(isCelebrating());  // the next screen may have a lesson of its own
}

// True while likes, a new race or better stats have the player's attention. A lesson would cover them.
bool UiCanvas_Home::isCelebrating() const {
  const engine::AnimatorStateInfo preview = previewGroupAnim->currentState();
  return likesToAdd > 0 || filling.isRunning() || UiContent_Stats::IsAnimating() ||
         (preview.isName("PreviewGroup_Unlocking") && preview.normalizedTime < 1);
}

// --- what it shows

void UiCanvas_Home::showRace(bool isUnlocked) {
  const RaceModule& module = *RaceModule::Instance();
  const RacesAsset::Race& race = module.Race();
  // The animation plays only in the show that directly follows a tally, and only if that tally
  // opened a race.
  const char* const state = isLikesAdded && isUnlockNewStage ? "Unlocking" : isUnlocked ? "Unlocked" : "Locked";
  previewGroupAnim->play(std::string("PreviewGroup_") + state, 0);
  previewImage->setSprite(race.PreviewImage.empty() ? nullptr
                                                    : ResLoadBase::LoadBundleAsset<engine::Sprite>(
                                                          "Sprites/" + race.PreviewImage, ResLoadBase::ImageExtension));
  for (const auto label : {raceNameText, raceNameLockedText})
    if (label) label->setText(Loc::translated(race.name));
  // The index counts from 0, but the player sees numbers from 1: index 4 is shown as race 5.
  for (const auto label : {raceIndexText, raceIndexLockedText})
    if (label) label->setText(NumberText::twoDigits(module.RaceIndex() + 1));
  raceLocationText->setText(Loc::translated(race.location));
  unlockText->setText(NumberText::grouped(race.likesRequirement));
}

void UiCanvas_Home::showProgress() {
  const RaceModule& module = *RaceModule::Instance();
  const std::int32_t unlocked = likesBeforeTally();  // a race opens when the last like has arrived
  const bool someLocked = unlocked < module.RacesCount();
  // countUp writes this label while it runs. endTally may already have set likesToAdd to 0 by
  // then, so writing here would make the number jump to its final value.
  if (!filling.isRunning()) currLikeText->setText(NumberText::grouped(RaceUnlocker::Likes() - likesToAdd));
  // The number of unlocked races is also the index of the first locked one: with 3 unlocked,
  // GetRace(3) is the fourth race. When all are unlocked this index would be past the end, hence
  // the check.
  needLikeText->setText(NumberText::grouped(someLocked ? module.GetRace(unlocked).likesRequirement : 0));
  toUnlockObject->setActive(someLocked);
  if (_breadCrumbs) _breadCrumbs->SetSprite(-likesToAdd);
}

void UiCanvas_Home::startGadgetLesson() {
  // The tutorial lets only one event through, so the player could not leave another screen that is open or loading.
  const GUIPanels& screens = *GUIPanels::instance;
  // This screen may itself still be listed as loading when it is shown. That one load must not
  // count as another screen.
  const std::int32_t ownLoad = screens.ongoingPanelLoad == panelType ? 1 : 0;
  if (screens.GetLatestPanel() != this || screens.loadingPanelsCount() > ownLoad) return;
  // The counting of the likes and the tutorial of the training bags come first.
  const ID filter = EventHandlerBase::_instance->onlyAllowInputId;
  if (filter == ID::LAST || filter == ID::Button_TimedChestClicked) return;
  if (Teacher::IsUpgradeGadgetTutorial())
    Teacher::PointAt(raceButton, ID::Button_GoToRace, TutorialType::UpgradeGadget);
  if (Teacher::IsPlaySkateBoardTutorial())
    Teacher::PointAt(raceButton, ID::Button_GoToRace, TutorialType::SelectSkateboard);
}

// --- the likes of a race

std::int32_t UiCanvas_Home::likesBeforeTally() const { return RaceUnlocker::GetUnlockedRaceCount(-likesToAdd); }

// Compares the count for the saved total with the count without the flying likes. With 110 likes
// saved, 20 of them flying, and a race that needs 100, the second count is based on 90 and is one
// lower. With nothing flying the result is false.
bool UiCanvas_Home::IsUnlockNewStage() const { return RaceUnlocker::UnlockedRaceCount() != likesBeforeTally(); }

void UiCanvas_Home::bankLikes() {
  RaceModule& race = *RaceModule::Instance();
  // Both flags are cleared when they are read, so that opening the screen again does not add the
  // same likes twice.
  const bool fromDebugPanel = std::exchange(race.IsDebugLikesCurrent, false);
  race.IsRaceCompleted = false;
  likesToAdd = race.likesCurrent;
  PlayerProgress::ResourcesPlayerProgress& resources = *PlayerProgressModule::instance()->resources;
  resources.value.Modify("LIKE", likesToAdd);
  // Saved before anything flies. The flight is only for show, and leaving the screen in the middle
  // of it loses no likes.
  resources.Save();
  UnclaimedWinnings::StrikeOffRace();

  // Likes from the debug panel would distort the average and the analytics, so they are kept out
  // of both.
  if (!fromDebugPanel) {
    race.RaceRecordPlayerProgress->value.AppendAverageLikesPerRace(likesToAdd);
    Analytics::Instance->TrackGameRaceCompleted(GameRaceCompletedEvent::Create());
  }
  // The debug panel may also take likes away. In this case nothing flies.
  likesToAdd = std::max(likesToAdd, 0);
  // Must follow the clamp. If the debug panel takes away 50 likes, likesToAdd is 0 here, both
  // counts are equal and the input is not blocked for a tally that does not start.
  isUnlockNewStage = IsUnlockNewStage();
  if (isUnlockNewStage) filterBeforeTally = std::exchange(EventHandlerBase::_instance->onlyAllowInputId, ID::LAST);
  if (likesToAdd > 0) startRoutine(flyLikes());
}

engine::Routine UiCanvas_Home::flyLikes() {
  // Rounds up, so that a remainder gets its own icon: at 10 likes per icon, 40 likes need 4 icons
  // and 41 need 5. This relies on likesToAdd being positive, which bankLikes checks.
  const std::int32_t icons = (likesToAdd - 1) / likesIconPerPoint + 1;
  for (int frame = 0; frame < 3; ++frame) co_await engine::nextFrame;
  // The results of Play are counted, not the numbers asked for, since AddLike waits for exactly
  // this many arrivals. Of 5 icons the left side is asked for 2 and the right side for 3.
  iconsFlying = pickUp_Left->Play(icons / 2);
  iconsFlying += pickUp_Right->Play(icons - icons / 2);
  // Without an icon no arrival would end the tally, and a blocked input would stay blocked.
  if (iconsFlying == 0) endTally();
}

// The last icon adds all remaining likes, because there may be more likes than the icons can carry.
void UiCanvas_Home::AddLike() {
  // Must come before the subtraction, because the counting starts from all likes still missing,
  // including those of this icon.
  if (!filling.isRunning()) filling = startRoutine(countUp(likesToAdd));
  // The last icon may carry less than a full load: 25 likes go down to 15, 5 and then 0.
  likesToAdd = std::max(0, likesToAdd - likesIconPerPoint);
  UIController::instance->PulseLike();
  if (--iconsFlying == 0) endTally();
}

engine::Routine UiCanvas_Home::countUp(std::int32_t missing) {
  co_await engine::nextFrame;
  AudioSystem::instance->ClearLoopingEffectSound();
  AudioSystem::instance->CreateLoopingEffectSound(AudioEffectLoopingClips::SFX_Wheel_Spin, 1);
  // Even a large number is counted within a few seconds.
  constexpr std::int32_t mostSteps = 60;
  // With the default values, 40 likes take 8 steps of 5, and 600 likes take 60 steps of 10, which
  // is about 1.2 seconds.
  const std::int32_t step = std::max(likesTextPerInterval, missing / mostSteps);
  while (missing > 0) {
    co_await engine::seconds(likesTextInterval);
    // The routine counts its own copy down, independently of likesToAdd, so it can run on after
    // the last icon has arrived. The limit at 0 keeps the final step from overshooting the total.
    missing = std::max(0, missing - step);
    UIController::instance->UpdateLikesText(-missing);
    currLikeText->setText(NumberText::grouped(RaceUnlocker::Likes() - missing));
  }
  AudioSystem::instance->ClearLoopingEffectSound();
}

void UiCanvas_Home::endTally() {
  // This and the flag below must be set before show is called at the end, which reads both.
  likesToAdd = 0;
  isLikesAdded = true;
  AudioSystem::instance->ClearLoopingEffectSound();
  // Also needed before show, because startGadgetLesson gives up while all input is blocked.
  giveInputBack();
  if (isUnlockNewStage) {
    RaceModule& race = *RaceModule::Instance();
    // Selects the newest race, so that show presents the one just opened: with 4 unlocked this is
    // index 3.
    race.SetRaceIndex(RaceUnlocker::UnlockedRaceCount() - 1);
    race.RaceRecordPlayerProgress->Save();
    AudioSystem::instance->playEffectClip(AudioEffectClips::SFX_Site_Unlocked, false);
  }
  show();
}

// If a tutorial has set its own filter meanwhile, this remains.
void UiCanvas_Home::giveInputBack() {
  ID& filter = EventHandlerBase::_instance->onlyAllowInputId;
  // The exchange empties the stored filter, so a second call, such as the one in closing after a
  // finished tally, changes nothing.
  if (const auto before = std::exchange(filterBeforeTally, std::nullopt); before && filter == ID::LAST)
    filter = *before;
}

// --- the buttons

void UiCanvas_Home::MoveIndex(std::int32_t move) {
  if (_breadCrumbs) _breadCrumbs->Move(move);
}

void UiCanvas_Home::startRun(PLAYMODE mode) {
  NavigationBar::SetVisible(false);
  Analytics::Instance->gameStartedFrom = "main_menu";
  EventHandlerBase::_instance->DefaultBehaviour(ID::Button_StartGame, std::to_string(engine::toInt(mode)));
}

void UiCanvas_Home::ButtonStartFreeRunClicked() {
  Close();
  startRun(PLAYMODE::free_run);
}

void UiCanvas_Home::ButtonStartMissionClicked() {
  // In other game states the button only closes the screen.
  if (Main::instance->gameState() == GAMESTATE::MainMenu) startRun(PLAYMODE::mission_);
  Close();
}

void UiCanvas_Home::Button_Offer_Clicked(std::string arg) {
  using enum GeneralConfigsAsset::IAPPlacement;
  constexpr GeneralConfigsAsset::IAPPlacement placements[] = {
      MainMenuLeft, MainMenuRight, MenuBackgroundCharacter, MainMenuBottomRight};
  // The button passes its place as text, an index into the array above: "1" stands for
  // MainMenuRight. Values outside 0 to 3 are logged and ignored.
  const std::optional<std::int32_t> place = Tools::parseInt(arg);
  if (!place) return Log::WriteError("Int.TryParse failed.");
  if (*place < 0 || *place >= std::ssize(placements)) return Log::WriteError("Invalid argument");
  const auto offer = ResLoad::instance->GeneralConfigs->GetSpecialOfferWithPlacement(placements[*place], true, true);
  if (!offer.IsEmpty())
    GUIPanels::instance->ShowGuiPanelAsync(
        GUIPANEL::UiCanvas_OfferView, UiCanvas_OfferView::GetArgs(offer, false, panelType));
}

void UiCanvas_Home::ShowCharTuto() {
  TutorialSystem::GetOrCreateInstance()->TryShowMenuTutorial(IntValueFlag::CharacterUpgradeTutorialSeen);
}

void UiCanvas_Home::MultiplayerTutorialTargets() { TutorialSystem::GetOrCreateInstance()->OfferTargets({{}, {}}); }

void UiCanvas_Home::DoVictoryRoad() {
  const VictoryRoadSummary::Standing standing = VictoryRoadSummary::CurrentStanding();
  // Borrows the label of the race number for the count of unlocked races. The next show writes the
  // number of the selected race again.
  raceIndexText->setText("RACE " + std::to_string(standing.racesUnlocked));
  if (victoryRoad) victoryRoad->Show(standing);
  if (MainMenuCamera::instance)
    MainMenuCamera::instance->SetLocation(RaceModule::Instance()->GetRace(standing.raceIndex).location);
  showHomeTab();
}

// --- for other screens

void UiCanvas_Home::AnniversaryPopupClosed() {
  // Waits until a single panel is active, so the check does not run while further popups are open.
  if (startUpRewardsShouldBeChecked && GUIPanels::instance->activePanelCount() == 1) CheckStartUpRewards();
}

void UiCanvas_Home::CheckStartUpRewards() {
  // A player without a counted run is treated as if the login calendar had been shown already.
  if (MainBase::UserDataInstance()->getStat(RUNTIMESTAT::CountRuns) == 0) LoginCalendarShowed = true;
}
