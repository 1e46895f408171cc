#pragma once

#include "engine/base/Math.hpp"
#include "engine/base/Random.hpp"
#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/framework/core/JobQueue.hpp"
#include "game/level/session/LevelInitializeState.hpp"
#include "game/level/track/GameMode.hpp"
#include "game/level/track/Lane.hpp"
#include "game/opponents/ghosts/GhostDataForward.hpp"
#include "game/presentation/characters/Character.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/util/collections/SmallDictionary.hpp"

#include <array>
#include <cstdint>
#include <limits>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class Background;
class Block;
class BlockPromise;
class CharacterRendererAsset;
class CurveController;
class EffectPlayer;
class EmojiParticleInfo;
class EnergyController;
class LaneObject;
class MainCharacterController;
class MeshCombinerOlvex;
class MoveTowardsTarget;
class MovementController;
class MultiplayerController;
class PlayerSkills;
class RaceRankingHandling;
class RaceResultAsset;
class SiteTemplate;
class UiCanvas_GamePlay;
enum class BlockDifficulty : std::uint8_t;
enum class CollisionAnimType : std::uint8_t;
enum class EmojiTypeFlags : std::int32_t;
enum class MovementDirection : std::int32_t;
enum class MOVEMENTSTATE : std::int32_t;
enum class Site : std::uint8_t;
enum class SiteFlags : std::int32_t;
enum class UsingPredefinedBlocks : std::uint8_t;
namespace engine {
class Material;
class ParticleSystem;
class Texture;
}  // namespace engine
namespace Enums {
enum class PLAYMODE : std::uint8_t;
}
namespace JobQueueJobs {
class LevelController_CheckActivesForPooling;
}
namespace Quennet::Base {
class ObjectPool;
enum class AudioEffectClips : std::int32_t;
enum class AudioEffectLoopingClips : std::int32_t;
enum class GLOBALTYPE : std::int16_t;
}  // namespace Quennet::Base
namespace ResourceNames {
enum class EffectTemplates : std::int8_t;
}

// Runs one race or free run: one in the level scene, none elsewhere. It builds the track ahead of the runners and
// releases it behind them, keeps the run clock and the random streams, and defines where lanes and layers lie. The
// bodies of each section stand in the file that its heading names. Main thread only.
class LevelController : public engine::Behaviour {
public:
  using Vector3 = engine::Vector3;
  using TransformRef = engine::Ref<engine::Transform>;
  using Promise = std::shared_ptr<BlockPromise>;
  static constexpr float infinity = std::numeric_limits<float>::infinity();

  static inline engine::Ref<LevelController> instance;

  LevelController();
  ~LevelController() override;

  // --- who takes part

  // Set in the scene.
  TransformRef Level;            // the parent of all blocks
  TransformRef JunctionRotator;  // the pivot about which the track turns
  engine::Ref<Background> levelBackground;
  engine::Ref<EnergyController> energyController;
  engine::Ref<CurveController> curveController;
  engine::Ref<RaceRankingHandling> raceRanking;
  engine::Asset<engine::Material> FlashMaterial;  // becomes a copy of the level's own

  engine::Ref<engine::SceneObject> MainCamera;
  engine::Ref<MainCharacterController> MainCharacterController_;  // the player's; none before it is created
  engine::Ref<MeshCombinerOlvex> MyMeshCombiner;
  // In races only.
  std::shared_ptr<MultiplayerController> multiplayerController;
  engine::Ref<UiCanvas_GamePlay> gameplayCanvas;  // from the end of the lobby on
  engine::Ref<PlayerSkills> playerSkills;         // from the lobby to the goal
  static inline std::int32_t currentSpawnCount = 0;
  Vector3 playerPosition() const;

  // --- the frame (LevelController.cpp)

  // The run clock, which stamps recorded events and moves timed obstacles. It stands at 0 until the start-up is over.
  std::int32_t runDurationMicros = 0;
  std::int32_t runDurationDeltaMicros = 0;  // of this frame
  float runDurationMicrosFraction = 0;
  float runDurationDeltaTimeMultiplier = 0;

