// The start-up, from the loaded scene to the running player.

#include "engine/animation/Animator.hpp"
#include "engine/content/Preferences.hpp"
#include "engine/graphics/CameraBrain.hpp"
#include "engine/graphics/ParticleSystem.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/config/Settings.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/LoadingScreenBase.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RenderTimeCollector.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/input/InputHandler.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/framework/resources/ResourceJobs.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/blocks/BlockPromise.hpp"
#include "game/level/effects/EmojiParticleInfo.hpp"
#include "game/level/meshes/MeshCombinerOlvex.hpp"
#include "game/level/track/GenerationJobs.hpp"
#include "game/level/track/SiteExtraAssets.hpp"
#include "game/level/track/SiteTemplate.hpp"
#include "game/level/track/ThemeInfoAsset.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/opponents/ghosts/GhostDataRecorder.hpp"
#include "game/opponents/ghosts/GhostPlaybackController.hpp"
#include "game/opponents/ghosts/Multiplayer.hpp"
#include "game/opponents/race/MultiplayerController.hpp"
#include "game/opponents/race/RaceRankingHandling.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/persistence/tables/AccountData.hpp"
#include "game/presentation/audio/AudioHandler.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/presentation/cameras/CameraController.hpp"
#include "game/presentation/cameras/SmartFollower.hpp"
#include "game/presentation/characters/CharacterRenderer.hpp"
#include "game/presentation/world/Background.hpp"
#include "game/presentation/world/CurveController.hpp"
#include "game/presentation/world/LightValueLerpBase.hpp"
#include "game/presentation/world/ViewPoint.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/paths/PathSliceBuilder.hpp"
#include "game/runner/skills/EnergyController.hpp"
#include "game/ui/menus/MainMenuCamera.hpp"
#include "game/ui/race/UiCanvas_MultiplayerLobby.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "game/util/scene/AnimatorExtensions.hpp"

namespace {

using Milestone = LevelInitializeState;
using LobbyStatus = UiCanvas_MultiplayerLobby::LoadingStatus;
using engine::nextFrame;

// The wait counts real seconds because the time scale is still 0 when runIn starts this routine. A
// scaled wait would not end before letTimeGo.
engine::Routine ActivateMiddleCameraDelayed(float delay) {
  co_await engine::realSeconds(delay);
  CameraController::instance->MoveCameraToLane(0, LevelController::instance->MainCharacterController_);
}

// The steps of `LevelController::Initialize`. The time scale is 0 until the last step.
class LevelStartUp {
public:
  // isTestSite reads the member site, not the moved-from parameter, so site must stay declared
  // before it. It records whether a site was passed in, which can't be told later because takeSite
  // fills an empty site.
  LevelStartUp(LevelController& level, engine::Asset<SiteTemplate> testSite)
      : level(level),
        site(std::move(testSite)),
        isTestSite(site) {}

  // Each awaited step finishes before the next begins, and later steps rely on earlier results.
  // initPlayerInstance sets the controller that player() dereferences, takeSite sets the ground
  // height used to place the player and the blocks, and prepareTrack supplies the block template
  // and the mesh combiner that buildFirstBlocks needs.
  engine::Routine all() {
    reach(Milestone::Started);
    Main::SetTimescale(0, false);
    co_await nextFrame;
    initPlayerInstance();
    co_await preparePlayer();
    co_await prepareScene();
    co_await takeSite();
    co_await takeRunners();
    co_await prepareTrack();
    co_await buildFirstBlocks();
    co_await enterTrack();
    beginRun();
    co_await cleanUp();
  }

private:
  static constexpr std::uint8_t stream = LevelController::RANDOMGENS::Default;
  static constexpr float gridStartZ = -20;  // z at which the track of a race begins, behind the start grid
  static constexpr std::int32_t spotsPerCycle = Multiplayer::MULTIPLAYER_SPOTS_PER_CYCLE;

