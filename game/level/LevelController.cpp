// Creation, frame update and small services of the level.

#include "game/level/LevelController.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/graphics/Material.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/Settings.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/core/ObjectPool.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/level/blocks/Block.hpp"
#include "game/level/blocks/BlockPromise.hpp"
#include "game/level/objects/CollectableManager.hpp"
#include "game/level/objects/Zipline.hpp"
#include "game/level/objects/movers/RollingBall.hpp"
#include "game/level/track/GenerationJobs.hpp"
#include "game/level/track/Junctions.hpp"
#include "game/level/track/SiteTemplate.hpp"
#include "game/opponents/race/MultiplayerController.hpp"
#include "game/opponents/race/RaceRankingHandling.hpp"
#include "game/opponents/race/RaceResultAsset.hpp"
#include "game/presentation/cameras/CameraController.hpp"
#include "game/presentation/world/Background.hpp"
#include "game/presentation/world/CurveController.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/paths/PathSliceBuilder.hpp"
#include "game/runner/skills/EnergyController.hpp"
#include "game/runner/skills/LikesSystem.hpp"
#include "game/runner/skills/PlayerSkills.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/ui/menus/LoadMainMenuSkip.hpp"
#include "game/ui/race/UiCanvas_GamePlay.hpp"
#include "game/ui/race/UiCanvas_PauseMenu.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/util/Tools.hpp"
#include "game/util/scene/AnimatorExtensions.hpp"

#include <algorithm>
#include <bit>
#include <cmath>

COMPONENT(LevelController, engine::Behaviour);

// Metres that the player advances between two checks of the track.
static constexpr std::int32_t PlayerCheckDistanceInterval = 20;

// --- creation and destruction

LevelController::LevelController() = default;
// Must stay in this file: the header only forward-declares ObjectPool, and destroying the
// unique_ptrs in `EffectPools` needs the complete type.
LevelController::~LevelController() = default;

void LevelController::onCreate() {
  LoadMainMenuSkip::startFromLevel = false;
  Zipline::Init();
  RollingBall::Init();
  // A second instance is only logged; it still replaces the first one in `instance`.
  if (instance) Log::WriteError("multiple instances of LevelController");
  instance = this;
  CurrentGameMode = Main::instance->StartingGameMode;
  // Sets `MainCamera`, which the next line dereferences.
  GetCameraReferences();
  MainBase::ActiveCamera = MainCamera->getComponent<engine::Camera>();
  InitializeRoutine = startRoutine(Initialize({}));
}

void LevelController::onStart() {
  if (!energyController) Log::WriteError("Energy component wasn't found!");
}

// `goEffects` doubles as the mark that this has run, so a repeated call returns before it can
// reseed the random streams in mid-level.
void LevelController::AwakeDelayed() {
  if (goEffects) return;
  goEffects = engine::SceneObject::create("effects");
  keepDefaultBackground();

  // A reference, so a seed chosen here is stored in `Main` as well. 0 means that none was given
  // and the clock supplies one. A limit of 1000 turns 1700000123 into 123; a limit of 0 leaves the
  // seed whole.
  std::uint32_t& seed = Main::instance->LevelGenerationSeed;
  if (seed == 0) {
    seed = static_cast<std::uint32_t>(Tools::getSecondsSinceEpoch());
    if (const std::uint32_t limit = Settings::instance->features()->LevelGenerationSeedMax) seed %= limit;
  }
  // Neighbouring seeds, e.g. 100 to 104 for the five streams, keep the streams separate: an extra
  // draw from one does not shift the numbers of another.
  for (std::uint32_t i = 0; i < randGens.size(); ++i) randGens[i] = engine::MersenneTwister(seed + i);

  // Created once and queued again and again by `PlayerMovedForward`.
  MyJobCheckActivesForPooling = std::make_shared<JobQueueJobs::LevelController_CheckActivesForPooling>(false, false);
  if (FlashMaterial) FlashMaterial = FlashMaterial->copy();
  Analytics::ClearRunValues();
  AnimatorExtensions::ClearLists();
}

void LevelController::onDestroy() {
  // A junction that was never built would keep a reference to itself.
  for (const Promise& promise : ActiveBlocks) promise->MyJunctionRoot = nullptr;
  for (const auto& pool : DictObjectPools.Values) CheckAndClearObjectPool(pool.get());
  if (terrainMaterial) terrainMaterial->setTexture(engine::Material::mainTexture, defaultTerrainTexture);
  if (CollectableManager::instance) CollectableManager::instance->DestroyCollectables();
  // The keyword is global to the engine and would otherwise stay set after this level is gone.
  engine::Graphics::setGlobalKeyword("IMAGE_BASED_FOG_ON", false);
}

