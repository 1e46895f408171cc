/*
 * Steers the game through its menus by sending button events and then letting frames pass until
 * the expected screen or level is there. goHome() brings it to a known place, and both starts
 * build on that: they settle lessons, progress and seeds before they press the button. A round can
 * also follow straight on the result of the one before. The autopilot, swipe and halt functions
 * work on the player of the loaded level, so a run must have been started first.
 */
#include "tools/races/RaceDirector.hpp"

#include "engine/time/Time.hpp"
#include "game/framework/config/SettingsFile.hpp"
#include "game/framework/flow/Loading.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/meta/progress/GadgetProgressModule.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/progress/TutorialPlayerProgressModule.hpp"
#include "game/meta/progress/UnclaimedWinnings.hpp"
#include "game/meta/screens/home/Teacher.hpp"
#include "game/meta/tables/DifficultyConfigAsset.hpp"
#include "game/opponents/bots/AutopilotController.hpp"
#include "game/opponents/race/MultiplayerController.hpp"
#include "game/persistence/save/UserDataBase.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/ui/events/EventHandler.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/ui/tutorials/GuideHolder.hpp"
#include "game/util/gameplay/Gval.hpp"

#include <algorithm>

namespace {

using Quennet::Input::ID;

void press(ID button) { EventHandler::instance->DefaultBehaviour(button); }

bool isOpen(GUIPANEL screen) { return GUIPanels::instance && GUIPanels::instance->isPanelActive(screen); }

bool menuShows(GUIPANEL screen) {
  return Main::instance && !Loading::instance && Main::instance->gameState() == GAMESTATE::MainMenu &&
         !Main::instance->menuIsLoading && isOpen(screen) && Gval::playerTransform &&
         Gval::playerTransform->object().activeInHierarchy();
}

void answerAgeQuestion() {
  if (!Main::instance || !Main::instance->ageGate) return;
  MainBase::UserDataInstance()->setInt(IntValues::UserAge, 30);
  Main::instance->CloseConsentScreen();
}

// Otherwise the game would pay the winnings out on the next way home.
void dropWinnings() {
  UnclaimedWinnings::StrikeOffRace();
  UnclaimedWinnings::SetTrophies(0);
}

void passLessons() {
  MainBase::UserDataInstance()->setInt(IntValues::FarthestGuide_Seen, engine::toInt(GUIDE::Guide_B_Advanced));
  for (const auto& lesson : engine::enumTable<TutorialType>().entries())
    TutorialPlayerProgressModule::Instance()->SetState(
        static_cast<TutorialType>(lesson.value), TutorialState::Completed);
  Teacher::Dismiss();  // a lesson that has begun blocks all other presses
}

void setProgress(std::int32_t unlockedRaces) {
  PlayerProgressModule& progress = *PlayerProgressModule::instance();
  // The argument counts from 1 and the table from 0: with 3 unlocked races the likes are those
  // that entry 2 requires. It must be at least 1.
  progress.resources->value.Set("LIKE", RaceModule::Instance()->GetRace(unlockedRaces - 1).likesRequirement);
  progress.victoryRoadPlayerProgress->value.Reset();
  GadgetProgressModule::instance()->gadgetProgressions->value.Reset();
  const auto bots = ResLoad::instance->difficultyConfig->GetClamped(progress.GetRaceIndexInVictoryRoad(false));
  auto& stats = progress.stats->value;
  // The middle of the bots' range of power, shared out evenly over three stats: a range from 30 to
  // 60 has its middle at 45, which gives 15 each.
  stats.run = stats.climb = stats.wallRun = (bots.minPower + bots.maxPower) / 2 / 3;
}

void giveGadget(const char* id) {
  GadgetProgressModule& gadgets = *GadgetProgressModule::instance();
  const Rarity rarity = gadgets.gadgetConfigAsset->Get(id).rarity;
  gadgets.AddLevel(id, gadgets.gadgetLevelUpCostConfigAsset->GetStartingLevel(rarity));
}

}  // namespace

void RaceDirector::skipTheIntroduction() {
  SettingsFile::take(R"({"features": {"showTutorial": false, "SplashScreenExtraTime": 0}})");
}

// The condition is tested before the first frame, so one that already holds costs none. The time
// is looked at only after the condition has failed, so one that comes true in the last frame still
// counts.
bool RaceDirector::until(const std::function<bool()>& condition) {
  for (const double end = engine::Time::unscaledTime() + 60; !condition(); nextFrame())
    if (engine::Time::unscaledTime() > end) return false;
  return true;
}

bool RaceDirector::reachResult() {
  return until([] { return menuShows(GUIPANEL::UiCanvas_RaceFinished); });
}