  // Milestones should rise along the start-up, because SetInitializeState restarts the stuck-input
  // count only for a value above the last one.
  void reach(std::int32_t milestone) const { level.SetInitializeState(milestone); }
  MainCharacterController& player() const { return *level.MainCharacterController_; }
  static CameraController& cameras() { return *CameraController::instance; }
  static const GeneralConfigsAsset& tuning() { return *ResLoad::instance->GeneralConfigs; }

  // With the pause menu open the time scale is left as it is, so the level does not start moving
  // behind the menu.
  static void letTimeGo() {
    if (!GUIPanels::instance->isPanelActive(GUIPANEL::UiCanvas_PauseMenu)) Main::SetTimescale(1, false);
  }

  static void tellLobby(LobbyStatus status) {
    if (const auto lobby = GUIPanels::instance->GetInstance<UiCanvas_MultiplayerLobby>())
      lobby->UpdateLoadingStatus(status);
  }

  // Sets the time mode and a trigger for the animators of the body and the cape.
  void animate(engine::AnimatorTime time, std::int32_t trigger) const {
    for (const engine::Ref<engine::Animator> animator : {player().MyAnimator, player().CapeAnimator}) {
      if (!animator) continue;
      animator->setUpdateMode(time);
      animator->setTrigger(trigger);
    }
  }

  // --- the player

  void initPlayerInstance() const {
    reach(Milestone::InstantiatingCharacter);
    // A player left over from the menu is reused. Otherwise InstantiatePlayer has to fill
    // Gval::playerTransform, because it is read and dereferenced right after.
    if (!Gval::playerTransform)
      LevelController::InstantiatePlayer(Character::None, AccessoryType::None, true, CharacterType::Player);
    const engine::Ref<engine::Transform> body = Gval::playerTransform;
    level.MainCharacterController_ = body->getComponent<MainCharacterController>();
    player().SetStat();  // the hero of the menu may be older than the player's last stats
    AudioHandler::Instance->FollowTarget = body;
    level.raceRanking->AddCharacter(level.MainCharacterController_);
    cameras().RunningCamera->targetTransform = body;
    LevelController::attachShadow(player());
    reach(Milestone::CharacterInstantiated);
  }

  engine::Routine preparePlayer() {
    reach(40);
    level.levelBackground->object().setActive(true);
    level.BackgroundFollow();
    AnimatorExtensions::ResetAllTriggers(player().MyAnimator);
    reach(50);
    // Only a teleport outside a race waits for the gameplay canvas. An unknown start type is
    // logged and the start-up goes on; enterTrack then just lifts the black canvas.
    if (run.levelStartType == LevelStartType::TeleportToTargetSite) {
      while (!isRace && !level.energyController->gameplayCanvas) co_await nextFrame;
    } else if (run.levelStartType != LevelStartType::RotateCameraAndRunToTargetSite) {
      Log::WriteError("Unhandled levelStartType " + engine::nameOf(run.levelStartType));
    }
    // The lobby covers the level, so the jobs may use more time per frame.
    if (isRace) {
      level.maxTimeForJobs = 0.02666667f;
      level.timeForJobsMultiplier = 0.8f;
    }
    reach(80);
    BasicRunnerController& runner = *player().BasicRunner;
    // Must be set before prepareScene, which reads the curve settings through ActiveController.
    player().ActiveController = &runner;
    if (!runner.rotoTransform) runner.rotoTransform = LevelController::InstantiateRotoNPC();
  }

  // --- the scene

  engine::Routine prepareScene() {
    reach(100);
    cameras().spaceBackground->setActive(false);
    // With the time scale at 0, a camera brain that follows it could not finish a blend, and
    // waitForCamera would run into its time limit. beginRun switches this back.
    cameras().cameraBrain->setIgnoreTimeScale(true);
    reach(200);
    co_await nextFrame;
    level.curveController->ChangeCurveSettings(&player().ActiveController->GetCurveSettings());
    level.curveController->CurveStrength = 1;
    level.AwakeDelayed();
    co_await nextFrame;
  }

