#include "game/ui/menus/UiCanvas_Home.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/progress/RaceUnlocker.hpp"
#include "game/opponents/race/RacesAsset.hpp"
#include "game/persistence/save/UserDataBase.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/ui/events/EventHandlerBase.hpp"
#include "game/ui/menus/MainMenuCamera.hpp"
#include "game/ui/menus/UIController.hpp"
#include "game/ui/widgets/UiContent_Breadcrumbs.hpp"
#include "game/util/Tools.hpp"

#include <optional>
#include <utility>

COMPONENT(UiCanvas_Home, GUIPanel);
OPERATION(UiCanvas_Home, MoveIndex);
OPERATION(UiCanvas_Home, ButtonStartFreeRunClicked);
OPERATION(UiCanvas_Home, ButtonStartMissionClicked);
OPERATION(UiCanvas_Home, Button_Offer_Clicked);

namespace {

std::string twoDigits(std::int32_t number) { return (number < 10 ? "0" : "") + std::to_string(number); }

void countOpening(bool firstOfTheRun) {
  UserDataBase& userData = *MainBase::UserDataInstance();
  const auto count = [&](IntValues value) { userData.setInt(value, userData.getInt(value) + 1); };
  if (firstOfTheRun) {
    count(IntValues::DailyLaunchCount);
    userData.setIntFlag(IntValueFlag::DailyFirstBootDone, true);
  }
  count(IntValues::DailyHomeOpenedCount);
}

}  // namespace

void UiCanvas_Home::init(const PanelArgs&, const LinkedLoads&) {
  if (UIController::instance) UIController::instance->UpdateLikesText();
}

void UiCanvas_Home::show() {
  const RaceModule& module = *RaceModule::Instance();
  const RacesAsset::Race& race = module.Race();
  const std::vector<RacesAsset::Race>& races = ResLoad::instance->races->playedRaces();
  const std::int32_t likes = PlayerProgressModule::instance()->resources->value.Likes();
  const auto unlocked = static_cast<std::size_t>(RaceUnlocker::UnlockedRaceCount());

  raceIndexText->setText(twoDigits(module.RaceIndex() + 1));
  raceNameText->setText(race.name);
  raceLocationText->setText(race.location);
  unlockText->setText("♥ " + std::to_string(race.likesRequirement));
  currLikeText->setText(std::to_string(likes));
  toUnlockObject->setActive(unlocked < races.size());
  needLikeText->setText(std::to_string(unlocked < races.size() ? races[unlocked].likesRequirement : 0));
  previewGroupAnim->play(
      race.likesRequirement <= likes ? std::string_view("PreviewGroup_Unlocked") : "PreviewGroup_Locked", 0);
  previewImage->setSprite(race.PreviewImage.empty()
                              ? nullptr
                              : ResLoadBase::LoadBundleAsset<engine::Sprite>("Sprites/" + race.PreviewImage, ".png"));
  _breadCrumbs->SetSprite(0);

  if (!std::exchange(isFirstShow, false) && MainMenuCamera::instance)
    MainMenuCamera::instance->SetLocation(race.location);
  countOpening(!std::exchange(PanelActivatedOnce, true));
}

void UiCanvas_Home::closing() {
  if (UIController::instance) UIController::instance->UpdateLikesText();
}

// --- the buttons

void UiCanvas_Home::MoveIndex(std::int32_t move) { _breadCrumbs->Move(move); }

void UiCanvas_Home::startRun(PLAYMODE mode) {
  Analytics::Instance->gameStartedFrom = "main_menu";
  EventHandlerBase::_instance->DefaultBehaviour(
      Quennet::Input::ID::Button_StartGame, std::to_string(engine::toInt(mode)));
}

void UiCanvas_Home::ButtonStartFreeRunClicked() {
  Close();
  startRun(PLAYMODE::free_run);
}

void UiCanvas_Home::ButtonStartMissionClicked() {
  if (Main::instance->gameState() == GAMESTATE::MainMenu) startRun(PLAYMODE::mission_);
  Close();
}

// No special offers are to be had yet.
void UiCanvas_Home::Button_Offer_Clicked(std::string arg) {
  const std::optional<std::int32_t> place = Tools::parseInt(arg);
  if (!place)
    Log::WriteError("Int.TryParse failed.");
  else if (*place < 0 || *place > 3)
    Log::WriteError("Invalid argument");
}
