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
enum class GameResult : std::uint8_t;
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

// Runs one race or free run. The level scene has one instance, other scenes have none. It builds the track ahead of the
// runners and releases it behind them, keeps the run clock and the random streams, and defines where lanes and layers
// lie. The heading of each section names the .cpp file that defines its functions. Main thread only.
class LevelController : public engine::Behaviour {
public:
  using Vector3 = engine::Vector3;
  using TransformRef = engine::Ref<engine::Transform>;
  using Promise = std::shared_ptr<BlockPromise>;
  static constexpr float infinity = std::numeric_limits<float>::infinity();

  static inline engine::Ref<LevelController> instance;

  LevelController();
  ~LevelController() override;

  // --- objects of the run

  // The scene file sets these members.
  TransformRef Level;            // the parent of all blocks
  TransformRef JunctionRotator;  // the pivot about which the track turns
  engine::Ref<Background> levelBackground;
  engine::Ref<EnergyController> energyController;
  engine::Ref<CurveController> curveController;
  engine::Ref<RaceRankingHandling> raceRanking;
  engine::Asset<engine::Material> FlashMaterial;  // replaced by a copy when the level starts

  engine::Ref<engine::SceneObject> MainCamera;
  engine::Ref<MainCharacterController> MainCharacterController_;  // the player's; null until it is created
  engine::Ref<MeshCombinerOlvex> MyMeshCombiner;
  // Null outside of races.
  std::shared_ptr<MultiplayerController> multiplayerController;
  engine::Ref<UiCanvas_GamePlay> gameplayCanvas;  // null until the lobby ends
  engine::Ref<PlayerSkills> playerSkills;         // exists from the lobby to the finish line
  static inline std::int32_t currentSpawnCount = 0;
  Vector3 playerPosition() const;

  // --- the frame (LevelController.cpp)

  // The run clock in microseconds. It stamps recorded events and moves timed obstacles. It stays at 0 until the
  // start-up is over.
  std::int32_t runDurationMicros = 0;
  std::int32_t runDurationDeltaMicros = 0;  // added in this frame
  float runDurationMicrosFraction = 0;
  float runDurationDeltaTimeMultiplier = 0;

  JobQueue MyJobQueue;
  // The time that `MyJobQueue` may use in a frame: the frame time multiplied by `timeForJobsMultiplier`, limited to the
  // range from `minTimeForJobs` to `maxTimeForJobs` (seconds).
  static constexpr float timeForJobsMultiplierDefault = 0.2f, maxTimeForJobsDefault = 1 / 150.0f;
  float timeForJobsMultiplier = timeForJobsMultiplierDefault;
  float minTimeForJobs = 0.003f;
  float maxTimeForJobs = maxTimeForJobsDefault;
  void UpdateMyJobQueue(float secondsUsed);
  void UpdateBlocks(float deltaTime);

  // Called with the whole metres that a runner has advanced. Only the player's distance drives the building and the
  // release of the track.
  void PlayerMovedForward(std::int32_t distance, CharacterType characterType);
  void CheckEnablePathSliceBuilder();
  // Creates the lists, pools and random streams. Called once, in the start-up.
  void AwakeDelayed();

  // The frame rates measured in this run. The `RenderTimeCollector` on the camera writes them.
  std::int32_t avgFpsCount = 0;  // number of samples
  std::int32_t avgFpsTotal = 0;  // sum of the samples
  std::int32_t minFps = 0;       // 0 if not measured yet
  std::string averageFpsString;  // the samples, separated by commas
  std::int32_t averageFramesPerSecond() const;
  std::int32_t AverageFramesPerSecond() const;  // never below 1

  // --- random numbers: the same seed gives the same level (LevelController.cpp)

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
  // Returns a number from `minInclusive` to `maxInclusive`. Neither may be negative.
  static std::int32_t RandomInt(std::int32_t minInclusive, std::int32_t maxInclusive, std::uint8_t randomGenIndex);
  static float RandomFloat(std::uint8_t randomGenIndex);  // 0 to 1, both included
  // Returns one of the three middle lanes. The overload without a parameter uses the engine's own random source.
  static LANE GetRandomLane(std::uint8_t randomGenIndex);
  LANE GetRandomLane() const;
  void RandomizeSpawnPoint();

  // --- small services (LevelController.cpp)