// --- frame update

void LevelController::onFrame() {
  const double began = engine::Time::now();
  advanceRunClock();
  // During the start-up only the clock, the job queue and the blocks are updated; generation, fog
  // and race wait until it is done.
  if (!InitializeDone()) {
    UpdateMyJobQueue(0);
    UpdateBlocks(MainBase::deltaTime);
    return;
  }
  advanceGeneration();
  // The time already spent on the clock and on generation in this frame is taken off the budget
  // for jobs.
  UpdateMyJobQueue(static_cast<float>(engine::Time::now() - began));
  UpdateBlocks(MainBase::deltaTime);
  CheckEnablePathSliceBuilder();
  advanceFog();
  advanceRace();
  LikesSystem::Instance->UpdateManual();
}

// Adds whole microseconds to the integer clock and carries the rest into the next frame, so that
// rounding does not add up. With a multiplier of 1, a frame of 16666.75 and a carried 0.5 give
// 16667.25: the clock gains 16667 and 0.25 is carried.
void LevelController::advanceRunClock() {
  const float micros = MainBase::deltaTime * 1'000'000 * runDurationDeltaTimeMultiplier + runDurationMicrosFraction;
  runDurationDeltaMicros = engine::toInt32(std::floor(micros));
  // The clock wraps around after 35 minutes.
  runDurationMicros = static_cast<std::int32_t>(std::int64_t{runDurationMicros} + runDurationDeltaMicros);
  runDurationMicrosFraction = micros - static_cast<float>(runDurationDeltaMicros);
}

void LevelController::advanceGeneration() {
  constexpr float currentBlockInterval = 0.25f;
  constexpr float transitionReach = 40;
  if ((checkCurrentBlockDelay -= MainBase::deltaTime) < 0) {
    // Adding the interval instead of assigning it keeps the overshoot: -0.01 becomes 0.24, so the
    // checks stay 0.25 s apart on average.
    checkCurrentBlockDelay += currentBlockInterval;
    CheckCurrentBlockChanged();
  }

  const float z = playerPosition().z;
  // The player has passed the end of the hold. Resetting it to minus infinity makes this run once
  // per hold and lets the two distance checks below pass in the same frame.
  if (WaitingToEnterJunctionNoActiveCheck() && z > BlockGenerationOnHoldUntil) {
    BlockGenerationOnHoldUntil = -infinity;
    // Drops a forced transition that begins behind the player or at most 40 m ahead: with the
    // player at 100, one at 140 is dropped and one at 141 is kept.
    if (forcedTransitionBlockNearZ <= z + transitionReach) clearForcedTransition();
    MyJobQueue.AddToQueue(std::make_shared<JobQueueJobs::JunctionRotationDone>(nullptr));
  }
  if (checkSiteChangeDistanceCounter >= PlayerCheckDistanceInterval && z > BlockGenerationOnHoldUntil) {
    // The remainder counts towards the next check: 23 leaves 3. The counter also grows during a
    // hold, and such a backlog is worked off by one check per frame.
    checkSiteChangeDistanceCounter -= PlayerCheckDistanceInterval;
    if (!Settings::instance->features()->NoTransitionBlocks) CheckChangeSiteTimer();
  }
  // The counter is not lowered here, so the call is repeated every frame while it stays at 20 or
  // more and no hold is active.
  if (checkPlayerPosDistanceCounter >= PlayerCheckDistanceInterval && z > BlockGenerationOnHoldUntil)
    CheckPlayerPosition();
}

void LevelController::UpdateMyJobQueue(float secondsUsed) {
  constexpr float leastSeconds = 0.001f;
  // Uses unscaled time, so slowing the game down does not slow the jobs.
  const float share = MainBase::unscaledDeltaTime * timeForJobsMultiplier;
  // With a frame time or multiplier of 0 the queue does not run at all, not even for the minimum
  // time.
  if (!(share > 0)) return;
  // With the default limits, a frame of 1/60 s gives a share of 3.3 ms; 1 ms already used leaves
  // 2.3 ms. A frame of 50 ms would give 10 ms and is capped at 6.7 ms. If nothing is left, the
  // queue still gets 1 ms, so it cannot starve.
  const float budget = std::max(std::min(share, maxTimeForJobs), minTimeForJobs) - secondsUsed;
  MyJobQueue.Update(budget > 0 ? budget : leastSeconds);
}

