/*
 * Follows the opponents of a round, counts those ahead of the player, and turns the count into
 * placement, banners and the stored result. Each frame, `UpdateManual` takes one of two paths,
 * `watchBots` or `advanceGhosts`, and then updates visibility. `opponentsAlive` links the parts:
 * it limits how many opponents are shown, selects banners and decides the result, so it must be
 * set before the first frame. Once `RunEnded` has set `runEnded`, the updates go on, but the
 * counts stay frozen. `CheckQualification` sets `multiplayerQualified`, which `RunEnded` reads, so
 * it has to come first for a qualified result.
 */
#include "game/opponents/race/MultiplayerController.hpp"

#include "engine/graphics/SkinnedMeshRenderer.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/config/Settings.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/opponents/bots/AutopilotController.hpp"
#include "game/opponents/ghosts/GhostPlaybackController.hpp"
#include "game/opponents/race/RaceRankingHandling.hpp"
#include "game/presentation/cameras/SmartFollower.hpp"
#include "game/presentation/characters/CharacterRenderer.hpp"
#include "game/presentation/world/Background.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/skills/EnergyController.hpp"
#include "game/ui/menus/UIController.hpp"
#include "game/ui/race/UiCanvas_GamePlay.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/text/TextIds.hpp"
#include "game/util/collections/ListExtensions.hpp"
#include "game/util/gameplay/GameUtil.hpp"

#include <algorithm>

static constexpr float cameraBehindPlayer = 10;  // metres, approximate

static const auto& raceTuning() { return ResLoad::instance->GeneralConfigs->multiplayerSettings; }
static RuntimeStatistics& runRecord() { return *Main::instance->RuntimeStatisticsValues; }
static engine::Transform& playersPlace() { return LevelController::instance->MainCharacterController_->transform(); }

MultiplayerController::MultiplayerController(std::int32_t qualifierId_, std::int32_t arenaId_)
    : qualifierId(qualifierId_),
      arenaId(arenaId_),
      placements(3),
      deltaNeededToDeadGhostToChangePosition(raceTuning().deltaNeededToDeadGhostToChangePosition) {}

// --- frame update

// Makes opponents transparent that stand between the camera and the player's hero.
static void keepHeroInSight(const std::vector<engine::Ref<engine::SceneObject>>& opponents) {
  constexpr engine::Vector3 chest{0, 1, 0};
  constexpr float faintest = 0.25f;
  constexpr float hides = 0.9f, clear = 1.6f;  // metres from the line of sight: fully in the way, and not in the way
  if (!SmartFollower::instance) return;
  const engine::Vector3 hero = playersPlace().position() + chest;
  const engine::Vector3 toCamera = (SmartFollower::instance->transform().position() - hero).normalized();
  for (const auto& opponent : opponents) {
    const auto body = opponent ? opponent->getComponent<MabbetRozadev::CharacterController>() : nullptr;
    const auto renderer = body ? body->characterRenderer : nullptr;
    if (!renderer || !renderer->myRenderer->activeAndEnabled()) continue;
    const engine::Vector3 fromHero = renderer->transform().position() + chest - hero;
    // Splits the offset from the hero into a part along the line of sight and the distance beside
    // it.
    const float before = fromHero.dot(toCamera), beside = (fromHero - toCamera * before).length();
    // Opponents on the far side of the hero get 0. One that stands 3 m towards the camera and 1.25
    // m beside the line gets 1 * 0.35 / 0.7 = 0.5, hence an opacity of 0.625.
    const float inTheWay = engine::clamp01(before / 0.3f) * engine::clamp01((clear - beside) / (clear - hides));
    // Also set when nothing is in the way, which makes an opponent opaque again after it has moved
    // aside.
    renderer->setOpacity(engine::lerp(1, faintest, inTheWay));
  }
}

// Also called after the player has reached the finish line, because the opponents continue to run.
void MultiplayerController::UpdateManual() {
  constexpr double secondsBetweenVisibilityPasses = 5;
  LevelController& level = *LevelController::instance;
  const float playerZ = playersPlace().position().z;
  // Starts at the player in each frame; `watchBots` then lowers it to the slowest bot, so this
  // must come first.
  if (!runEnded) level.smallestCharacterPosZ = playerZ;
  const std::int32_t ahead = usingBots ? watchBots(playerZ) : advanceGhosts(playerZ);
  if (!runEnded) {
    aheadPlayer = ahead;
    if (level.gameplayCanvas) level.gameplayCanvas->UpdateRacePosText(aheadPlayer);
  }
  if (engine::Time::unscaledTime() - timeLastCheckShowOpponents > secondsBetweenVisibilityPasses)
    ShowClosestMultiplayerCharacters(raceTuning().maxVisibleCharacters);
  keepHeroInSight(characterSceneObjects);
}