  Enums::PLAYMODE playMode() const;
  std::int32_t qualifierIndex() const;
  engine::Asset<::RaceResultAsset> RaceResultAsset();
  bool IsTrophyRoadShown() const;
  // Both report the player's new movement state to the `LikesSystem`, which lets the audience react.
  void PlayerMovementStateChanged(MOVEMENTSTATE state);
  void ShowActionText(MOVEMENTSTATE state);
  // These three do nothing unless `isPlayer` is true and `playerSkills` exists.
  void ConsumeStamina(float amount, bool isPlayer);
  void AddStamina(float amount, bool isPlayer);
  void StopAllSkills(bool isPlayer);
  GameMode CurrentGameMode{};
  void ChangeGameMode(GameMode newGameMode, float changeDistance, bool checkControls);
  void EndGameMode(float changeDistance);
  static std::int32_t ConvertStuntScoreToCoins(std::int32_t score) { return score / 100; }
  static TransformRef InstantiateRotoNPC();  // creates a rescue drone
  void GetCameraReferences();
  float timeLastInSuperHero = -infinity;
  float timeLastTeleport = -infinity;

  // --- lanes and layers (track/Geometry.cpp)

  // Metres. Set when the tuning asset is loaded.
  static inline float LaneWidth = 0;
  static inline float LayerHeight = 0;
  std::int32_t CurrentLaneCount = 3;  // of the block that the player is in
  float CurrentGroundY = 0;           // height of the running surface
  float CurrentMaxCameraY = 12;

  // Returns 0 if there is no level.
  static float GetGroundYPos() { return instance ? instance->CurrentGroundY : 0; }
  static std::int32_t MinLane() { return -MaxLane(); }
  static std::int32_t MaxLane() { return instance ? instance->CurrentLaneCount / 2 : 0; }
  void ChangeGroundYPos(float change, float /*cameraYMax*/) { CurrentGroundY += change; }
  void SetGroundYPos(float value) { CurrentGroundY = value; }
  void SetCameraMaxY(float) {}

  static std::int32_t GetWorldLane(std::int32_t laneIndex, std::int32_t laneCount) { return laneIndex - laneCount / 2; }
  static bool IsLaneNextTo(std::int32_t lane1, std::int32_t lane2) { return lane1 - lane2 < 2 && lane2 - lane1 < 2; }
  static bool IsLaneOutOfBounds(std::int32_t lane) { return lane < MinLane() || lane > MaxLane(); }
  // Returns the x of the centre of an object that is `objectWidth` lanes wide. A width of 2 lies between two lanes; a
  // width of 3 or 5 always lies in the middle of the track.
  static float GetLaneXPos(std::int32_t lane, std::uint8_t objectWidth);
  static float GetLaneXPos(LANE lane, std::uint8_t objectWidth) {
    return GetLaneXPos(std::int32_t{engine::toInt(lane)}, objectWidth);
  }
  // Returns the nearest lane that the track has at present.
  static std::int32_t GetClosestLane(float xPosition);
  static Vector3 GetObjectRotation(LANE) { return {}; }

  // Returns the layer whose height above the current ground is nearest to `yPos`.
  static LAYER GetLayer(float yPos);
  static float GetLayerYPos(LAYER layer) { return GetGroundYPos() + GetObjectYPos(layer); }
  static float GetLayerYPos(float yPos) { return GetLayerYPos(GetLayer(yPos)); }
  static float GetObjectYPos(LAYER layer);  // height above the ground
  // `GetLayerYFloor` rounds `y` down to a multiple of `multiplier` layers, but a `y` less than a tenth of a step below
  // a multiple gives that multiple. `GetLayerYCeil` returns the multiple after it.
  static float GetLayerYFloor(float y, std::int32_t multiplier);
  static float GetLayerYCeil(float y, std::int32_t multiplier);
  // Returns -5 to 6 for the indexes 0 to 11. Logs an error and returns 5 for any other index.
  static std::int32_t GetUniqueLayer(std::int32_t index);
  static LAYER ConvertOldLayerToNew(LAYER layer);

  // --- the route (track/Route.cpp)

