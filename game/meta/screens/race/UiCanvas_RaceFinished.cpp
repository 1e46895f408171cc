/*
 * Presents the outcome of a finished round and sends the player onward. show reads the result from
 * RaceModule and turns it into an animator state, a sound, texts and a pose of the menu character.
 * NextRound and EndRun then update RaceModule and hand over to the next round or to the home
 * screen. show has to run before NextRound raises roundsPassed, because the round number and the
 * test for the final derive from it.
 */
#include "game/meta/screens/race/UiCanvas_RaceFinished.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Registration.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/progress/UnclaimedWinnings.hpp"
#include "game/meta/screens/race/CurrentRound.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/ui/events/EventHandlerBase.hpp"
#include "game/ui/menus/MainMenuCamera.hpp"
#include "game/ui/menus/MenuCharController.hpp"
#include "game/ui/race/PlaceSuffix.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/util/text/NumberText.hpp"

COMPONENT(UiCanvas_RaceFinished, GUIPanel);
OPERATION(UiCanvas_RaceFinished, NextRound);
OPERATION(UiCanvas_RaceFinished, EndRun);

namespace {

struct RoundEnd {
  std::string_view state;
  AudioEffectClips sound;
};

// The first index is 1 for the final, the second is 1 if the player qualified.
constexpr RoundEnd roundEnds[2][2] = {
    {{"RaceFinished_RoundEnd_Fail", AudioEffectClips::SFX_Result_Fail},
        {"RaceFinished_RoundEnd_Pass", AudioEffectClips::SFX_Result_Qualify}},
    {{"RaceFinished_RoundEnd_Fail_Double", AudioEffectClips::SFX_Result_Fail},
        {"RaceFinished_RoundEnd_Double", AudioEffectClips::SFX_Result_Win}},
};

// closing passes an empty value, which stands for no result. Without a menu camera or a character
// nothing happens.
void poseHero(std::optional<bool> qualified) {
  if (const auto menu = MainMenuCamera::instance; menu && menu->MenuCharacterController)
    menu->MenuCharacterController->ShowRaceEnd(qualified);
}

bool wasTheFinal() { return CurrentRound::number() >= RaceModule::RoundCount; }

}  // namespace

void UiCanvas_RaceFinished::show() {
  const RaceModule& race = *RaceModule::Instance();
  const bool qualified = race.IsQualify();
  // Both flags serve as indexes: a player who qualifies in the final gets roundEnds[1][1], the
  // double state with the win sound.
  const RoundEnd& end = roundEnds[wasTheFinal()][qualified];
  stateAnim->play(end.state);
  CurrentRound::showOn(*qualifyAnim, qualified ? "Pass" : "Fail");

  placement->setText(std::to_string(race.position));
  ordinal->setText(Loc::translated(GetPlacementOridnal(race.position)));
  likeText->setText(NumberText::grouped(race.likesCurrent));
  likeText_Red->setText(NumberText::grouped(race.likesCurrent));
  doublelikeText->setText(NumberText::grouped(2 * race.likesCurrent));
  AudioSystem::instance->playEffectClip(end.sound, false);
  poseHero(qualified);
}

void UiCanvas_RaceFinished::closing() { poseHero({}); }

std::string_view UiCanvas_RaceFinished::GetPlacementOridnal(std::int32_t place) {
  // Places from 10 to 19 are looked up whole, others by their last digit: 12 stays 12, while 22
  // becomes 2 and 30 becomes 0.
  return placeSuffix(place >= 10 && place <= 19 ? place : place % 10);
}

void UiCanvas_RaceFinished::NextRound() {
  if (wasTheFinal()) return EndRun();
  // Raised before the start event, so that whatever handles the event already sees the new round
  // number.
  ++RaceModule::Instance()->roundsPassed;
  UnclaimedWinnings::StrikeOffRace();  // a player who failed may go on after a video, so the race is not over
  EventHandlerBase::_instance->DefaultBehaviour(
      Quennet::Input::ID::Button_StartGame, std::to_string(engine::toInt(PLAYMODE::multiplayer)), &object());
}

void UiCanvas_RaceFinished::EndRun() {
  // Set before the home screen opens, so that the flag is in place when that screen deals with the
  // likes.
  RaceModule::Instance()->IsRaceCompleted = true;
  GUIPanels::instance->ShowGUIPanel(GUIPANEL::UiCanvas_Home);
}