std::int32_t MultiplayerController::CurrentPlacement() const {
  const std::int32_t arrivedAs = LevelController::instance->raceRanking->GetPlayerRanking();
  // An arrival rank of 0 means that the player is still running. Then two opponents ahead give
  // placement 3.
  return arrivedAs > 0 ? arrivedAs : aheadPlayer + 1;
}

std::int32_t MultiplayerController::watchBots(float playerZ) {
  float& slowestZ = LevelController::instance->smallestCharacterPosZ;
  std::int32_t ahead = 0;
  for (const auto& bot : autopilotControllers) {
    if (!bot) continue;
    const float z = bot->transform().position().z;
    if (!runEnded) slowestZ = std::min(slowestZ, z);
    // A tie does not count as ahead.
    ahead += z > playerZ;
    if (const auto renderer = bot->basicRunner->MainController->characterRenderer)
      renderer->UpdateLod(z - playerZ + cameraBehindPlayer);
  }
  return ahead;
}

std::int32_t MultiplayerController::advanceGhosts(float playerZ) {
  // The name is found by position, so `characterSceneObjects` and `opponentNames` must keep the
  // same order.
  const auto nameOf = [this](const GhostPlaybackController& ghost) {
    const auto number = std::ranges::find(characterSceneObjects, &ghost.object()) - characterSceneObjects.begin();
    return IndexSafeHelper::NullAndIndexSafeGet(Main::instance->opponentNames, static_cast<std::int32_t>(number));
  };
  const float cameraZ = playerZ - cameraBehindPlayer;
  hideGhostPositionNearZ = playerZ - 20;
  hideGhostPositionFarZ = LevelController::instance->levelBackground->transform().position().z - 10;
  // Refilled in each frame, which spreads the cost of switching many ghosts over several frames.
  hideBudgetPerFrame = 5;
  showBudgetPerFrame = 3;

  std::int32_t ahead = 0;
  // Runs backwards, so erasing an entry only shifts ghosts that have already been handled.
  for (auto i = std::ssize(playbackControllers) - 1; i >= 0; --i) {
    // A copy, not a reference, because the entry may be erased below while the ghost is still
    // needed.
    const engine::Ref<GhostPlaybackController> ghost = playbackControllers[i];
    ghost->UpdateManual(MainBase::deltaTime, cameraZ);
    if (ghost->isPlaying) {
      ahead += ghost->position.z > playerZ;
      CheckShowGhost(ghost, false);
    } else {
      playbackControllers.erase(playbackControllers.begin() + i);
      playbackControllersDead.push_back(ghost);
      if (ghost->hasFinished()) LevelController::instance->raceRanking->GoalReached(nameOf(*ghost), false);
      OnMultiplayerOpponentFallen(false);
    }
  }
  for (const auto& ghost : playbackControllersDead) {
    // This includes ghosts that stopped in this frame. A finished ghost stays ahead, while a
    // fallen one needs a lead above the threshold: with a threshold of 5, a lead of 4 no longer
    // counts.
    ahead += ghost->hasFinished() || ghost->transform().position().z - playerZ > deltaNeededToDeadGhostToChangePosition;
    ghost->UpdateDead();
    CheckShowGhost(ghost, true);
    ghost->UpdateCharacterRenderer(cameraZ);
  }
  return ahead;
}

void MultiplayerController::OnMultiplayerOpponentFallen(bool checkWinText) {
  // After the end, `opponentsAlive` must keep the value that the stored result is based on.
  if (runEnded) return;
  --opponentsAlive;
  if (checkWinText) CheckFirstPlaceText(opponentsAlive);
  ShowClosestMultiplayerCharacters(raceTuning().maxVisibleCharacters);
}

// --- visibility

void MultiplayerController::CheckShowGhost(engine::Ref<GhostPlaybackController> ghost, bool allowAnimatorDisable) {
  const float z = ghost->transform().position().z;
  const bool isOutside = z < hideGhostPositionNearZ || z > hideGhostPositionFarZ;
  const bool isPassed = allowAnimatorDisable && z < hideGhostPositionNearZ;
  // A ghost that is refused here keeps its old state and is tried again in the next frame.
  if (ghost->hidden != isOutside) {
    std::int32_t& budget = isOutside ? hideBudgetPerFrame : showBudgetPerFrame;
    // The cooldown is tested first, so a waiting ghost uses up nothing. With a budget of 3, three
    // ghosts pass and the fourth brings it to -1.
    if (LevelController::instance->runDurationMicros >= ghost->hiddenCooldown && --budget >= 0)
      ghost->SetHidden(isOutside, isPassed);
  } else if (isPassed && ghost->hiddenCooldown != std::numeric_limits<std::int32_t>::max()) {
    // For a dead ghost that is already hidden and lies behind the player. Costs no budget, and
    // stops once the cooldown has its maximum.
    ghost->SetHidden(true, true);
  }
}