  engine::Routine takeSite() {
    reach(300);
    RenderTimeCollector& frameRates = *RenderTimeCollector::instance;
    // The infinite delay stays for the whole start-up, so that its uneven frames are not measured.
    // cleanUp replaces it when the heavy work is over.
    frameRates.startDelay = LevelController::infinity;
    frameRates.reset(true, true);
    frameRates.snapshotsToCapture = 60;
    level.averageFpsString.reserve(1000);

    if (!site) site = LevelController::GetSiteTemplate(run.levelStartingSite);
    level.ChangeFogSiteTemplate(site, Site::None);
    level.CurrentGroundY = site->startingHeight * LevelController::LayerHeight;
    level.SetCameraMaxY(level.CurrentGroundY + site->cameraMaxHeight);
    // Awaited here because takeRunners looks at the terrain material in siteExtraAssets.
    if (site->loadExtraAssets) co_await site->LoadExtraAssets();
    // A first value only: queueFirstBlocks replaces it with the lane count of the blocks that are
    // really placed. Without a starting block the old count stays.
    if (const BlockTemplate* const start = site->GetSiteStartingBlock(0)) level.CurrentLaneCount = start->LaneCount;
  }

  // --- the runners

  engine::Routine takeRunners() {
    reach(305);
    // A reused player may still hold the recorder of an earlier run. A race sets a new one in
    // putPlayerOnGrid; a free run keeps both pointers null.
    player().ghostDataRecorder = player().BasicRunner->ghostDataRecorder = nullptr;
    // This is a static value that outlives the level, so both modes have to set it. Otherwise a
    // free run after a race would keep 42.
    MovingObject::MaxMovementPerFrame = isRace ? 42 : 5;
    allowSites();
    if (!isRace) co_return;

    // The value is limited because a server may send any number, and the whole distance is built before the start.
    const std::int32_t opponents = std::min(tuning().multiplayerSettings.qualifierOpponentCount, spotsPerCycle);
    // Adds up to 200 to the default in proportion to the filled spots: half of spotsPerCycle adds
    // 100, a full cycle adds 200. The cast comes first so that the division keeps its fraction.
    level.MinimumDistanceAvailable =
        static_cast<float>(opponents) * 200 / spotsPerCycle + LevelController::MinimumDistanceAvailableDefault;
    const std::int32_t place = LevelController::RandomInt(0, 3, stream);
    // Has to come before putPlayerOnGrid and the MultiplayerController, because both take the race
    // id that it stores in run.
    countAttempt();
    // A place below spotsPerCycle stays in cycle 0 with the spot equal to the place. Higher places
    // wrap around into the next cycle.
    putPlayerOnGrid(place % spotsPerCycle, place / spotsPerCycle);

    reach(310);
    PathSliceBuilder::Instance->MaxDistanceAfterTarget = LevelController::infinity;
    level.multiplayerController =
        std::make_shared<MultiplayerController>(run.multiplayerLocationIndex + 1, run.multiplayerRaceId);
    if (opponents >= 1) co_await level.multiplayerController->SpawnMultiplayerCharacters();
    if (site->siteExtraAssets) {
      level.rememberTerrain(site->siteExtraAssets->terrainMaterial);
      co_await MultiplayerController::CheckTerrainTexture(site->siteExtraAssets->terrainMaterial);
    }
  }

  // A race allows the sites whose flags include multiplayer, whatever the player has unlocked; a
  // free run allows the unlocked ones. Index 0 and COUNT are left out. Flags are only added here,
  // and an unhandled mode adds none.
  void allowSites() const {
    if (!isRace && level.playMode() != PLAYMODE::free_run) return Log::WriteError("Unhandled game mode");
    for (std::uint8_t i = 1; i < engine::toInt(Site::COUNT); ++i) {
      const SiteGameModeFlags modes = ResLoad::instance->themeInfoAsset->info(Site{i}).SiteGameModes;
      if (isRace ? Gval::isGameModeAvailableOnSite(modes, SiteGameModeFlags::Multiplayer)
                 : DataHandler::instance->IsSiteUnlocked(Site{i}))
        level.unlockedSitesFlag = Tools::flagSet(level.unlockedSitesFlag, Tools::intToFlag(i));
    }
  }