  JobQueue MyJobQueue;
  // Its budget: this share of the frame time, within these seconds.
  static constexpr float timeForJobsMultiplierDefault = 0.2f, maxTimeForJobsDefault = 1 / 150.0f;
  float timeForJobsMultiplier = timeForJobsMultiplierDefault;
  float minTimeForJobs = 0.003f;
  float maxTimeForJobs = maxTimeForJobsDefault;
  void UpdateMyJobQueue(float secondsUsed);
  void UpdateBlocks(float deltaTime);

  // The whole metres that a runner has advanced; the player's drive the building and the release of the track.
  void PlayerMovedForward(std::int32_t distance, CharacterType characterType);
  void CheckEnablePathSliceBuilder();
  // Lists, pools and random streams; once, in the start-up.
  void AwakeDelayed();

  // The frame rates of this run, written by the collector on its camera.
  std::int32_t avgFpsCount = 0;  // samples
  std::int32_t avgFpsTotal = 0;  // their sum
  std::int32_t minFps = 0;       // 0: not measured
  std::string averageFpsString;  // the samples, separated by commas
  std::int32_t averageFramesPerSecond() const;
  std::int32_t AverageFramesPerSecond() const;  // at least 1

  // --- chance: the same seed gives the same level (LevelController.cpp)

  struct RANDOMGENS {
    enum : std::uint8_t {
      Default,
      Update_CheckPlayerPosition,
      Update_CheckChangeSite,
      BasicRunnerController,
      Generic,
      COUNT
    };
  };
  std::array<engine::MersenneTwister, RANDOMGENS::COUNT> randGens;
  // Both bounds can come out; they are not negative.
  static std::int32_t RandomInt(std::int32_t minInclusive, std::int32_t maxInclusive, std::uint8_t randomGenIndex);
  static float RandomFloat(std::uint8_t randomGenIndex);  // 0 to 1, both included
  // One of the three middle lanes; without a stream from the engine's random source.
  static LANE GetRandomLane(std::uint8_t randomGenIndex);
  LANE GetRandomLane() const;
  void RandomizeSpawnPoint();

  // --- small services (LevelController.cpp)

  Enums::PLAYMODE playMode() const;
  std::int32_t qualifierIndex() const;
  engine::Asset<::RaceResultAsset> RaceResultAsset();
  bool IsTrophyRoadShown() const;
  // Both go to the audience.
  void PlayerMovementStateChanged(MOVEMENTSTATE state);
  void ShowActionText(MOVEMENTSTATE state);
  // For the player, while there are skills.
  void ConsumeStamina(float amount, bool isPlayer);
  void AddStamina(float amount, bool isPlayer);
  void StopAllSkills(bool isPlayer);
  GameMode CurrentGameMode{};
  void ChangeGameMode(GameMode newGameMode, float changeDistance, bool checkControls);
  void EndGameMode(float changeDistance);
  static std::int32_t ConvertStuntScoreToCoins(std::int32_t score) { return score / 100; }
  static TransformRef InstantiateRotoNPC();  // a new rescue drone
  void GetCameraReferences();
  float timeLastInSuperHero = -infinity;
  float timeLastTeleport = -infinity;

  // --- lanes and layers (track/Geometry.cpp)

  // Metres; whoever loads the tuning asset sets them.
  static inline float LaneWidth = 0;
  static inline float LayerHeight = 0;
  std::int32_t CurrentLaneCount = 3;  // of the block that the player is in
  float CurrentGroundY = 0;           // the running surface
  float CurrentMaxCameraY = 12;

  // Outside of a level 0.
  static float GetGroundYPos() { return instance ? instance->CurrentGroundY : 0; }
  static std::int32_t MinLane() { return -MaxLane(); }
  static std::int32_t MaxLane() { return instance ? instance->CurrentLaneCount / 2 : 0; }
  void ChangeGroundYPos(float change, float /*cameraYMax*/) { CurrentGroundY += change; }
  void SetGroundYPos(float value) { CurrentGroundY = value; }
  void SetCameraMaxY(float) {}