// Goes by index and reads the size anew each time, so the loop stays valid if an update appends to
// `ActiveBlocks`. Promises without a built block are skipped.
void LevelController::UpdateBlocks(float deltaTime) {
  for (std::size_t i = 0; i < ActiveBlocks.size(); ++i)
    if (Block* const block = ActiveBlocks[i]->Block.get()) block->UpdateManual(deltaTime);
}

void LevelController::CheckEnablePathSliceBuilder() {
  PathSliceBuilder& builder = *PathSliceBuilder::Instance;
  // An infinite delay means that the builder is not yet enabled. Setting it to 0 makes this
  // condition false from then on, unless the delay is set to infinity again.
  if (builder.DelaySeconds == infinity && zPosForNextBlock > builder.MaxDistanceAfterTarget) builder.DelaySeconds = 0;
}

void LevelController::advanceFog() {
  // Returns if no change is running, and also while the sum stays below 1. Only the frame that
  // reaches 1 goes on, e.g. 0.98 + 0.03: it makes the new site the current one and trims the value
  // to exactly 1. A change thus takes one second of game time.
  if (SiteCustomColorEffect >= 1 || (SiteCustomColorEffect += MainBase::deltaTime) < 1) return;
  SiteTemplateForFog = NextSiteTemplateForFog;
  SiteCustomColorEffect = 1;
}

void LevelController::advanceRace() {
  if (!multiplayerController || !updateMultiplayerController) return;
  // Runs before the checks below, so the opponents are updated even while the race clock stands
  // still.
  multiplayerController->UpdateManual();
  if (!RunStarted || UiCanvas_PauseMenu::MenuActive) return;
  // Adds to the time kept in the statistics and reads the sum back; the display gets whole
  // seconds, cut off rather than rounded.
  const float raceTime = Main::instance->RuntimeStatisticsValues->raceTime += MainBase::deltaTime;
  if (gameplayCanvas) gameplayCanvas->UpdateRaceTimerText(static_cast<std::int32_t>(raceTime));
}

// Raises the counters that `advanceGeneration` tests in the frame update. Only the release of
// blocks is started from here.
void LevelController::PlayerMovedForward(std::int32_t distance, CharacterType characterType) {
  if (characterType != CharacterType::Player) return;
  CheckPlayerOutOfBounds(distance);
  checkPlayerPosDistanceCounter += distance;
  checkSiteChangeDistanceCounter += distance;
  // Needs more than 20 m, so exactly 20 still returns. The reset to 0 drops the excess, and it
  // comes before the checks on the job: if the job cannot be queued now, the next attempt is more
  // than 20 m away.
  if ((checkActivesForPoolingDistanceCounter += distance) <= PlayerCheckDistanceInterval) return;
  checkActivesForPoolingDistanceCounter = 0;
  const auto& release = MyJobCheckActivesForPooling;
  if (!release || release->State != 0 || !release->CouldPoolFirst()) return;
  // Marks the shared job as taken before it is queued; the check above then keeps it from being
  // queued a second time until its state is 0 again.
  release->State = 1;
  release->RandomIndex = RANDOMGENS::Update_CheckPlayerPosition;
  MyJobQueue.AddToQueue(release);
}

engine::Vector3 LevelController::playerPosition() const { return MainCharacterController_->transform().position(); }

std::int32_t LevelController::averageFramesPerSecond() const {
  if (avgFpsCount == 0) return 0;
  // Halves go to the even number: 59.5 gives 60, and so does 60.5.
  return engine::toInt32(engine::roundHalfToEven(static_cast<float>(avgFpsTotal) / static_cast<float>(avgFpsCount)));
}

std::int32_t LevelController::AverageFramesPerSecond() const { return std::max(averageFramesPerSecond(), 1); }

// --- random numbers