  void countAttempt() const {
    // A location beyond the list gets race id 0 without asking RaceModule. Known locations count
    // from 1, so a race index of 4 becomes id 5.
    const bool knownLocation = run.multiplayerLocationIndex < ResLoad::instance->races->Locations.size();
    run.multiplayerRaceId = static_cast<std::int16_t>(knownLocation ? RaceModule::Instance()->RaceIndex() + 1 : 0);
    // Each pair of location and race has its own counter: location 2 with race 5 uses
    // "Attempt_2_5".
    const std::string key =
        "Attempt_" + std::to_string(run.multiplayerLocationIndex) + "_" + std::to_string(run.multiplayerRaceId);
    // The sum is made in 64 bits because adding 1 to the largest 32-bit value would be undefined.
    // The cast back then wraps around.
    level.levelAttempt = static_cast<std::int32_t>(std::int64_t{engine::Preferences::getInt(key)} + 1);
    engine::Preferences::setInt(key, level.levelAttempt);
  }

  void putPlayerOnGrid(std::int32_t spot, std::int32_t cycle) const {
    Quennet::GhostData::MetaData header;
    header.multiplayerRaceId = run.multiplayerRaceId;
    header.locationId = static_cast<std::uint8_t>(run.multiplayerLocationIndex + 1);
    header.spot = static_cast<std::int16_t>(spot);
    header.characterId = engine::toInt(player().currentCharacter);
    header.playerId = MainBase::account->accountId;
    const auto recorder = std::make_shared<GhostDataRecorder>(header, cycle);
    // The player and the runner share one recorder, so both have to be changed together, as
    // takeRunners does when it clears them.
    player().ghostDataRecorder = player().BasicRunner->ghostDataRecorder = recorder;
    recorder->transform = &player().transform();
    if (Settings::instance->features()->ghostLocalPlaybackTest) recorder->timestampOffset = 0;
    if (player().characterRenderer)
      LevelController::FillCustomizationChoices(*recorder, player().characterRenderer->rendererAsset);

    // The grid place comes from the same function that the ghosts' controller offers, but its
    // height is replaced by the ground of the site. enterTrack keeps this position in a race.
    const engine::Vector3 start =
        GhostPlaybackController::GetStartPos(cycle, spot, RaceModule::Instance()->roundsPassed);
    player().transform().setPosition({start.x, level.CurrentGroundY, start.z});
  }

  // --- the track

  engine::Routine prepareTrack() {
    reach(350);
    const AsyncLoadPtr block =
        ResLoad::LoadBundleAssetAsync<engine::Transform>("Templates/Block", ResLoad::TemplateExtension);
    // The jobs that build blocks copy this template, and without it they end without making a
    // block, so nothing may be queued before it has arrived.
    co_await loaded(block);
    level.BlockObjectTemplate = block->transform();
    level.zPosForNextBlock += Main::instance->StartingLevelGenZPos;

    reach(400);
    level.BlockGenYPosition = level.CurrentGroundY;
    const bool keepLists = tuning().CheckFlag(GeneralConfigsAsset::BOOLEANFLAGS::KeepBlockRandomizationListBetweenRuns);
    for (const engine::Asset<SiteTemplate>& one : ResLoad::instance->SiteTemplates) {
      if (!one) continue;
      // The templates belong to ResLoad and outlive the level, so marks from the last run must be
      // cleared. The lists of available blocks are refilled too, unless the configuration carries
      // them over between runs.
      one->predefinedBlocksUsed = UsingPredefinedBlocks::No;
      if (!keepLists) one->ResetBlocksAvailable();
    }
    tellLobby(LobbyStatus::SiteLoaded);

    reach(Milestone::PredefinedBlocksChecked);
    level.ChangeCurrentSiteTemplate(site);
    level.SiteTemplateForFog = level.NextSiteTemplateForFog = site;
    level.SiteCustomColorEffect = 1;
    co_await nextFrame;
    reach(600);
    drawPowerUpLimits();
    reach(700);
    co_await nextFrame;
    Main::instance->SetGameState(GAMESTATE::Game);
    // Needed before the first block is activated, because the activation job calls the combiner
    // without a null check.
    level.MyMeshCombiner = level.object().addComponent<MeshCombinerOlvex>();
    co_await nextFrame;
    reach(800);
    loadEmojis();
    reach(Milestone::MissionTemplatesLoaded);
  }