  static std::int32_t GetWorldLane(std::int32_t laneIndex, std::int32_t laneCount) { return laneIndex - laneCount / 2; }
  static bool IsLaneNextTo(std::int32_t lane1, std::int32_t lane2) { return lane1 - lane2 < 2 && lane2 - lane1 < 2; }
  static bool IsLaneOutOfBounds(std::int32_t lane) { return lane < MinLane() || lane > MaxLane(); }
  // The middle of an object so many lanes wide; an even width lies between two lanes.
  static float GetLaneXPos(std::int32_t lane, std::uint8_t objectWidth);
  static float GetLaneXPos(LANE lane, std::uint8_t objectWidth) {
    return GetLaneXPos(std::int32_t{engine::toInt(lane)}, objectWidth);
  }
  // Always one of the present lanes.
  static std::int32_t GetClosestLane(float xPosition);
  static Vector3 GetObjectRotation(LANE) { return {}; }

  // The nearest layer above the present ground.
  static LAYER GetLayer(float yPos);
  static float GetLayerYPos(LAYER layer) { return GetGroundYPos() + GetObjectYPos(layer); }
  static float GetLayerYPos(float yPos) { return GetLayerYPos(GetLayer(yPos)); }
  static float GetObjectYPos(LAYER layer);  // without the ground
  // In steps of so many layers; a tenth of a step below one counts as on it.
  static float GetLayerYFloor(float y, std::int32_t multiplier);
  static float GetLayerYCeil(float y, std::int32_t multiplier);
  // -5 to 6 for the indexes 0 to 11.
  static std::int32_t GetUniqueLayer(std::int32_t index);
  static LAYER ConvertOldLayerToNew(LAYER layer);

  // --- the route (track/Route.cpp)

  // All blocks that are decided on, built or not, the oldest first.
  std::vector<Promise> ActiveBlocks;
  Promise lastBlockPromise;
  engine::Ref<Block> currentBlock;  // under the player, as of the last quarter of a second
  TransformRef BlockObjectTemplate;
  std::int32_t ActivatedBlocksCounter = 0;  // numbers the blocks
  float zPosForNextBlock = 0;               // where the next block will be placed
  float zPosFarActivated = 0;               // the end of what is built
  float BlockGenYPosition = 0;
  std::uint8_t BlockGenSpeedIncrease = 1;  // the speed step for which blocks are chosen
  // The player waits while less than this is built ahead.
  static constexpr float MinimumDistanceAvailableDefault = 50;
  float MinimumDistanceAvailable = MinimumDistanceAvailableDefault;
  float smallestCharacterPosZ = 0;  // the multiplayer controller writes it
  float slowestRunnerZ() const;     // outside of a race the player's
  // No block is added until the player has passed this.
  float BlockGenerationOnHoldUntil = -infinity;
  static constexpr float provisionalHold = std::numeric_limits<float>::max();  // until the block that holds is built
  // The transition block that the player has to take.
  float forcedTransitionBlockNearZ = infinity;
  float forcedTransitionBlockFarZ = infinity;
  void clearForcedTransition() { forcedTransitionBlockNearZ = forcedTransitionBlockFarZ = infinity; }
  // Metres.
  std::int32_t checkPlayerPosDistanceCounter = 0;
  std::int32_t checkSiteChangeDistanceCounter = 0;
  std::int32_t checkActivesForPoolingDistanceCounter = 0;
  std::int32_t speedUpDistanceCounter = 0;
  float PlayerOutsideOfBoundsDistance = 0;              // minus infinity while the way back is being prepared
  std::int32_t nextStartBlockIncreasesSpeedPlayer = 0;  // speed steps that the runner still has to take
  std::int32_t forceInstantiateLanePieces = 0;
  std::int32_t checkpointSpawned = 0;