// A finished run is followed to its result, and an unfinished one is given up through the pause
// menu. Without a level there is nothing to leave, and only the wait for a menu remains.
bool RaceDirector::goHome() {
  if (!Main::instance) dropWinnings();
  const engine::Ref<LevelController> level = LevelController::instance;
  if (level && level->runEndedCalled) {
    if (!reachResult()) return false;
  } else if (level) {
    level->MainCharacterController_->StopAutopilot();
    press(ID::Button_ShowPauseMenu);
    if (!until([] { return isOpen(GUIPANEL::UiCanvas_PauseMenu); })) return false;
    press(ID::Button_GiveUp);
  }
  // The age question is answered inside the condition, because it may come up in any frame of the
  // wait.
  const auto isInMenu = [] {
    answerAgeQuestion();
    return menuShows(GUIPANEL::UiCanvas_Home) || menuShows(GUIPANEL::UiCanvas_RaceFinished);
  };
  if (!until(isInMenu)) return false;
  if (isOpen(GUIPANEL::UiCanvas_RaceFinished)) {
    RaceModule::Instance()->SetLikesCurrent(0);
    press(ID::Button_RaceFinished_EndRun);
  }
  return until([] { return menuShows(GUIPANEL::UiCanvas_Home) && !isOpen(GUIPANEL::UiCanvas_RaceFinished); });
}

bool RaceDirector::start(const Round& round) {
  // Only the result screen of the round before, in the same race, lets a round follow without the
  // way home. start() sets roundsPassed to one less than the round, so round 2 looks for the 0
  // that round 1 left, and round 3 for a 1. Round 1 would need -1 and goes home.
  const bool goesOn = menuShows(GUIPANEL::UiCanvas_RaceFinished) &&
                      RaceModule::Instance()->roundsPassed == round.round - 2 &&
                      RaceModule::Instance()->RaceIndex() == round.race - 1;
  if (!goesOn && !goHome()) return false;
  RaceModule& race = *RaceModule::Instance();
  passLessons();
  setProgress(std::max(round.race, round.unlocked));
  // Has to follow setProgress(), which overwrites the stats with those of a middling bot.
  if (round.stats) {
    auto& stats = PlayerProgressModule::instance()->stats->value;
    stats.run = stats.climb = stats.wallRun = *round.stats;
  }
  race.SetRaceIndex(round.race - 1);
  // Seeded after the way home and right before the press, so that random numbers drawn on the way
  // do not shift what the seed yields.
  seedChance(round.seed);
  press(goesOn ? ID::Button_RaceFinished_NextRound : ID::Button_GoToRace);
  race.SetRoundsPassed(round.round - 1);
  // Comes last, because a player who owns a gadget is first asked to choose one.
  if (round.gadget) giveGadget(round.gadget);
  return until([] { return LevelController::instance && LevelController::instance->updateMultiplayerController; });
}

bool RaceDirector::startFreeRun(std::uint32_t seed) {
  if (!goHome()) return false;
  passLessons();
  setProgress(1);
  seedChance(seed);
  Main::instance->RandomGenerator = engine::MersenneTwister(seed);  // chooses the site
  press(ID::Button_Menu_FreeRun);
  return until([] { return LevelController::instance && LevelController::instance->InitializeDone(); });
}

void RaceDirector::seedChance(std::uint32_t seed) {
  engine::Random::seed(seed);
  Main::instance->LevelGenerationSeed = seed;
}

engine::Ref<BasicRunnerController> RaceDirector::player() {
  const engine::Ref<LevelController> level = LevelController::instance;
  return level && level->MainCharacterController_ ? level->MainCharacterController_->BasicRunner : nullptr;
}

void RaceDirector::startAutopilot() { player()->MainController->StartAutopilot(); }

void RaceDirector::startAutopilotWithoutBoost(std::int32_t skill) {
  startAutopilot();
  AutopilotController& driver = *player()->getComponent<AutopilotController>();
  driver.skill = skill;
  driver.nextBoost = LevelController::infinity;
}

void RaceDirector::swipeAtRandom(engine::MersenneTwister& chance) {
  constexpr engine::Vector2 swipes[] = {{-1000, 0}, {1000, 0}, {0, 1000}, {0, -1000}};
  // The limit grows with the length of the frame, which keeps the rate the same. At 1/60 s it is
  // 50, so 50 of 1000 draws pass: one frame in 20, or three swipes a second.
  if (chance.next() % 1000 >= 3000 * engine::Time::frameTime()) return;
  const engine::Vector2 swipe = swipes[chance.next() % std::size(swipes)];
  player()->MainController->HandleSwipeInput(swipe.x, swipe.y);
}

void RaceDirector::letAllPass() {
  const LevelController& level = *LevelController::instance;
  const float finishBlockZ = level.finishBlockPosition.z;  // 0 until the player is there
  const auto& bots = level.multiplayerController->autopilotControllers;
  // Written anew each time, so the player is released by the first call after the last bot has
  // finished. With the block at 800 he is halted once he is past 815. Without bots all_of is true,
  // and he is not halted.
  player()->isHaltAllMovement =
      finishBlockZ > 0 && player()->Position().z > finishBlockZ + 15 &&
      !std::ranges::all_of(bots, [](const auto& bot) { return bot->basicRunner->goalReached; });
}