  void drawPowerUpLimits() const {
    constexpr float infinity = LevelController::infinity;
    level.PowerupSpawnLimits[0] = {infinity, infinity};
    for (std::size_t group = 1; group < level.PowerupSpawnLimits.size(); ++group) {
      const auto& settings = tuning().DefaultSpawnGroupSettings.at(group - 1);
      // Maps a draw from 0 to 1 onto -1 to 1. A draw of 0.75 gives 0.5, so with a variance of 40
      // the limit moves 20 further away. Group n uses the settings at n - 1, because group 0 has
      // fixed limits.
      const float offset = (2 * LevelController::RandomFloat(stream) - 1) * settings.PowerupSpawnDistanceVariance;
      level.PowerupSpawnLimits[group] = {level.playerPosition().z + settings.PowerupSpawnDistance + offset, -infinity};
    }
  }

  void loadEmojis() const {
    const AsyncLoadPtr load = ResLoad::LoadBundleAssetAsync<engine::Transform>(
        ResLoad::GetEffectTemplatePath(ResLoad::EffectTemplates::Particle_Emoji), ResLoad::TemplateExtension);
    const auto job = InstantiateTemplate::LoadAndInstantiate(load, &level.transform(), {}, {});
    // The load may end after the level is gone, so the callback holds a Ref and checks it. Without
    // an owner the new instance is destroyed, as nobody else would remove it. A failed load leaves
    // the emoji fields unchanged.
    job->onDone = [owner = engine::Ref(&level)](InstantiateTemplate& done) {
      if (!done.instance) return;
      if (!owner) return engine::destroy(&done.instance->object());
      owner->emojiParticleInfo = done.instance->getComponent<EmojiParticleInfo>();
      for (const engine::Transform* child : owner->emojiParticleInfo->particleParent->children())
        owner->emojiParticles.push_back(child->getComponent<engine::ParticleSystem>());
    };
    // This goes to the queue of ResLoad and not to the level's own, so buildFirstBlocks does not
    // wait for the emojis.
    ResLoad::instance->myJobQueue.AddToQueue(job);
  }

  void queueFirstBlocks() const {
    constexpr int mostBlocks = 22;
    if (isRace) level.zPosForNextBlock = gridStartZ;
    // Places at least one starting block and goes on until the next block would begin at 0 or
    // later. In a race, blocks of length 15 would start at -20 and -5, and the loop ends with 10
    // as the next position. A missing block or one without length breaks out, because it would not
    // move the position on.
    do {
      const auto start = JobQueueJobs::LoadAndActivateStartingBlock::Update(level.MyJobQueue, stream, *site, 0);
      if (!start || start->Distance() <= 0) break;
      level.CurrentLaneCount = start->Template->LaneCount;
    } while (level.zPosForNextBlock < 0);

    const auto queueNext = [this] {
      const auto next = JobQueueJobs::LevelController_ActivateNextBlock::Update(
          level.MyJobQueue, stream, *level.CurrentSiteTemplate, {}, true);
      // Only a block that begins at or before 0 lies where the run starts. Blocks further ahead
      // must not change the lane count yet.
      if (next && next->Position.z <= 0) level.CurrentLaneCount = next->Template->LaneCount;
      return next;
    };
    // Read before queueNext, which moves zPosForNextBlock on. Read afterwards, it would already
    // include the first block, and that length would count twice.
    float metres = level.zPosForNextBlock;
    if (const auto first = queueNext()) metres += first->Distance();
    metres = JobQueueJobs::QueueBlocksOutOfSight(metres, mostBlocks - 1, queueNext);
    if (isRace) findFinishLine();
    level.ResetCheckPosDistanceCounter(metres);
    level.SetSiteDistanceTimer(level.CurrentSite(), metres);
  }