  // Queues the next block and gives its length, or 0.
  std::int32_t CheckPlayerPosition();
  void ResetCheckPosDistanceCounter(float distanceAdded);
  void NewBlockQueued(const Promise& blockPromise, MovementDirection direction);
  float LastActiveBlockPosZ() const;  // the end of the built main route; 0 without one
  float LastBlockPosZ() const;        // the end of the decided one
  bool AllBlocksActivated() const;
  bool WaitingToEnterJunction() const { return WaitingToEnterJunctionNoActiveCheck() && AllBlocksActivated(); }
  bool WaitingToEnterJunctionNoActiveCheck() const { return BlockGenerationOnHoldUntil != -infinity; }
  engine::Ref<Block> GetBlockFromPositionZ(float posZ, bool alternativeRoute) const;
  void CheckCurrentBlockChanged();
  void SetCurrentBlock(engine::Ref<Block> block);
  // The block that the player is in and the next one, for error reports; empty when there is none.
  static std::string GetCurrentBlockString();
  void CheckPlayerOutOfBounds(std::int32_t moved);
  void PlayerOutsideOfBounds(Site site, bool resetBlockGenerationLimit, bool changeSite);
  BlockDifficulty CurrentMaxBlockDifficulty() const;
  void TryIncreaseCurrentMaxBlockDifficultyByOneStep();
  void SetCurrentMaxBlockDifficulty(BlockDifficulty difficulty);
  Promise SpawnEnergyCheckpoint(SiteTemplate& siteTemplate);
  void CheckEnergyCheckpointMissed();
  void SetTunnelCurve(engine::Ref<Block> block);

  // --- sites (track/SiteChange.cpp)

  engine::Asset<SiteTemplate> CurrentSiteTemplate;  // whose blocks are being queued
  // The fog goes from the one to the other while the effect goes from 0 to 1.
  engine::Asset<SiteTemplate> SiteTemplateForFog;
  engine::Asset<SiteTemplate> NextSiteTemplateForFog;
  float SiteCustomColorEffect = 1;
  SiteFlags unlockedSitesFlag{};  // where a change may lead
  Site nextOptionalSiteEntrance{};
  // Metres of track to be queued before the site may change, and those that follow an early, optional try.
  float siteDistanceTimer = 0;
  float siteDistanceTimerOnHold = 0;
  std::int32_t ChangeSiteOngoingCount = 0;

  static engine::Asset<SiteTemplate> GetSiteTemplate(Site site);
  Site CurrentSite() const;
  // `None` is the current site.
  ::UsingPredefinedBlocks UsingPredefinedBlocks(Site site) const;
  void CheckChangeSiteTimer();
  void SetSiteDistanceTimer(Site site, float distanceUsed);
  static bool AlwaysTryOptionalSiteChangeFirst(Site site);
  // Queues the job that replaces the track ahead by that of this site.
  JobQueue::Job ChangeSite(Site newSite,
      bool resetBlockGenerationLimit,
      bool endOfRoad,
      float heightChange,
      engine::Ref<Block> block,
      bool insertAfterCurrent);
  void ChangeCurrentSiteTemplate(const engine::Asset<SiteTemplate>& siteTemplate);
  void ExitingBlockBecauseOfTransition(engine::Ref<Block> block);

  // --- fog and backgrounds (effects/Backgrounds.cpp)

  void ChangeFogSiteTemplate(const engine::Asset<SiteTemplate>& siteTemplate, Site siteEncountered);
  void CheckBackground(const engine::Asset<SiteTemplate>& siteTemplate);
  void BackgroundFollow();
  void ChangeToSpaceBackground();
  void ChangeToRunBackground();
  // It gets back its present texture when the level ends.
  void rememberTerrain(const engine::Asset<engine::Material>& material);

  // --- junctions (track/Junctions.cpp)

  bool RotatingWithJunction = false;
  // Turns the track until the branch to this side is the straight road.
  void JunctionEntered(Quennet::Base::GLOBALTYPE JunctionDirection, const Promise& blockPromise, Site site);