  // All blocks that have been chosen for the track, built or not, the oldest first.
  std::vector<Promise> ActiveBlocks;
  Promise lastBlockPromise;
  engine::Ref<Block> currentBlock;  // the block under the player, updated every 0.25 s
  TransformRef BlockObjectTemplate;
  std::int32_t ActivatedBlocksCounter = 0;  // number of blocks made so far
  float zPosForNextBlock = 0;               // z at which the next block will be placed
  float zPosFarActivated = 0;               // z at which the built track ends
  float BlockGenYPosition = 0;
  std::uint8_t BlockGenSpeedIncrease = 1;  // the speed step for which blocks are chosen
  // The player waits while less than this many metres of track are built ahead.
  static constexpr float MinimumDistanceAvailableDefault = 50;
  float MinimumDistanceAvailable = MinimumDistanceAvailableDefault;
  float smallestCharacterPosZ = 0;  // z of the last runner; `MultiplayerController` writes it
  float slowestRunnerZ() const;     // outside of a race, the player's z
  // No block is added until the player has passed this z. Minus infinity: blocks are added freely.
  float BlockGenerationOnHoldUntil = -infinity;
  // The value of `BlockGenerationOnHoldUntil` until the block that causes the hold is built.
  static constexpr float provisionalHold = std::numeric_limits<float>::max();
  // The start and the end of the transition block that the player has to take; infinity if there is none.
  float forcedTransitionBlockNearZ = infinity;
  float forcedTransitionBlockFarZ = infinity;
  void clearForcedTransition() { forcedTransitionBlockNearZ = forcedTransitionBlockFarZ = infinity; }
  // Counters in metres. Each one starts its check when it is high enough.
  std::int32_t checkPlayerPosDistanceCounter = 0;
  std::int32_t checkSiteChangeDistanceCounter = 0;
  std::int32_t checkActivesForPoolingDistanceCounter = 0;
  std::int32_t speedUpDistanceCounter = 0;
  float PlayerOutsideOfBoundsDistance = 0;              // metres; minus infinity while the player is being brought back
  std::int32_t nextStartBlockIncreasesSpeedPlayer = 0;  // speed steps that the runner still has to take
  std::int32_t forceInstantiateLanePieces = 0;
  std::int32_t checkpointSpawned = 0;

  // Queues the next block. Returns its length in metres, or 0 if no block was queued.
  std::int32_t CheckPlayerPosition();
  void ResetCheckPosDistanceCounter(float distanceAdded);
  void NewBlockQueued(const Promise& blockPromise, MovementDirection direction);
  float LastActiveBlockPosZ() const;  // end of the built main route; 0 if nothing is built
  float LastBlockPosZ() const;        // end of the chosen main route, built or not
  bool AllBlocksActivated() const;
  bool WaitingToEnterJunction() const { return WaitingToEnterJunctionNoActiveCheck() && AllBlocksActivated(); }
  bool WaitingToEnterJunctionNoActiveCheck() const { return BlockGenerationOnHoldUntil != -infinity; }
  engine::Ref<Block> GetBlockFromPositionZ(float posZ, bool alternativeRoute) const;
  void CheckCurrentBlockChanged();
  void SetCurrentBlock(engine::Ref<Block> block);
  // Describes the player's block and the next one, for error reports. Returns an empty string if the player is in no
  // block.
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

  engine::Asset<SiteTemplate> CurrentSiteTemplate;  // the site whose blocks are being queued
  // The fog changes from the first site's to the second site's while `SiteCustomColorEffect` goes from 0 to 1.
  engine::Asset<SiteTemplate> SiteTemplateForFog;
  engine::Asset<SiteTemplate> NextSiteTemplateForFog;
  float SiteCustomColorEffect = 1;
  SiteFlags unlockedSitesFlag{};  // the sites that a change may lead to
  Site nextOptionalSiteEntrance{};
  // Metres of track to be queued before the site may change, and the metres to add after an early, optional attempt.
  float siteDistanceTimer = 0;
  float siteDistanceTimerOnHold = 0;
  std::int32_t ChangeSiteOngoingCount = 0;

  static engine::Asset<SiteTemplate> GetSiteTemplate(Site site);
  Site CurrentSite() const;
  // `Site::None` stands for the current site.
  ::UsingPredefinedBlocks UsingPredefinedBlocks(Site site) const;
  void CheckChangeSiteTimer();
  void SetSiteDistanceTimer(Site site, float distanceUsed);
  static bool AlwaysTryOptionalSiteChangeFirst(Site site);
  // Queues the job that replaces the track ahead by track of `newSite`.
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
  // Remembers the texture that `material` has now and restores it when the level ends.
  void rememberTerrain(const engine::Asset<engine::Material>& material);

  // --- junctions (track/Junctions.cpp)

  bool RotatingWithJunction = false;
  // Turns the track until the branch in `JunctionDirection` leads straight ahead.
  void JunctionEntered(Quennet::Base::GLOBALTYPE JunctionDirection, const Promise& blockPromise, Site site);

  // --- restarting the track (track/GenerationRestart.cpp)

  // The new track waits while this is true. Whoever calls `StartSuperHeroLanding` clears it.
  bool LevelGenerationPausedState1 = false;
  bool RestartLevelGenerationDone = false;
  JobQueue::Job StartSuperHeroLanding();