  // Finds the finish line now, long before its block is built. This is possible because a race uses the blocks of its
  // round in their fixed order.
  void findFinishLine() const {
    const auto lookIn = [this](const BlockTemplate& block, float startZ) {
      if (block.IdentifierName.find("FINISH") == std::string::npos) return false;
      const auto line =
          std::ranges::find(block.LaneObjects, LaneObjectType::Obstacle_Trigger, &LaneObjectPlacement::ObjectType);
      if (line == block.LaneObjects.end()) return false;
      // The trigger's position is relative to its block: a block starting at 640 with the trigger
      // at 12 puts the line at 652.
      level.raceRanking->finishLineZ = startZ + line->Position.z;
      return true;
    };
    for (const auto& promise : level.ActiveBlocks)
      if (lookIn(*promise->Template, promise->Position.z)) return;
    // The blocks still in the list are laid end to end in thought, starting where the queued ones
    // stop. If no block matches, finishLineZ keeps its value.
    float z = level.zPosForNextBlock;
    for (const std::int16_t next : level.CurrentSiteTemplate->BlocksAvailable) {
      const BlockTemplate& block = level.CurrentSiteTemplate->blockAt(next);
      if (lookIn(block, z)) return;
      z += static_cast<float>(block.BlockLength) * Gval::LanePieceLength;
    }
  }

  engine::Routine buildFirstBlocks() {
    queueFirstBlocks();
    // The load starts here so that it runs while the blocks are built. teleportIn waits for the
    // result.
    if (run.levelStartType == LevelStartType::TeleportToTargetSite)
      landingEffect = ResLoad::LoadBundleAssetAsync<engine::Transform>(
          "Templates/Effects/Effect_SuperHero_Landing_Land", ResLoad::TemplateExtension);
    PathSliceBuilder::Instance->ResetToNewYHeight(level.CurrentGroundY);
    level.CheckEnablePathSliceBuilder();
    while (!level.MyJobQueue.AllDone()) co_await nextFrame;
    level.BillboardFlipbook_AnimationElapsedId = engine::Graphics::propertyId("_AnimationElapsed");
    tellLobby(LobbyStatus::BlocksLoaded);
  }

  // --- entering the track

  engine::Routine enterTrack() {
    if (!isRace) player().transform().setPosition({0, level.CurrentGroundY, 0});
    player().transform().setRotation({});
    if (run.levelStartType == LevelStartType::TeleportToTargetSite) {
      co_await teleportIn();
    } else {
      liftBlackCanvas();
      if (run.levelStartType == LevelStartType::RotateCameraAndRunToTargetSite) co_await runIn();
    }
  }

  // Called only when the track is complete, so that the player does not see it being built.
  static void liftBlackCanvas() {
    if (const auto screen = LoadingScreenBase::_instance; screen && screen->LoadingScreenVisible())
      screen->LerpScreenDarkenBlackToTransparent(tuning().uiSettings.MenuLoadingScreenFadeDuration, true);
  }

