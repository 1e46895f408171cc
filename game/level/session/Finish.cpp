// The end of a race behind the finish line: the runners stop, the remaining bots are moved there, and the level ends.

#include "engine/animation/Animator.hpp"
#include "engine/scene/SceneObject.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/opponents/bots/AutopilotController.hpp"
#include "game/opponents/race/MultiplayerController.hpp"
#include "game/opponents/race/RacesAsset.hpp"
#include "game/presentation/cameras/SmartFollower.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/skills/GadgetSystem.hpp"
#include "game/runner/skills/PlayerSkills.hpp"
#include "game/ui/menus/UIController.hpp"
#include "game/ui/race/UiCanvas_GamePlay.hpp"
#include "game/util/Tools.hpp"

#include <optional>

namespace {

// The player also slows down while sliding.
bool canSlowDown(const BasicRunnerController& runner) {
  return runner.IsIn(MOVEMENTSTATE::Running) || (runner.IsPlayerController && runner.IsIn(MOVEMENTSTATE::Sliding));
}

// Slows the runner down over `seconds`. With `instant`, only waits until the runner is on the ground.
engine::Routine runOut(engine::Ref<BasicRunnerController> runner, float seconds, bool instant) {
  // Limits the wait for a runner that does not get back to the ground, so that the finish sequence
  // still goes on.
  constexpr float mostSeconds = 4;
  if (runner->IsIn(MOVEMENTSTATE::Lifting)) runner->RequestSlide();
  // Infinity counts as fully slowed down, so an instant run-out ends at the first check that finds
  // the runner on the ground and never changes `SpeedBoostModifier`.
  float slowed = instant ? LevelController::infinity : 0;
  bool ran = runner->IsIn(MOVEMENTSTATE::Running);
  for (float waited = 0; waited <= mostSeconds; waited += MainBase::deltaTime) {
    // This check must stay ahead of the division below. The runner with index 0 gets `seconds` =
    // 0, and for it the loop ends here before anything is divided by 0.
    if (slowed >= seconds && (canSlowDown(*runner) || runner->IsIn(MOVEMENTSTATE::BounceLand))) break;
    const bool runs = runner->IsIn(MOVEMENTSTATE::Running);
    // Set only when the runner comes back to running from another state, for instance after a
    // landing or a slide.
    if (runs && !ran && !instant) runner->GetAnimator()->setBool(MovementController::FinishId, true);
    ran = runs;
    if (canSlowDown(*runner)) {
      // With `seconds` = 1, the modifier is 0.75 after a quarter of a second of slowing down. Time
      // in the air counts towards `waited` but not towards `slowed`. The last value written is
      // still above 0, so the callers stop the runner themselves.
      runner->SpeedBoostModifier = 1 - slowed / seconds;
      slowed += MainBase::deltaTime;
    }
    co_await engine::nextFrame;
  }
}

engine::Routine AnimatingFinishSequence(const LevelController& level) {
  const engine::Ref<BasicRunnerController> runner = level.MainCharacterController_->BasicRunner;
  // Read before `runOut`, which waits for the state to change. Afterwards it would no longer show
  // how the runner crossed the line.
  const bool instant = !canSlowDown(*runner);
  co_await runOut(runner, 1, instant);
  runner->ControlState = CONTROLSTATE::NoControl;
  runner->isHaltAllMovement = true;
  if (instant) runner->SetResumingState(MovementController::FinishInstantId);
  co_await engine::seconds(level.endDelay1);
  SmartFollower::SetSetting(FollowerSettingType::EndOverView_2, true, true);
  co_await engine::seconds(level.endDelay2);
}

// The number of runners in each lane behind the finish line. The player's lane counts as full.
class FinishLanes {
public:
  // Filling the player's lane up to the limit keeps `take` from handing it out, so no bot is put
  // into the player's lane.
  FinishLanes(std::int32_t laneCount, std::int32_t playerLane) : runners(laneCount), playerLane(playerLane) {
    for (int i = 0; i < mostRunners; ++i) add(playerLane);
  }

  void add(std::int32_t lane) {
    // Lanes are numbered around 0, and `pad` shifts them to indices. With 5 lanes, `pad` is 2 and
    // lanes -2 to 2 become indices 0 to 4. A lane outside that range is ignored.
    if (exists(lane)) ++runners[lane + pad()];
  }

  // Takes a place in a lane near the player. Returns nullopt if all lanes are full.
  std::optional<std::int32_t> take() {
    for (std::int32_t distance = 1; distance < pad(); ++distance) {
      const std::int32_t offset = Tools::RandomBoolean() ? -distance : distance;
      if (!exists(playerLane + offset)) continue;
      for (const std::int32_t lane : {playerLane + offset, playerLane - offset}) {
        if (!exists(lane) || runners[lane + pad()] >= mostRunners) continue;
        add(lane);
        return lane;
      }
    }
    return std::nullopt;
  }

private:
  static constexpr int mostRunners = 2;
  std::int32_t pad() const { return static_cast<std::int32_t>(runners.size() / 2); }
  bool exists(std::int32_t lane) const { return lane + pad() >= 0 && lane + pad() < std::ssize(runners); }