  struct PowerupSpawnLimit {
    float LimitWorldPosZ = 0;
    float LastSpawnWorldPosZ = 0;
  };
  std::array<PowerupSpawnLimit, 10> PowerupSpawnLimits;  // indexed by `POWERUPSPAWNGROUP`
  void ResetPowerUpLimits();

  // --- operations on many lane objects (track/Sweeps.cpp)

  static constexpr std::string_view ReasonOfDeath_Hole = "Hole";
  std::string reasonOfDeath;
  std::vector<engine::Ref<LaneObject>> laneObjectsFlyingOff;
  std::vector<engine::Ref<LaneObject>> disabledObjects;
  Int16SmallDictionary<std::shared_ptr<Quennet::Base::ObjectPool>> DictObjectPools{10};  // indexed by `LaneObjectType`

  // Returns the lane objects of the player's block and of the blocks ahead that begin before `cutOffZ`.
  std::vector<engine::Ref<LaneObject>> GetLaneObjectsInRange(float cutOffZ) const;
  // Removes the lane objects up to `cutOffZ`. Returns true if there were any and all of them can be destroyed.
  bool DisableLaneObjectsInCurrentBlock(float cutOffZ, bool flyOff, bool force, bool recordDisabled);
  // Removes the lane objects one after the other. With `allowMoveToSafeLane`, the player is moved out of the way of an
  // object that has to stay.
  void DisableLaneObjectsInCurrentBlockAsync(float cutOffZ, bool flyOff, bool forceDestroy, bool allowMoveToSafeLane);
  void ClearFlyingLaneObjects();
  void RotateAllCollectables();
  // Sets the timed obstacles to the phase that the run clock gives. Only the first call does so, unless `force` is
  // true.
  void SyncLaneObjects(bool force);
  static void CheckAndClearObjectPool(Quennet::Base::ObjectPool* pool);

  // --- knock-backs and thrown coins (Flights.cpp)

  void FlyCharacter(TransformRef obj, bool isPlayer, CollisionAnimType collisionAnimType, bool useUnscaledDeltaTime);
  void FlyCharacterBack(TransformRef obj, bool checkLandingPos, bool unscaledDeltaTime);
  void FlyCharacterSide(TransformRef obj, bool right, bool checkLandingPos, bool unscaledDeltaTime);
  // Ignores the height of `target`: the object lands on the ground or, with `checkLandingPos`, on the object that
  // stands there.
  engine::RoutineHandle FlyObjectToPos(TransformRef obj,
      Vector3 target,
      float duration,
      float arcHeight,
      bool checkLandingPos,
      float bounceReduction,
      std::int32_t maxBounces,
      bool disableObjects,
      bool unscaledDeltaTime);
  // A `movementSpeed` of 0 follows the player's speed.
  MoveTowardsTarget& FlyCoinToPosition(
      engine::Ref<LaneObject> coin, Vector3 target, float movementSpeed, bool checkLandingPos);
  // Returns `target` moved to another lane if it lies in a hole, and raised to the top of the object that stands there.
  Vector3 CheckLandingPosition(engine::Ref<LaneObject> landingObj, Vector3 target) const;

  // --- the start-up (session/StartUp.cpp)

  std::int32_t InitializeState = 0;  // a value of `LevelInitializeState`, or a number between two of them
  bool InitializeDone() const { return InitializeState >= LevelInitializeState::Done; }
  engine::RoutineHandle InitializeRoutine;  // empty unless the start-up is running
  std::int32_t levelAttempt = 0;            // how often this race has been started on this device
  std::int32_t BillboardFlipbook_AnimationElapsedId = 0;
  // With a null `siteTemplate`, the level starts in the `levelStartingSite` of the `RuntimeStatistics`.
  engine::Routine Initialize(engine::Asset<SiteTemplate> siteTemplate);
  void SetInitializeState(std::int32_t value);

  // --- runners (session/Characters.cpp)

  // Creates a character. The selected one (`isSelected`) is the player's: it is created once, survives a change of
  // scene, and only gets new looks in later calls. `accessoryOverride`, `gadget` and `forceGadgetDisplay` have no
  // effect.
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
  // Creates the shadow of `character` if it has none.
  static void attachShadow(MainCharacterController& character);
  // Writes the player's looks into the header of the recording.
  static void FillCustomizationChoices(
      GhostDataRecorder& ghostDataRecorder, const engine::Asset<CharacterRendererAsset>& rendererAsset);
  // Creates opponents that play made-up runs, for performance measurements.
  std::vector<engine::Ref<engine::SceneObject>> SpawnGhostPlaybackControllers(std::int32_t amount, bool isMainChar);