  // --- starting the track anew (track/GenerationRestart.cpp)

  bool LevelGenerationPausedState1 = false;  // whoever has started the landing clears it for the new track to come
  bool RestartLevelGenerationDone = false;
  JobQueue::Job StartSuperHeroLanding();

  struct PowerupSpawnLimit {
    float LimitWorldPosZ = 0;
    float LastSpawnWorldPosZ = 0;
  };
  std::array<PowerupSpawnLimit, 10> PowerupSpawnLimits;  // by POWERUPSPAWNGROUP
  void ResetPowerUpLimits();

  // --- many lane objects at once (track/Sweeps.cpp)

  static constexpr std::string_view ReasonOfDeath_Hole = "Hole";
  std::string reasonOfDeath;
  std::vector<engine::Ref<LaneObject>> laneObjectsFlyingOff;
  std::vector<engine::Ref<LaneObject>> disabledObjects;
  Int16SmallDictionary<std::shared_ptr<Quennet::Base::ObjectPool>> DictObjectPools{10};  // by LaneObjectType

  // Those of the player's block and of the blocks that begin before the cut-off.
  std::vector<engine::Ref<LaneObject>> GetLaneObjectsInRange(float cutOffZ) const;
  // True when all of them were of a kind that can go.
  bool DisableLaneObjectsInCurrentBlock(float cutOffZ, bool flyOff, bool force, bool recordDisabled);
  // One after the other; where something has to stay, the player may be moved out of its way.
  void DisableLaneObjectsInCurrentBlockAsync(float cutOffZ, bool flyOff, bool forceDestroy, bool allowMoveToSafeLane);
  void ClearFlyingLaneObjects();
  void RotateAllCollectables();
  // Sets the timed obstacles to the run clock: once, unless forced.
  void SyncLaneObjects(bool force);
  static void CheckAndClearObjectPool(Quennet::Base::ObjectPool* pool);

  // --- knock-backs and thrown coins (Flights.cpp)

  void FlyCharacter(TransformRef obj, bool isPlayer, CollisionAnimType collisionAnimType, bool useUnscaledDeltaTime);
  void FlyCharacterBack(TransformRef obj, bool checkLandingPos, bool unscaledDeltaTime);
  void FlyCharacterSide(TransformRef obj, bool right, bool checkLandingPos, bool unscaledDeltaTime);
  // The target's own height does not count: it lands on the ground or, when asked to look, on what stands there.
  engine::RoutineHandle FlyObjectToPos(TransformRef obj,
      Vector3 target,
      float duration,
      float arcHeight,
      bool checkLandingPos,
      float bounceReduction,
      std::int32_t maxBounces,
      bool disableObjects,
      bool unscaledDeltaTime);
  // A speed of 0 follows the player's.
  MoveTowardsTarget& FlyCoinToPosition(
      engine::Ref<LaneObject> coin, Vector3 target, float movementSpeed, bool checkLandingPos);
  // Beside a hole, and on top of what stands there.
  Vector3 CheckLandingPosition(engine::Ref<LaneObject> landingObj, Vector3 target) const;

  // --- the start-up (session/StartUp.cpp)

  std::int32_t InitializeState = 0;  // a milestone of LevelInitializeState, or one between them
  bool InitializeDone() const { return InitializeState >= LevelInitializeState::Done; }
  engine::RoutineHandle InitializeRoutine;  // while it runs
  std::int32_t levelAttempt = 0;            // how often this race has been started on this device
  std::int32_t BillboardFlipbook_AnimationElapsedId = 0;
  // Without a site template on the run record's starting site.
  engine::Routine Initialize(engine::Asset<SiteTemplate> siteTemplate);
  void SetInitializeState(std::int32_t value);

  // --- runners (session/Characters.cpp)