  std::vector<int> runners;
  const std::int32_t playerLane;
};

// Moves the remaining bots one after the other to the start of the finish block, so that the player need not wait for
// the last one.
engine::Routine SequencePickupBotToFinishBlock(const LevelController& level) {
  // A copy, so that shuffling and erasing leave the controller's own list and its order alone.
  std::vector<engine::Ref<AutopilotController>> bots = level.multiplayerController->autopilotControllers;
  Main::Shuffle(bots);
  FinishLanes lanes(level.CurrentLaneCount, level.MainCharacterController_->BasicRunner->CurrentLane);
  // Bots that are already finished take up places, so they must be counted before they are erased
  // from the list below.
  for (const engine::Ref<AutopilotController> bot : bots)
    if (bot->Finished) lanes.add(bot->basicRunner->CurrentLane);
  std::erase_if(bots, [](engine::Ref<AutopilotController> bot) { return bot->Finished; });

  const RangedFloat interval = ResLoad::instance->GeneralConfigs->multiplayerSettings.botTeleToFinishBlockInterval;
  float wait = engine::Random::range(0.1f, 2.0f);
  for (const engine::Ref<AutopilotController> bot : bots) {
    co_await engine::seconds(wait);
    // The first wait is drawn from a fixed range, and the later ones from the configured interval.
    wait = interval.GetRandomValue();
    const float arrivalZ = level.finishBlockPosition.z + 3;
    const float z = bot->transform().position().z;
    // Checked after the wait, because the bot keeps running in the meantime. A bot between the
    // arrival point and the player is left to run in by itself: with arrival at 1003 and the
    // player at 1020, a bot at 1010 stays, and one at 900 is moved.
    if (bot->Finished || (z >= arrivalZ && z < level.playerPosition().z)) continue;
    const std::optional<std::int32_t> lane = lanes.take();
    // Without a free lane the bot keeps its `CurrentLane` and is placed at the x position of lane
    // 0.
    if (lane) bot->basicRunner->CurrentLane = *lane;
    bot->Teleport({LevelController::GetLaneXPos(lane.value_or(0), 1), 0, arrivalZ});
  }
}

void leaveLevel() {
  RuntimeStatistics& run = *Main::instance->RuntimeStatisticsValues;
  // With 3 locations, a qualified player goes on from index 0 or 1, while index 2 is the last and
  // leads to the results. The first argument of `loadMenu` is an enum value as text: a play mode
  // for `Game`, a panel for `MainMenu`.
  if (run.multiplayerQualified && run.multiplayerLocationIndex + 1 < std::ssize(ResLoad::instance->races->Locations)) {
    run.ClearCurrentMultiplayerStatistics(false);
    ++run.multiplayerLocationIndex;
    return Main::instance->loadMenu(std::to_string(engine::toInt(PLAYMODE::multiplayer)), GAMESTATE::Game);
  }
  UIController::instance->SetGameplayItemsVisibility(false);
  run.multiplayerStartedFromPanel = GUIPANEL::UiCanvas_Home;
  Main::instance->loadMenu(std::to_string(engine::toInt(GUIPANEL::UiCanvas_RaceFinished)), GAMESTATE::MainMenu);
}

}  // namespace

// Brings one runner to a stop and into its idle animation. A runner with an `AutopilotController`
// also has its boost ended first and its autopilot ended after the run-out.
engine::Routine LevelController::PlayCharacterFinishSequence(engine::Ref<MovementController> controller) {
  constexpr float secondsPerIndex = 0.175f;  // makes the runners stop at different places
  constexpr float secondsToFidget = 1.5f;
  const engine::Ref<MainCharacterController> brain = controller->MainController;
  const engine::Ref<BasicRunnerController> runner = brain->BasicRunner;
  const engine::Ref<AutopilotController> driver = runner->getComponent<AutopilotController>();
  // Must be read before `SetY` and `runOut`, since both act on the runner whose state it records.
  const bool instant = !canSlowDown(*runner);
  runner->SetY(0);
  if (driver) {
    driver->StopBoosting();
    driver->Finishsing = true;
  }
  // A higher index means a longer run-out: index 4 slows down over 0.7 seconds, index 1 over
  // 0.175.
  co_await runOut(runner, static_cast<float>(runner->characterIndex) * secondsPerIndex, instant);

  runner->SpeedBoostModifier = 0;
  if (driver) driver->RunEnd();
  if (instant) {
    runner->SetResumingState(MovementController::FinishInstantId);
    runner->GetAnimator()->setBool(MovementController::FinishId, true);
  }
  runner->GetAnimator()->setTrigger(MovementController::IdleId);
  if (brain->Shadow) brain->Shadow->transform().setPosition(runner->Position());
  if (brain->gadgetSystem) brain->gadgetSystem->DeactivateVFX();
  co_await engine::seconds(secondsToFidget);
  runner->PlayFidget();
}

// Takes the input away, closes the race systems and plays the ending. The skills are cleared
// before their component is destroyed.
engine::Routine LevelController::MultiplayerFinishSequence() {
  CONTROLSTATE& control = MainCharacterController_->BasicRunner->ControlState;
  control = Tools::flagClear(control, CONTROLSTATE::InputControl);
  multiplayerController->RunEnded();
  if (playerSkills) playerSkills->ClearSkills();
  if (gameplayCanvas) gameplayCanvas->RemovePowerUp();
  engine::destroy(playerSkills);
  RunGoalReached = true;

  // Started without waiting for it, so the bots are moved while the player's own sequence plays.
  // `leaveLevel` depends only on the player's sequence, even if some bots are still waiting for
  // their turn.
  startRoutine(SequencePickupBotToFinishBlock(*this));
  co_await AnimatingFinishSequence(*this);
  leaveLevel();
}