  engine::Routine teleportIn() {
    Main::instance->DestroyLoadingScreenObjects();
    player().transform().setLocalScale(engine::Vector3::one);
    // With these blends the camera cuts to the player instead of gliding there. The normal blends
    // return only after two frames, so that the camera brain has time to carry out the cut.
    cameras().cameraBrain->setCustomBlends(cameras().cutAllBlends);
    cameras().MoveCameraToLane(isRace ? player().BasicRunner->CurrentLane : 0, &player());
    co_await nextFrame;
    co_await nextFrame;
    cameras().cameraBrain->setCustomBlends(cameras().defaultCustomBlends);
    co_await loaded(landingEffect);
    // An inactive background is not waited for, since its loading might never finish.
    while (level.levelBackground->activeAndEnabled() && !level.levelBackground->IsBackgroundLoaded())
      co_await nextFrame;
    liftBlackCanvas();
    // In a teleport start time already runs from here, before beginRun, whose own call then
    // repeats the same setting.
    letTimeGo();
    if (isRace) level.startRoutine(level.MultiplayerPrepare());
    // CheckGameMode may change the update mode of the animator, so the mode is kept and put back.
    const engine::AnimatorTime time = player().MyAnimator->updateMode();
    player().CheckGameMode(0);
    player().MyAnimator->setUpdateMode(time);
  }

  // Shows the hero getting ready while the camera changes to the running camera.
  engine::Routine runIn() {
    // The light changes together with the menu scenery. Without scenery it gets its final value now, because a later
    // jump would be visible.
    if (Main::instance->LoadingScreenObjects.empty()) LightValueLerpBase::instance->SetLerpDone();
    const float seconds = player().PlayAnimation("MoveToPos", "Super_Brinmo_MM_Move_To_Position");
    // The time scale is still 0, so animators on scaled time would stand still. beginRun returns
    // them to scaled time.
    animate(engine::AnimatorTime::Real, MovementController::PrepareID);
    // Not awaited, so the delay runs alongside waitForCamera. An animation of 2 seconds gives a
    // delay of 1.4 seconds.
    level.startRoutine(ActivateMiddleCameraDelayed(0.7f * seconds));
    co_await waitForCamera();
    while (playMenuScenery()) co_await nextFrame;
    LightValueLerpBase::instance->SetLerpDone();
    LightValueLerpBase::instance->setEnabled(true);
  }

  // Gives up only when both limits are used up, then logs and lets the start-up continue. At 60
  // frames per second the 5 seconds decide, as 150 frames take just 2.5. At 10 frames per second
  // the 150 frames decide, after 15 seconds. One frame counts for at most 0.33 seconds, so a
  // single long freeze can't use up the time.
  static engine::Routine waitForCamera() {
    float secondsLeft = 5;
    for (int framesLeft = 150; !cameras().IsRunningCameraActive() || cameras().cameraBrain->isBlending();
         --framesLeft) {
      secondsLeft -= std::min(engine::Time::unscaledFrameTime(), 0.33f);
      if (secondsLeft < 0 && framesLeft <= 0) {
        const auto text = [](bool value) { return std::string(value ? "True" : "False"); };
        Log::WriteError("Stuck in start: IsRunningCameraActive: " + text(cameras().IsRunningCameraActive()) +
                        " IsBlending: " + text(cameras().cameraBrain->isBlending()));
        break;
      }
      co_await nextFrame;
    }
  }

  // Animates the objects taken over from the menu for one frame, and changes the light with them. Returns false when
  // all of them have stopped.
  bool playMenuScenery() const {
    bool playing = false;
    float progress = 0;
    for (const engine::Ref<engine::Transform> object : Main::instance->LoadingScreenObjects) {
      const engine::Ref<engine::Animator> animator = object ? object->getComponent<engine::Animator>() : nullptr;
      if (!animator) continue;
      // An animator is started in the first pass and its time is read only from the next frame on.
      // Since it is then enabled, the door sound plays once.
      if (!animator->enabled()) {
        animator->setEnabled(true);
        if (object->object().name() == "BrinmoBase")
          AudioSystem::instance->playEffectClip(AudioEffectClips::SFX_Base_Doors_Open, false);
        playing = true;
        continue;
      }
      const float time = animator->currentState().normalizedTime;
      playing = playing || time < 1 || animator->inTransition();
      // The animator that is furthest along leads the light and the shadow.
      progress = std::max(progress, time);
    }
    // Leaves the light alone at the end, because runIn then sets the final values itself. An empty
    // list ends here at once.
    if (!playing) return false;
    LightValueLerpBase::instance->SetValuesLerpProgress(progress);
    player().LerpShadowFromMenu(progress);
    return true;
  }