  // A new character. The selected one is the player's: it is made once, outlives the scenes, and is dressed anew the
  // next time. `accessoryOverride`, `gadget` and `forceGadgetDisplay` change nothing.
  static TransformRef InstantiatePlayer(Character character,
      AccessoryType accessoryOverride,
      bool isSelected,
      CharacterType characterType,
      bool clearPreviousAtlases = false,
      bool asyncMeshCombine = false,
      std::int32_t overrideBodyColorIndex = -1,
      std::int32_t overrideSkinIndex = -1,
      std::string_view gadget = {},
      bool forceGadgetDisplay = false);
  // Makes one if it has none.
  static void attachShadow(MainCharacterController& character);
  // Writes the player's looks into the header of the recording.
  static void FillCustomizationChoices(
      GhostDataRecorder& ghostDataRecorder, const engine::Asset<CharacterRendererAsset>& rendererAsset);
  // Opponents that play made-up runs, for measuring.
  std::vector<engine::Ref<engine::SceneObject>> SpawnGhostPlaybackControllers(std::int32_t amount, bool isMainChar);

  // --- the start of a race (session/RaceStart.cpp)

  bool RunStarted = false;                   // the display is up
  bool updateMultiplayerController = false;  // from "go" on
  // From the lobby to the countdown.
  engine::Routine MultiplayerPrepare();
  // Starts the countdown.
  void StartMultiplayer();
  void StartAutopilotBots();
  void CheckPlayerTooFarBeforeMultiplayerAnimationsFinished();

  // --- the end of a run (session/RunEnd.cpp, session/Finish.cpp)

  bool RunEnding = false;       // the runner has begun its end
  bool RunGoalReached = false;  // the player's finish sequence has begun
  bool runEndedCalled = false;
  Analytics::GAME_RESULT runEndedResult{};
  Vector3 finishBlockPosition;  // known once the player is in that block
  // Seconds at a standstill behind the line, before and after the camera turns.
  float endDelay1 = 1.5f;
  float endDelay2 = 3.5f;

  // Once a run: records, results, the save.
  void RunEnded(Analytics::GAME_RESULT gameResult);
  // Uploads and stores the player's run, as far as the feature switches say so.
  void SaveGhostDataAsync(GhostDataRecorder& ghostDataRecorder, std::int32_t distanceTravelled);
  static std::int64_t GetRandomRunId(engine::MersenneTwister& mtRandom);  // at least 1
  std::int32_t CurrentRunScore() const;
  // Brings a bot to a standstill behind the line.
  engine::Routine PlayCharacterFinishSequence(engine::Ref<MovementController> controller);
  // The same for the player, while the bots are fetched; then it leaves the level.
  engine::Routine MultiplayerFinishSequence();
  void DestroyAllBotSceneObjects();

  // --- effects (effects/Effects.cpp)

  std::array<std::unique_ptr<Quennet::Base::ObjectPool>, 45> EffectPools;  // by their kind
  engine::Ref<engine::SceneObject> goEffects;                              // their parent
  std::vector<engine::Ref<engine::ParticleSystem>> emojiParticles;
  engine::Ref<EmojiParticleInfo> emojiParticleInfo;

  // The job fills the pool until so many are free.
  JobQueue::Job CreateEffectPool(ResourceNames::EffectTemplates effectType,
      std::int32_t capacity,
      TransformRef parent,
      std::int32_t ensureCountAvailable);
  // None when the site has no pool for it, or with `usePoolOnly` none to spare. Duration 0: the effect's own.
  engine::Ref<EffectPlayer> PlayEffect(ResourceNames::EffectTemplates effectType,
      Vector3 pos,
      TransformRef followTarget = {},
      engine::Ref<LaneObject> laneObject = {},
      float duration = 0,
      bool fixedPos = false,
      bool unscaledDeltaTime = false,
      bool usePoolOnly = false);
  engine::Ref<EffectPlayer> PlayEffectUnpooled(ResourceNames::EffectTemplates effectType,
      Vector3 pos,
      TransformRef followTarget = {},
      engine::Ref<LaneObject> laneObject = {},
      float duration = 0,
      bool unscaledDeltaTime = false);
  static void PositionAndPlayEffect(engine::Ref<EffectPlayer> effectPlayer,
      Vector3 pos,
      TransformRef followTarget,
      engine::Ref<LaneObject> laneObject,
      float duration,
      bool fixedPos,
      bool unscaledDeltaTime);
  // So many emojis of these kinds, one after the other, and the text unless it is empty.
  void PlayEmoji(EmojiTypeFlags types, std::int32_t count, std::string_view actionName);
  void EmitEmojiByIndex(std::int32_t index);