static void showOpponent(const engine::SceneObject& opponent, bool show) {
  // Being among the nearest does not override `hidden`, so a ghost outside the visible range stays
  // invisible.
  if (const auto ghost = opponent.getComponent<GhostPlaybackController>())
    ghost->EnableVisuals(show && !ghost->hidden);
  else if (const auto bot = opponent.getComponent<MainCharacterController>())
    bot->Visuals->object().setActive(show);
  else
    Log::WriteError("Multiplayer character has no valid Controller");
}

void MultiplayerController::ShowClosestMultiplayerCharacters(std::int32_t amountToShow) {
  timeLastCheckShowOpponents = engine::Time::unscaledTime();
  if (amountToShow >= std::ssize(characterSceneObjects)) return;
  // Sorts a copy, because `nameOf` relies on the order of the original.
  std::vector<engine::Ref<engine::SceneObject>> nearestFirst = characterSceneObjects;
  std::erase(nearestFirst, nullptr);
  std::ranges::stable_sort(nearestFirst, {}, [player = playersPlace().position()](const auto& opponent) {
    return engine::distance(opponent->transform().position(), player);
  });
  // At least one is shown: a limit of 10 with 4 alive gives 4, and with none alive 1.
  std::int32_t left = std::max(std::min(amountToShow, opponentsAlive), 1);
  for (const auto& opponent : nearestFirst) showOpponent(*opponent, left-- > 0);
}

// --- the end

static void queueBanner(Loc::ID text) {
  if (const auto display = LevelController::instance->gameplayCanvas)
    display->RewardQueueItem_MPQualified(Loc::getString(text));
}

static Loc::ID winnersText() {
  return runRecord().IsLastQualifier() ? Loc::ID::txt_champion : Loc::ID::txt_race_winner;
}

void MultiplayerController::CheckFirstPlaceText(std::int32_t opponentsAhead) {
  // `std::exchange` stands last, so the flag is only set when the other conditions allow the text.
  // Later calls then do nothing.
  if (opponentsAhead > 0 || runRecord().multiplayerLapID == 0 || std::exchange(winTextShown, true)) return;
  queueBanner(winnersText());
}

void MultiplayerController::CheckQualification() {
  using enum ResourceNames::EffectTemplates;
  LevelController& level = *LevelController::instance;
  // Without this display the finish sequence is not started either.
  if (!level.energyController->gameplayCanvas) return;
  const engine::Vector3 player = playersPlace().position();
  const bool celebrates = RaceModule::Instance()->IsQualify();
  CheckFirstPlaceText(CurrentPlacement() - 1);
  if (!Settings::instance->features()->saveBotGhostDatas) {
    runRecord().multiplayerQualified = true;
    if (!runRecord().IsLastQualifier()) queueBanner(opponentsAlive <= 0 ? winnersText() : Loc::ID::txt_qualified);
    level.PlayEffect(celebrates ? Effect_Multiplayer_Qualified : Effect_Multiplayer_Fail, player, playersPlace());
  }
  UIController::instance->SetGameplayItemsVisibility(false);
  level.startRoutine(level.MultiplayerFinishSequence());
  if (celebrates) level.PlayGoalSound(true);
  SmartFollower::SetSetting(FollowerSettingType::EnvOverView_1, true, true);
  // Uses only the player's z, so the fireworks do not depend on the lane.
  level.PlayEffect(Effect_Finishline_Fireworks, {0, 0, player.z + 18});
}

void MultiplayerController::RunEnded() {
  using enum RuntimeStatistics::MultiplayerResult;
  // The flag is set before the check for a full list, so that error is logged once at most.
  if (std::exchange(runEnded, true)) return;
  RuntimeStatistics& record = runRecord();
  if (record.multiplayerLocationIndex >= record.multiplayerResults.size())
    return Log::WriteError("MultiplayerPlacements full");
  record.multiplayerPlacements.push_back(static_cast<std::uint8_t>(opponentsAlive + 1));
  auto& result = record.multiplayerResults[record.multiplayerLocationIndex];
  // In the last qualifier, up to 2 opponents alive still mean `podium`, which matches a stored
  // placement of 3 or better.
  if (record.IsLastQualifier())
    result = opponentsAlive <= 2 ? podium : lose;
  else
    result = opponentsAlive <= 0 ? win : record.multiplayerQualified ? qualified : lose;
}