std::int32_t LevelController::RandomInt(
    std::int32_t minInclusive, std::int32_t maxInclusive, std::uint8_t randomGenIndex) {
  // Also accepts the limits in reverse order. They are compared as unsigned numbers, so a negative
  // limit would count as a huge one.
  const auto [base, top] =
      std::minmax({static_cast<std::uint32_t>(minInclusive), static_cast<std::uint32_t>(maxInclusive)});
  const std::uint32_t range = top - base;
  // The smallest mask of ones that covers the range. For 1 to 12 the range is 11 and the mask 15;
  // draws of 12 to 15 are repeated, which keeps all results equally likely where a modulo would
  // not. The 64-bit shift is needed for a range that uses all 32 bits.
  const auto mask = static_cast<std::uint32_t>((std::uint64_t{1} << std::bit_width(range)) - 1);
  engine::MersenneTwister& stream = instance->randGens.at(randomGenIndex);
  std::uint32_t draw;
  do draw = stream.next() & mask;
  while (draw > range);
  return static_cast<std::int32_t>(base + draw);
}

float LevelController::RandomFloat(std::uint8_t randomGenIndex) {
  // Multiplies in double, because a float cannot hold all 32 bits of the draw.
  return static_cast<float>(instance->randGens.at(randomGenIndex).next() * (1.0 / 4294967295.0));
}

LANE LevelController::GetRandomLane(std::uint8_t randomGenIndex) {
  // Draws 0 to 2 and shifts the result to -1 to 1, since `RandomInt` takes no negative limits.
  return static_cast<LANE>(RandomInt(0, 2, randomGenIndex) - 1);
}

// The upper bound is excluded here, unlike in `RandomInt`. The level's own streams are not
// advanced.
LANE LevelController::GetRandomLane() const { return static_cast<LANE>(engine::Random::range(-1, 2)); }

// The number is discarded; what remains is that the Default stream moves on, which changes the
// later draws from it.
void LevelController::RandomizeSpawnPoint() { RandomInt(1, 12, RANDOMGENS::Default); }

// --- small services

PLAYMODE LevelController::playMode() const { return Main::instance->RuntimeStatisticsValues->PlayMode(); }

std::int32_t LevelController::qualifierIndex() const {
  return Main::instance->RuntimeStatisticsValues->multiplayerLocationIndex;
}

// Loads the asset on first use and keeps it. After a failed load the member is still null, so the
// next call tries again.
engine::Asset<RaceResultAsset> LevelController::RaceResultAsset() {
  if (!raceResultAsset)
    raceResultAsset =
        ResLoadBase::LoadBundleAsset<::RaceResultAsset>("XFiles/Meta/RaceResultAsset", ResLoadBase::AssetExtension);
  return raceResultAsset;
}

bool LevelController::IsTrophyRoadShown() const {
  return GUIPanels::instance->isPanelActive(GUIPANEL::UiCanvas_VictoryRoad);
}

void LevelController::PlayerMovementStateChanged(MOVEMENTSTATE state) {
  LikesSystem::Instance->PlayerMovementStateChanged(state);
}

void LevelController::ShowActionText(MOVEMENTSTATE state) { PlayerMovementStateChanged(state); }

void LevelController::ConsumeStamina(float amount, bool isPlayer) {
  if (isPlayer && playerSkills) playerSkills->ConsumeStamina(amount);
}

void LevelController::AddStamina(float amount, bool isPlayer) {
  // Stamina is added under the type of the speed boost collectable.
  if (isPlayer && playerSkills) playerSkills->AddSkill(LaneObjectType::Collectable_SpeedBoost, amount);
}

void LevelController::StopAllSkills(bool isPlayer) {
  if (isPlayer && playerSkills) playerSkills->StopAllSkills(isPlayer);
}

void LevelController::ChangeGameMode(GameMode newGameMode, float changeDistance, bool checkControls) {
  // Without a change of mode the character is not told either, even if `checkControls` is true.
  if (newGameMode == CurrentGameMode) return;
  CurrentGameMode = newGameMode;
  // Needs the player's character to exist; pass false for `checkControls` before it is created.
  if (checkControls) MainCharacterController_->CheckGameMode(changeDistance);
}

void LevelController::EndGameMode(float changeDistance) { ChangeGameMode(GameMode::Default, changeDistance, true); }

LevelController::TransformRef LevelController::InstantiateRotoNPC() {
  const TransformRef drone =
      ResLoadBase::LoadBundleAsset<engine::Transform>("Templates/Roto/Roto", ResLoadBase::TemplateExtension);
  // Returns the transform of a new copy, not of the loaded template, or null if the template could
  // not be loaded.
  return drone ? &engine::instantiate(&drone->object())->transform() : nullptr;
}

// `CameraController::instance` and its camera must exist before the level is created, because
// `onCreate` calls this.
void LevelController::GetCameraReferences() { MainCamera = &CameraController::instance->mainCamera->object(); }