  // --- the sounds of the player's character; for all others they do nothing (effects/CharacterSounds.cpp)

  using SoundClip = Quennet::Base::AudioEffectClips;
  using LoopingClip = Quennet::Base::AudioEffectLoopingClips;
  bool IsMuteFidget = false;
  LoopingClip currClip{};  // the last one started

  // Volume 0: the clip's own.
  void PlayCharacterSound(
      SoundClip clip, bool isPlayerCharacter, bool force = false, float customVolume = 0, bool randomPitch = false);
  void PlayCharacterSoundLooping(LoopingClip clip, bool isPlayerCharacter);
  void StopCharacterSoundLooping(LoopingClip clip, bool isPlayerCharacter);
  void StopCharacterSoundLoopingWithFade(LoopingClip clip, bool isPlayerCharacter);
  // One of a family, never the same twice in a row.
  void PlayBoostSound(bool isPlayer);
  void PlayCollisionSound(bool isPlayer);
  void PlayCollisionKonckdownSound(bool isPlayer);
  void PlayDoubleJumpAndTrampolineSound(bool isPlayer);
  void PlayFallMistSound(bool isPlayer);
  void PlayWindowBreakSound(bool isPlayer);
  void PlayGoalSound(bool isPlayer);
  void PlayRotoSound(bool isPlayer);
  void PlayRotoReleaseSound(bool isPlayer);
  void PlayZiplineActivateSound(bool isPlayer);
  void PlayFidgetSound(bool isPlayer, std::int32_t type);  // 0 to 2: that one
  // Any of a family.
  static void PlayEquipSkinSound(bool isPlayer = true);
  static void PlayEquipShoeSound(bool isPlayer = true);
  static void PlayEquipGloveSound(bool isPlayer = true);
  static void PlayEquipBackSound(bool isPlayer = true);
  static SoundClip NextClipRandomize(std::span<const SoundClip> clips, SoundClip& prevClip);
  static void PlayRandomizedClip(std::span<const SoundClip> clips);

  void onCreate() override;
  void onStart() override;
  void onFrame() override;
  void onDestroy() override;

  FIELDS(Level, JunctionRotator, levelBackground, energyController, curveController, raceRanking, FlashMaterial)

private:
  void advanceRunClock();
  void advanceGeneration();
  void advanceFog();
  void advanceRace();
  std::int32_t countQueued(const BlockPromise& promise);
  bool isOnPlayersRoute(const BlockPromise& promise) const;
  void keepDefaultBackground();

  float checkCurrentBlockDelay = 0;
  bool multiplayerObstaclesSynced = false;
  std::shared_ptr<JobQueueJobs::LevelController_CheckActivesForPooling> MyJobCheckActivesForPooling;
  Int16SmallDictionary<engine::Asset<engine::Texture>> SiteBackgroundTextures{5};
  engine::Asset<engine::Material> terrainMaterial;
  engine::Asset<engine::Texture> defaultTerrainTexture;
  engine::Asset<::RaceResultAsset> raceResultAsset;
  // Each family of sounds avoids its last one.
  SoundClip prevBoostClip{}, prevCollisionClip{}, prevCollisionKonckdownClip{}, prevJumpAndTrampolineClip{},
      prevWindowBreakClip{}, prevGoalClip{}, prevRotoReleaseClip{}, prevRotoClip{}, prevZiplineActivateClip{},
      prevFidgetClip{};
};