  void beginRun() const {
    level.runDurationDeltaTimeMultiplier = 1;
    player().getComponent<ViewPoint>()->setEnabled(true);
    reach(Milestone::EnablingCharacter);
    letTimeGo();
    player().trackStuntLaneMisses = false;
    player().EnableCharacter();
    reach(Milestone::Done);
    cameras().cameraBrain->setIgnoreTimeScale(false);
    animate(engine::AnimatorTime::Scaled, MovementController::RunId);
    // In a race, the runner waits for the countdown.
    if (!isRace) player().BasicRunner->SetRunningState();
  }

  // Does the work that can wait until the runner has left the menu scenery behind.
  engine::Routine cleanUp() {
    // Lets ten frames pass before the first clean-up work. The repeated milestone does not raise
    // the value, so only its first call can restart the stuck-input count.
    for (int frame = 0; frame < 10; ++frame) {
      co_await nextFrame;
      reach(Milestone::JobsDone);
    }
    cameras().startRoutine(cameras().LoadSignalSources());
    const float worldZPause = isRace ? gridStartZ : MainMenuCamera::BrinmoBaseWorldPosFarZ + 10;
    while (level.MainCharacterController_ && level.playerPosition().z < worldZPause) co_await nextFrame;
    // The flag is tested and not site, which takeSite has filled in either case.
    if (isTestSite) {
      level.NextSiteTemplateForFog = nullptr;
      level.ChangeFogSiteTemplate(site, Site::None);
    }
    level.CheckChangeSiteTimer();

    reach(Milestone::CleanupStart);
    // Destroys one object per frame to spread the cost. The reference empties the list in Main
    // itself, and entries that are already null are just removed.
    for (auto& scenery = Main::instance->LoadingScreenObjects; !scenery.empty();) {
      if (scenery.back()) engine::destroy(&scenery.back()->object());
      scenery.pop_back();
      co_await nextFrame;
    }
    RenderTimeCollector::instance->startDelay = 0.2f;
    player().EnableShadow(level.playerPosition());
    cameras().DisableMenuCameras();
    reach(Milestone::CleanupDone);
  }

  LevelController& level;
  engine::Asset<SiteTemplate> site;
  const bool isTestSite;
  // Must stay declared before isRace, whose initializer reads it. As a reference it also lets the
  // const methods store the race id.
  RuntimeStatistics& run = *Main::instance->RuntimeStatisticsValues;
  const bool isRace = run.PlayMode() == PLAYMODE::multiplayer;
  // Stays empty unless the player arrives by teleport.
  AsyncLoadPtr landingEffect;
};

}  // namespace

// The asset is taken by value because a coroutine may outlive its caller's arguments. startUp
// lives in this coroutine, so it exists until all its steps are done. An empty asset means that
// the site comes from the run's settings.
engine::Routine LevelController::Initialize(engine::Asset<SiteTemplate> siteTemplate) {
  LevelStartUp startUp(*this, siteTemplate);
  co_await startUp.all();
  InitializeRoutine = {};
}

void LevelController::SetInitializeState(std::int32_t value) {
  // Restarts the check for stuck input: blocked input is normal while the start-up makes progress.
  if (value > InitializeState && InputHandler::instance) InputHandler::instance->inputUsedForFrameStuck = 0;
  // A lower value is stored as well, so that a new start-up can count from the beginning again.
  InitializeState = value;
}