  // --- the start of a race (session/RaceStart.cpp)

  bool RunStarted = false;                   // the gameplay display is shown
  bool updateMultiplayerController = false;  // from "go" on
  // Runs from the lobby to the countdown.
  engine::Routine MultiplayerPrepare();
  // Starts the countdown.
  void StartMultiplayer();
  void StartAutopilotBots();
  void CheckPlayerTooFarBeforeMultiplayerAnimationsFinished();

  // --- the end of a run (session/RunEnd.cpp, session/Finish.cpp)

  bool RunEnding = false;       // the runner has begun its end
  bool RunGoalReached = false;  // the player's finish sequence has begun
  bool runEndedCalled = false;
  GameResult runEndedResult{};
  Vector3 finishBlockPosition;  // set when the player enters the finish block
  // Seconds that the player stands behind the finish line, before and after the camera turns.
  float endDelay1 = 1.5f;
  float endDelay2 = 3.5f;

  // Ends the run: updates records and results, and saves. A second call only logs an error.
  void RunEnded(GameResult gameResult);
  // Uploads and stores the player's run, as far as the feature switches say so.
  void SaveGhostDataAsync(GhostDataRecorder& ghostDataRecorder, std::int32_t distanceTravelled);
  static std::int64_t GetRandomRunId(engine::MersenneTwister& mtRandom);  // never below 1
  std::int32_t CurrentRunScore() const;
  // Brings a bot to a standstill behind the finish line.
  engine::Routine PlayCharacterFinishSequence(engine::Ref<MovementController> controller);
  // Brings the player to a standstill while the remaining bots are moved to the finish line, then leaves the level.
  engine::Routine MultiplayerFinishSequence();
  void DestroyAllBotSceneObjects();

  // --- effects (effects/Effects.cpp)

  std::array<std::unique_ptr<Quennet::Base::ObjectPool>, 45> EffectPools;  // indexed by `EffectTemplates`
  engine::Ref<engine::SceneObject> goEffects;                              // the parent of the pooled effects
  std::vector<engine::Ref<engine::ParticleSystem>> emojiParticles;
  engine::Ref<EmojiParticleInfo> emojiParticleInfo;

  // Queues and returns the job that fills the pool until `ensureCountAvailable` effects are free.
  JobQueue::Job CreateEffectPool(ResourceNames::EffectTemplates effectType,
      std::int32_t capacity,
      TransformRef parent,
      std::int32_t ensureCountAvailable);
  // Returns null if the site has no pool for `effectType` or, with `usePoolOnly`, if no pooled effect is free. A
  // `duration` of 0 keeps the effect's own duration.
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
  // Shows `count` emojis of random kinds among `types`, one after the other, and the text `actionName` unless it is
  // empty.
  void PlayEmoji(EmojiTypeFlags types, std::int32_t count, std::string_view actionName);
  void EmitEmojiByIndex(std::int32_t index);

  // --- sounds of the player's character; they do nothing for other characters (effects/CharacterSounds.cpp)

  using SoundClip = Quennet::Base::AudioEffectClips;
  using LoopingClip = Quennet::Base::AudioEffectLoopingClips;
  bool IsMuteFidget = false;
  LoopingClip currClip{};  // the last looping clip that was started

  // A `customVolume` of 0 keeps the clip's own volume.
  void PlayCharacterSound(
      SoundClip clip, bool isPlayerCharacter, bool force = false, float customVolume = 0, bool randomPitch = false);
  void PlayCharacterSoundLooping(LoopingClip clip, bool isPlayerCharacter);
  void StopCharacterSoundLooping(LoopingClip clip, bool isPlayerCharacter);
  void StopCharacterSoundLoopingWithFade(LoopingClip clip, bool isPlayerCharacter);
  // Each of these plays a random clip of its family, never the same one twice in a row.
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
  void PlayFidgetSound(bool isPlayer, std::int32_t type);  // `type` 0 to 2 selects the clip; other values draw one
  // Each of these plays a random clip of its family.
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
  // The last clip played of each family, so that it is not drawn twice in a row.
  SoundClip prevBoostClip{}, prevCollisionClip{}, prevCollisionKonckdownClip{}, prevJumpAndTrampolineClip{},
      prevWindowBreakClip{}, prevGoalClip{}, prevRotoReleaseClip{}, prevRotoClip{}, prevZiplineActivateClip{},
      prevFidgetClip{};
};
