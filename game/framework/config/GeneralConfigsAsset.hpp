/*
 * Holds the numbers and tables that tune the game as plain records with default values, which the
 * base class can fill from JSON. The FIELDS lists tell its reader and writer which members belong
 * to the stored form; a member left out of them exists at runtime only. Several tables carry no
 * usable key: the position of a row decides what it applies to, so rows must not be reordered or
 * dropped. After the asset is read, `GetAbTestGroups` picks the list of test groups,
 * `ApplyAbTestGroup` changes a runtime copy, and the game then reads values and flags from the
 * result.
 */
#pragma once

#include "engine/base/Curve.hpp"
#include "engine/graphics/Color32.hpp"
#include "game/framework/config/SerializedConfigAsset.hpp"
#include "game/framework/resources/ResourceNames.hpp"
#include "game/level/objects/CollisionAnimType.hpp"
#include "game/level/objects/LaneObjectType.hpp"
#include "game/level/objects/PowerupSpawnGroup.hpp"
#include "game/level/track/RandomWeight.hpp"
#include "game/level/track/Site.hpp"
#include "game/opponents/ghosts/GhostDataFindMode.hpp"
#include "game/persistence/save/SaveValues.hpp"
#include "game/presentation/characters/Character.hpp"
#include "game/runner/movement/BasicRunnerSettings.hpp"
#include "game/ui/text/LocId.hpp"
#include "game/util/gameplay/Value.hpp"
#include "game/util/maths/Ranged.hpp"

#include <limits>
#include <string>
#include <vector>

// Declarations are enough here, since these types appear only as arguments of `engine::Asset` or
// as a reference. Including their headers would make every user of this one compile them too.
class BlockInfo;
class GadgetData;
class ResLoad;

// The numbers, curves and tables that tune the game. The ones in use are in ResLoad::instance->GeneralConfigs. The
// server may replace this asset, and A/B tests change some values in a copy. Fields and records marked "unread" have no
// effect.
class GeneralConfigsAsset : public SerializedConfigAsset {
public:
  // Defined in the .cpp file; otherwise every file that reads a value would have to compile them for about forty lists.
  GeneralConfigsAsset();
  ~GeneralConfigsAsset() override;

  // clang-format off
  ENUM_IN_CLASS(BOOLEANFLAGS, std::int32_t,
       None, ForcedAdsEnabled, ForcedAdsOnGiveUp, ObjectBatchingEnabled = 4, ObjectBatchingCombine = 8,
       ObjectBatchingColors = 16, MissionEnergyDisabled = 32, MissionEnergyDecreaseOnLossOnly = 64, TightEnergy = 128,
       ResetDailyMissionProgressShownEveryRun = 256, KeepBlockRandomizationListBetweenRuns = 512,
       CollectableCurvesScaleWithSpeed = 1024, DisableMirroredBlocks = 2048, CanPauseDuringStunt = 4096,
       HideNearMissText = 8192, ShowStuntFailText = 16384, ShowStuntFailScore = 32768,
       PerMissionHealthSpawnDistance = 65536, PerMissionMinMaxSpeed = 131072, ApplyMinSpeedImmediately = 262144,
       SimplifiedUIFlow = 524288, ForcedUpdate = 1048576, DontSpawnExtraHealth = 4194304,
       EnableDestructionRange = 8388608, EnableInstakill = 16777216, NoRandomizeTransitionOrder = 33554432,
       UseOneStarMissions = 67108864, ShowLeaderboardOnApplicationStart = 134217728, SpeedPerStar = 268435456,
       ShowLeaderboardAfterMission = 536870912, ShowLeaderboardAfterFreeRun = 1073741824)

  ENUM_IN_CLASS(BOOLEANFLAGS2, std::int32_t,
       None, DisableGhostDataDownload, NoContinueIfQualified, MeshCombine_IncludeInactiveMeshes = 4, ConcealStages = 8)

  // The values that an A/B test can change.
  ENUM_IN_CLASS(AB_TEST_VALUES_FLOAT, std::int32_t,
       None, MovementSpeedMult_Basic, MovementSpeedMultMax_Basic, MovementSpeedMultEverything, MovementSpeedAbs_Basic,
       MovementSpeedAbsMax_Basic, MovementSpeedAbsEverything, CharacterScale, JunctionRotationTime, StuntBlockSpacing,
       MissionWinFlashOnDuration, MissionWinFlashOffDuration, MultiplayerDeltaNeededToDeadGhostToChangePosition, MAX)

  ENUM_IN_CLASS(AB_TEST_VALUES_INT, std::int32_t,
       None, MissionEnergyMax, MissionEnergyRecoveryInterval, ChestTimerHours, SpeedIncreaseSteps,
       RunSpeedIncreaseDistance, MaxBlocksAvailableInList, GameEndAdMultiplier, SingleRunBonusCoins,
       MissionDefaultMinSpeed1, MissionDefaultMaxSpeed1, MissionDefaultMinSpeed2, MissionDefaultMaxSpeed2,
       MissionDefaultMinSpeed3, MissionDefaultMaxSpeed3, SetAllCharacterPrices, MissionEnergyInitialAmount,
       RunCountForForcedAd = 24, StartupSequenceIndex, MPAvailabilityAfterMissionId, MaxSimultaneousResourceLoads,
       GhostDataFindMode, AiDifficultyGroup, VictoryRoadGroup, GadgetConfigGroup, MAX)

  ENUM_IN_CLASS(AB_TEST_VALUES_COLOR, std::int32_t, None, ObjectRandomizeColorPalette, MAX)
  ENUM_IN_CLASS(AB_TEST_VALUES_CURVE, std::int32_t, None, MAX)
  ENUM_IN_CLASS(ShopItemType, std::int32_t, None, PossibleFreeItems)

  // The places where an offer can appear.
  ENUM_IN_CLASS(IAPPlacement, std::int32_t,
       None, MainMenuLeft, MainMenuRight, MenuBackgroundCharacter, ContinueWithAd_Autom = 4, MainMenuBottomRight,
       ContinueRun_Autom = 6, GameStart_Autom = 9)
  // The layouts of offers. The names are also those of the templates. Only Bundle creates as many tiles as it needs.
  ENUM_IN_CLASS(OfferLayoutType, std::int32_t,
       Bundle, OneReward, TwoRewards, ThreeRewards, AllButTheFirst, FourRewards, SixRewards)
  // clang-format on

  struct SwipeSettings {
    // Given in centimetres, so the finger has to travel equally far on screens of different pixel
    // density. At the default speed limits of 2.5 cm per second, 0.2 cm are covered in 0.08
    // seconds.
    float SwipeThresholdCentimeter = 0.2f;
    float SwipeThreshold = 40;
    float HoldConfirmDelay = 0.1f;  // seconds, like the cooldowns
    bool SwipeCanInterruptHold = false;
    // Left and right share one limit while up and down have their own, so a vertical swipe can be
    // made stricter without changing how lanes are switched.
    float SwipeDownCmPerSecondThreshold = 2.5f;
    float SwipeUpCmPerSecondThreshold = 2.5f;
    float SwipeLeftRightCmPerSecondThreshold = 2.5f;
    // The wait depends on the direction of the last swipe: by default 0.35 seconds sideways, 0.4
    // down and 0.5 up.
    float CooldownAfterSwipeLeftRight = 0.35f;
    float CooldownAfterSwipeDown = 0.4f;
    float CooldownAfterSwipeUp = 0.5f;
    // Counted in pixels, unlike the centimetre values above, so the real length of this drag
    // varies with the screen.
    std::int32_t UiPixelDragThreshold = 30;
    FIELDS(SwipeThresholdCentimeter,
        SwipeThreshold,
        HoldConfirmDelay,
        SwipeCanInterruptHold,
        SwipeDownCmPerSecondThreshold,
        SwipeUpCmPerSecondThreshold,
        SwipeLeftRightCmPerSecondThreshold,
        CooldownAfterSwipeLeftRight,
        CooldownAfterSwipeDown,
        CooldownAfterSwipeUp,
        UiPixelDragThreshold)
  };

  // The position of a row is what ties it to a character. Moving a row gives its range to another
  // character, even if `character` still holds the old value.
  struct DestructionRangeSettings {
    struct DestructionRange {
      Character character{};  // unread: the index of the row is used instead
      float range = 0;
      FIELDS(character, range)
    };
    // A character without a special range needs a row as well, because leaving one out shifts all
    // later rows by one place.
    std::vector<DestructionRange> destructionRanges;
    FIELDS(destructionRanges)
  };

  struct PowerupSpawnGroupSettings {
    // Editing this value does not hand the settings to another group; only moving the row does.
    POWERUPSPAWNGROUP GroupType{};  // unread: the index of the row is used instead
    float PowerupSpawnDistance = 200;
    float PowerupSpawnDistanceVariance = 50;
    FIELDS(GroupType, PowerupSpawnDistance, PowerupSpawnDistanceVariance)
  };

  // Of this record only `vehicleInfos` has an effect. The other members are still listed in
  // FIELDS, so they are kept when the asset is read and written again.
  struct StuntVehicleSettings {
    // The key in these rows is in use, unlike that of the tables which go by the index of the row.
    struct VehicleInfo {
      VehicleType vehicleType{};
      float characterRotationX = 0;
      float vehicleHeightOffset = 0;
      FIELDS(vehicleType, characterRotationX, vehicleHeightOffset)
    };
    engine::Curve stuntTriggerCurve;      // unread
    engine::Curve stuntJumpCurve;         // unread
    float stuntJumpHeight = 4;            // unread
    float stuntCameraSmootheningY = 1;    // unread
    float stuntCameraOffsetY = -2.5f;     // unread
    float stuntRampHeight = 4.6f;         // unread
    float stuntRampLength = 18;           // unread
    engine::Curve stuntRampCurve;         // unread
    float stuntRampSpeedIncrease = 1.2f;  // unread
    float stuntRampCharXRotation = -25;   // unread
    float stuntFlyHeight = 8;             // unread
    float stuntFlyDuration = 1;           // unread
    float stuntTutorialFlyDuration = 10;  // unread
    float coinCheckRange = 20;            // unread
    // A vehicle without a row gets a rotation and a height offset of 0 from `GetVehicleInfo`. The
    // game goes on, so a forgotten row shows up only in the log and in a badly placed character.
    std::vector<VehicleInfo> vehicleInfos;
    FIELDS(stuntTriggerCurve,
        stuntJumpCurve,
        stuntJumpHeight,
        stuntCameraSmootheningY,
        stuntCameraOffsetY,
        stuntRampHeight,
        stuntRampLength,
        stuntRampCurve,
        stuntRampSpeedIncrease,
        stuntRampCharXRotation,
        stuntFlyHeight,
        stuntFlyDuration,
        stuntTutorialFlyDuration,
        coinCheckRange,
        vehicleInfos)

    // Logs an error and returns zeros if the type is unknown.
    VehicleInfo GetVehicleInfo(VehicleType vehicleType) const;
  };

  // Items are handed around by value, as in the result of `GetSpecialOfferWithPlacement`. Setting
  // `runtimePlacement` on such a copy therefore leaves the lists of the shop as they are.
  struct ShopItem {
    std::string shopID;
    LocId itemName{};
    // Also serves as the mark of a filled item, because `IsEmpty` looks at nothing else. An offer
    // that leaves this at its default counts as empty even if it has a shop ID and contents.
    IntValueFlag nonConsumableSaveValue{};
    std::vector<Value> itemValues;
    LocId offerDescription{};
    LocId secondOfferDescription{};
    std::vector<ResourceNames::Images> itemImages;
    std::vector<LocId> itemNames;
    bool showValueStamp = false;
    LocId valueStampText{};
    std::string valueStampTextArg;
    // Takes effect only together with `availability`: if that is 3, a value of 24 limits the offer
    // to 24 hours, while with the default 0 the number sets no limit.
    std::int32_t availabilityInHours = 0;
    std::int32_t availability = 0;  // 3: limited to `availabilityInHours`
    // Identifies an entry of the save data. The asset itself holds no running time, so replacing
    // the asset does not restart a limit.
    IntValues availabilityHoursSaveValue{};
    // Zero is `Bundle`, so an item that sets no layout gets the one that creates as many tiles as
    // it needs.
    OfferLayoutType layoutType{};
    FIELDS(shopID,
        itemName,
        nonConsumableSaveValue,
        itemValues,
        offerDescription,
        secondOfferDescription,
        itemImages,
        itemNames,
        showValueStamp,
        valueStampText,
        valueStampTextArg,
        availabilityInHours,
        availability,
        availabilityHoursSaveValue,
        layoutType)

    IAPPlacement runtimePlacement{};  // where the offer was shown

    // Needed because offers are returned as items and not as pointers: a default-constructed item
    // has the zero save value, and that is how a caller recognises that there was no offer.
    bool IsEmpty() const { return nonConsumableSaveValue == IntValueFlag{}; }
  };

  struct Shop {
    std::vector<ShopItem> SpecialOffers;
    // The only list that `ShopItemType` can name, so an A/B test reaches an offer by this list and
    // an index. Inserting an item at the front changes which offer such an index means.
    std::vector<ShopItem> PossibleFreeItems;  // one of them is offered from time to time
    std::vector<ShopItem> ShopItems;          // unread
    FIELDS(SpecialOffers, PossibleFreeItems, ShopItems)
  };

  struct WheelOfFortuneSettings {  // unread
    struct Reward {
      GLOBALTYPE type{};
      std::int32_t amount = 0;
      float chanceWeight = 0;
      FIELDS(type, amount, chanceWeight)
    };
    std::int32_t freeSpinsDurationMinutes = 180;
    std::int32_t freeSpinsAmount = 3;
    std::int32_t extraSpinsFromAd = 3;
    std::vector<Reward> rewards;
    FIELDS(freeSpinsDurationMinutes, freeSpinsAmount, extraSpinsFromAd, rewards)
  };

  struct DestructionCoinSettings {
    std::int32_t CoinsFromDestroyedObstacles = 6;  // unread
    float CoinSpawnDistance = 20;
    float CoinSpeedModifier = 60;
    float CoinHeightModifier = 3;
    FIELDS(CoinsFromDestroyedObstacles, CoinSpawnDistance, CoinSpeedModifier, CoinHeightModifier)
  };

  struct CharacterUnlocks {
    struct CharacterUnlockValues {
      // The game derives the character from the position: the row at index 4 is for character 5,
      // whatever is written here. Keep both in step, or the data misleads whoever edits it.
      Character characterType{};  // unread: the index of the row is used instead
      std::int32_t UnlockType = 0;
      std::int32_t UnlockPrice = 0;
      std::int32_t RunBonusAvailabilityLevel = 0;  // unread
      std::int32_t RunsToGetIntoPool = 0;          // unread
      IntValues GetIntoPoolTimerSaveValue{};
      // Whole hours only, so a wait of 90 minutes cannot be expressed.
      std::int32_t GetIntoPoolAfterHours = 0;
      // In spite of its name this is part of FIELDS, so it is read and written with the asset and
      // may already hold a value after loading. `runtimePlacement` of a shop item, in contrast, is
      // not stored.
      std::int32_t UnlockPriceRuntime = 0;
      FIELDS(characterType,
          UnlockType,
          UnlockPrice,
          RunBonusAvailabilityLevel,
          RunsToGetIntoPool,
          GetIntoPoolTimerSaveValue,
          GetIntoPoolAfterHours,
          UnlockPriceRuntime)
    };
    // Character n is at index n - 1. Character 0 has no row and would lead to index -1, so it must
    // be ruled out before the lookup.
    std::vector<CharacterUnlockValues> unlockValues;  // the first entry is for character 1
    // Zero is a real override that sets the price of all characters to 0. That is why "not set"
    // needs a negative number, and why the default is -1 and not 0.
    std::int32_t allCharacterOverridePrice = -1;      // below 0: no override
    FIELDS(unlockValues, allCharacterOverridePrice)
  };

  struct SiteValues {
    struct SiteValue {
      Site site{};
      std::int32_t distance = 0;
      bool tryQuickOptionalSiteChangeFirst = false;
      std::int32_t quickChangeDistance = 0;
      // A site has separate weights for the kinds of choice, so making it rare in forced
      // transitions leaves its share in random picks alone.
      RandomWeight WeightPickByRandom;
      RandomWeight WeightOptionalTransition;
      RandomWeight WeightForcedTransition;
      FIELDS(site,
          distance,
          tryQuickOptionalSiteChangeFirst,
          quickChangeDistance,
          WeightPickByRandom,
          WeightOptionalTransition,
          WeightForcedTransition)
    };
    std::int32_t maxBlocksInAvailableList = 0;
    // Because of the surplus row, the size of the list is not the number of sites: 10 sites mean
    // 11 rows. A loop over the sites must not take its bound from `size()`.
    std::vector<SiteValue> sites;  // the first entry is for site 1; there is one entry more than there are sites
    FIELDS(maxBlocksInAvailableList, sites)
  };

  // The defaults are all 0, so fades, flashes and waits have no length until the asset provides
  // them.
  struct UiSettings {  // all values in seconds
    float MenuLoadingScreenFadeDuration = 0;
    float MissionWinFlashOnDuration = 0;
    float MissionWinFlashOffDuration = 0;
    float TutorialInputDisableTime = 0;
    float MinimumPanelDisplayTime = 0;
    FIELDS(MenuLoadingScreenFadeDuration,
        MissionWinFlashOnDuration,
        MissionWinFlashOffDuration,
        TutorialInputDisableTime,
        MinimumPanelDisplayTime)
  };

  struct GameplayUiSettings {  // unread
    struct GameplayUiQueue {
      // Stored as a plain integer, which spares this header the declaration of the enum. Code that
      // wants the enum has to convert the number.
      std::int32_t itemType = 0;  // RewardQueueItemType
      float displayTime = 0;
      float minDisplayTime = 0;
      float fadeDurationOutSeconds = 0;
      FIELDS(itemType, displayTime, minDisplayTime, fadeDurationOutSeconds)
    };
    float delayAfterQuickItemChange = 0;
    float delayBeforeStuntScoreAppear = 0;
    bool fixedStuntScoreDuration = false;
    float stuntScoreScrollDuration = 0;
    std::vector<GameplayUiQueue> queueSettings;
    float teleporter_wormholeAppearDuration = 0.15f;
    float teleporter_wormholeMinimumDuration = 2;
    float teleporter_wormholeFadeOutDuration = 0.7f;
    FIELDS(delayAfterQuickItemChange,
        delayBeforeStuntScoreAppear,
        fixedStuntScoreDuration,
        stuntScoreScrollDuration,
        queueSettings,
        teleporter_wormholeAppearDuration,
        teleporter_wormholeMinimumDuration,
        teleporter_wormholeFadeOutDuration)
  };

  // The speed steps of three tiers of missions.
  struct MissionSettings {  // unread
    // With the defaults the tiers join end to end: 1 to 2, 2 to 3 and 3 to 5. Changing a single
    // bound opens a gap or an overlap between two neighbours.
    std::int32_t defaultMinSpeed1 = 1;
    std::int32_t defaultMaxSpeed1 = 2;
    std::int32_t defaultMinSpeed2 = 2;
    std::int32_t defaultMaxSpeed2 = 3;
    std::int32_t defaultMinSpeed3 = 3;
    std::int32_t defaultMaxSpeed3 = 5;
    FIELDS(defaultMinSpeed1, defaultMaxSpeed1, defaultMinSpeed2, defaultMaxSpeed2, defaultMinSpeed3, defaultMaxSpeed3)

    // 0 and 1 are the first two tiers; every other index means the last one.
    std::int32_t GetMinSpeed(std::int32_t index) const {
      // There is no range check: the indices 2, 7 and -1 all reach the last branch and give
      // `defaultMinSpeed3`, which is 3 by default.
      return index == 0 ? defaultMinSpeed1 : index == 1 ? defaultMinSpeed2 : defaultMinSpeed3;
    }
    std::int32_t GetMaxSpeed(std::int32_t index) const {
      // Use the same index as for `GetMinSpeed`. Index 1 gives the range 2 to 3 by default, while
      // a minimum for index 2 and a maximum for index 0 would give 3 and 2, a range that is upside
      // down.
      return index == 0 ? defaultMaxSpeed1 : index == 1 ? defaultMaxSpeed2 : defaultMaxSpeed3;
    }
  };

  struct MultiplayerSettings {
    struct MultiplayerReward {  // unread
      std::int32_t minTargetPos = 0;
      std::vector<Value> rewards;
      FIELDS(minTargetPos, rewards)
    };
    // Both members are unread, so what counts about a qualifier is that it exists: `qualifiers`
    // matters through its number of entries.
    struct MultiplayerQualifier {
      std::int32_t targetPosition = 0;                    // unread
      std::vector<MultiplayerReward> multiplayerRewards;  // unread
      FIELDS(targetPosition, multiplayerRewards)
    };
    std::vector<MultiplayerQualifier> qualifiers;
    std::int32_t qualifierOpponentCount = 0;
    std::int32_t maxVisibleCharacters = 15;
    // An A/B test delivers this choice as an integer, through `AB_TEST_VALUES_INT`. The numeric
    // values of the enum must therefore stay the same, or running tests would select another mode.
    GhostDataFindMode ghostDataFindMode = GhostDataFindMode::Random;
    // No finite delta can exceed infinity, so as a threshold the default amounts to "never". The
    // asset or an A/B test has to supply a finite number to change that.
    float deltaNeededToDeadGhostToChangePosition = std::numeric_limits<float>::infinity();
    RangedFloat botTeleToFinishBlockInterval;
    FIELDS(qualifiers,
        qualifierOpponentCount,
        maxVisibleCharacters,
        ghostDataFindMode,
        deltaNeededToDeadGhostToChangePosition,
        botTeleToFinishBlockInterval)
  };

  // This table starts at value 0, unlike those for characters, sites and spawn groups, whose first
  // row is for number 1. The animation with value 3 uses the row at index 3, not 2.
  struct CollisionEffectSettings {
    CollisionAnimType collisionAnimType{};  // unread: the index of the row is used instead
    engine::Vector3 positionOffset;
    engine::Vector3 rotationOffset;
    FIELDS(collisionAnimType, positionOffset, rotationOffset)
  };

  struct PerformanceSettings {
    // Zero cannot be used to stop loading, since it selects the default number just as a negative
    // value does.
    std::int32_t maxSimultaneousResourceLoads = 0;  // 0 or less: the default number
    FIELDS(maxSimultaneousResourceLoads)
  };

  struct CollectableInfo {
    LaneObjectType type{};
    std::int32_t maxCount = 0;
    float minDistance = 0;
    // Stamina and gadget cooldown are separate gains, so one collectable can give both. Leave the
    // one that does not apply at 0.
    float staminaGain = 0;
    float gadgetCooldownDurationReduction = 0;
    FIELDS(type, maxCount, minDistance, staminaGain, gadgetCooldownDurationReduction)
  };

  struct RandomizedObjectInfo {
    LaneObjectType type{};
    float chance = 0;
    FIELDS(type, chance)
  };

  struct BoosterInfo {
    // All numbers of this record start at 0, the maximum included, so the booster gets its
    // capacity, rates and multiplier from the data alone.
    float staminaMax = 0;
    float staminaStart = 0;
    float staminaDrainRate = 0;
    float staminaRegenLimit = 0;
    float staminaRegenTime = 0;
    float speedBoostMultiplier = 0;
    float speedBoostSmoothing = 0;
    float speedBoostStaminaDrain = 0;
    ResourceNames::EffectTemplates speedBoostEffect{};
    float speedBoostDuration = 0;  // unread
    FIELDS(staminaMax,
        staminaStart,
        staminaDrainRate,
        staminaRegenLimit,
        staminaRegenTime,
        speedBoostMultiplier,
        speedBoostSmoothing,
        speedBoostStaminaDrain,
        speedBoostEffect,
        speedBoostDuration)
  };

  struct ParticleInfo {  // all values in seconds
    // As the maximum is unread, this is the interval itself and not the lower end of a random
    // range. Raising only the maximum changes nothing.
    float likesIntervalMin = 0;
    float likesIntervalMax = 0;  // unread
    FIELDS(likesIntervalMin, likesIntervalMax)
  };

  struct InternalTestInfo {
    std::int32_t speedBoostInput = 0;
    FIELDS(speedBoostInput)
  };

  struct TurboInfo {
    // The one member of this record with an effect. The points for single stunts below can be
    // edited without any result in the game.
    float comboResetDuration = 0;
    float wallRunStuntPts = 0;              // unread
    float doubleJumpStuntPts = 0;           // unread
    float breakWindowStuntPts = 0;          // unread
    float startZiplineStuntPts = 0;         // unread
    float onZiplineStuntPts = 0;            // unread
    float wallClimbStuntPts = 0;            // unread
    float cleanJumpStuntPts = 0;            // unread
    float jumpPadStuntPts = 0;              // unread
    float slidingOverObstacleStuntPts = 0;  // unread
    FIELDS(comboResetDuration,
        wallRunStuntPts,
        doubleJumpStuntPts,
        breakWindowStuntPts,
        startZiplineStuntPts,
        onZiplineStuntPts,
        wallClimbStuntPts,
        cleanJumpStuntPts,
        jumpPadStuntPts,
        slidingOverObstacleStuntPts)
  };

  // The changes for one group of an A/B test.
  struct AbTestGroup {
    // A pair of key and value, so a group lists just what it changes, and a value that it does not
    // mention keeps the setting of the asset.
    struct FloatValue {
      AB_TEST_VALUES_FLOAT type{};
      float value = 0;
      FIELDS(type, value)
    };
    // Integers also carry choices, such as `GhostDataFindMode` or the number of a group, since
    // there is no separate list for enums.
    struct IntValue {
      AB_TEST_VALUES_INT type{};
      std::int32_t value = 0;
      FIELDS(type, value)
    };
    struct ColorValue {
      AB_TEST_VALUES_COLOR type{};
      // Selects one entry of the palette, so a group can replace a single colour without repeating
      // the others. It depends on the order of `ObjectRandomizeColorPalette`.
      std::int32_t index = 0;
      // The palette holds `engine::Color`, so this value has to be converted on its way there.
      engine::Color32 value;
      FIELDS(type, index, value)
    };
    // A false `enable` is a change too: it clears a bit. If the asset has 12 (4 + 8), disabling
    // `ObjectBatchingCombine`, which is 8, leaves 4. A flag that should stay as it is must be left
    // out of the list.
    struct Flag {
      BOOLEANFLAGS flag{};
      bool enable = false;
      FIELDS(flag, enable)
    };
    // Kept apart from `Flag` because the two enums use the same numbers: 1 is `ForcedAdsEnabled`
    // in one and `DisableGhostDataDownload` in the other. The separate type keeps a bit from
    // ending up in the wrong field.
    struct Flag2 {
      BOOLEANFLAGS2 flag{};
      bool enable = false;
      FIELDS(flag, enable)
    };
    struct CurveValue {  // unread
      AB_TEST_VALUES_CURVE type{};
      engine::Curve value;
      FIELDS(type, value)
    };
    // These blocks belong to the sites of the loader and not to this asset, which is why
    // `ApplyAbTestGroup` also takes a `ResLoad`.
    struct BlockOverride {
      Site site{};
      engine::Asset<BlockInfo> levelBlocks;
      engine::Asset<BlockInfo> transitionBlocks;
      FIELDS(site, levelBlocks, transitionBlocks)
    };
    // Carries a complete item and not a set of changes, so whatever the replacement should have in
    // common with the old offer must be repeated here.
    struct AbTestValue_ShopItem {
      ShopItemType productType{};
      std::int32_t index = 0;
      ShopItem shopItem;
      FIELDS(productType, index, shopItem)
    };

    std::string groupName;
    // The default suits two groups, as 50 + 50 = 100. A list of more groups needs smaller shares
    // to stay within 100.
    std::int32_t percentageOfUsers = 50;
    std::vector<FloatValue> floats;
    std::vector<IntValue> ints;
    std::vector<ColorValue> colors;
    std::vector<Flag> flags;
    std::vector<Flag2> flags2;
    std::vector<CurveValue> curves;               // unread
    std::vector<std::uint8_t> missionAssetBytes;  // unread
    bool missionAssetNoInPlaceSerialize = false;  // unread
    std::vector<BlockOverride> blockOverrides;
    std::vector<AbTestValue_ShopItem> shop;
    FIELDS(groupName,
        percentageOfUsers,
        floats,
        ints,
        colors,
        flags,
        flags2,
        curves,
        missionAssetBytes,
        missionAssetNoInPlaceSerialize,
        blockOverrides,
        shop)
  };

  std::string ConfigVersionName;
  // In spite of its name this is a setting that is stored with the asset, and not a sign that a
  // test has already been applied.
  bool AbTestApplied = false;  // if set, A/B tests change a new copy of this asset
  std::vector<AbTestGroup> AbTestGroups;
  std::vector<AbTestGroup> AbTestGroupsAndroid;  // replaces `AbTestGroups` unless it is empty
  std::vector<AbTestGroup> AbTestGroupsIos;      // unread
  float JunctionRotationTime = 0;                // unread
  // Has no usable default, unlike the height of a layer: with 0 all lanes would lie on the same
  // line, so the asset must provide it.
  float LaneWidth = 0;                           // metres
  float LayerHeight = 5;                         // metres
  SwipeSettings swipeSettings;
  float FullHitThreshold = 0;  // unread
  float RampSideHitMaxStep = 1;
  float EnergyFromBattery = 0.5f;                 // unread
  float MagnetPullRange = 30;                     // unread
  float MagnetPullSpeedMoreThanPlayerSpeed = 10;  // unread
  float DoubleCoinsMaxDistance = 20;              // unread
  float DoubleCoinsSpawnAnimationSpeed = 1;       // unread
  // Flags are added up: 12 means `ObjectBatchingEnabled` (4) and `ObjectBatchingCombine` (8). The
  // highest named flag is 1073741824, bit 30, so the sum still fits into a signed 32-bit integer.
  std::int32_t BooleanFlags = 0;                  // bits of BOOLEANFLAGS
  std::int32_t BooleanFlags2 = 0;                 // bits of BOOLEANFLAGS2
  std::int32_t MaxPower = 3;
  std::int32_t SpeedIncreaseSteps = 5;
  // With the defaults, five steps of 1800 metres span 9000 metres. Changing either number moves
  // the point at which the speed stops rising.
  std::int32_t RunSpeedIncreaseDistance = 1800;  // metres per step
  std::int32_t MissionEnergyStartValue = 5;      // unread
  std::int32_t MissionEnergyMax = 5;
  std::int64_t MissionEnergyRecoveryInterval = 600;  // unread
  std::int32_t ChestTimerInHours = 3;                // unread
  std::int32_t OpenChestInstantlyCost = 200;         // unread
  std::int32_t ResourceBaseCost = 1000;              // unread
  float CharacterScale = 1;
  float StuntBlockSpacing = 400;       // unread
  std::int32_t FirstStuntMission = 3;  // unread
  float ResumeRunCutOffDistance = 40;
  std::int32_t CoinsFromAd = 200;                        // unread
  std::int32_t TokensFromAd = 1;                         // unread
  std::int32_t gameEndAdMultiplier = 0;                  // unread
  std::int32_t mpCoinsAdMultiplier = 0;                  // unread
  // Sets only the spacing. Whether such adverts may appear at all is a separate question, which
  // `IsForcedAdsEnabled` answers.
  std::int32_t RunCountForForcedAd_Android = 0;          // runs between two interstitial adverts
  std::int32_t RunCountForForcedAd_iOS = 0;              // unread
  // The index is the number of earlier continuations in the run: with 100, 200 and 400, the third
  // one costs 400. The order of the entries is thus the rise in price.
  std::vector<std::int32_t> ContinueRunCostsWithoutAds;  // coins for the first, second … time in a run
  std::int32_t StartupSequenceIndex = 0;                 // unread
  std::int32_t MinimumTimeWatchAd = 10;                  // unread
  bool AlwaysCheckMinimumTimeForReward = false;          // unread
  std::int32_t MPAvailableAfterMission = 0;              // unread
  std::int32_t singleRunBonusCoins = 3000;               // unread
  std::int32_t ShowHintsCount = 5;                       // unread
  float MovementTransitionDuration = 0.1f;
  float CameraNoiseShakeDuration = 2;
  float SPImmortalDuration = 2;     // unread
  float MPImmortalDuration = 3.5f;  // unread
  DestructionRangeSettings destructionRange;
  std::vector<std::int32_t> FreeRunDistanceTargets;                  // unread
  std::vector<std::int32_t> RateMeCheckMissionsCompleted;            // unread
  // Group n is at index n - 1, so group 2 has a row only if there are at least two entries.
  // `GetPowerupSpawnGroupSettings` can return null, so its callers must check the result.
  std::vector<PowerupSpawnGroupSettings> DefaultSpawnGroupSettings;  // the first entry is for group 1
  ::BasicRunnerSettings BasicRunnerSettings;
  StuntVehicleSettings stuntVehicleSettings;
  Shop shop;
  std::vector<engine::Color> ObjectRandomizeColorPalette;
  std::vector<Value> LoginRewards;                // unread
  std::int32_t FreeMysteryChestTimerInHours = 0;  // unread
  WheelOfFortuneSettings WheelOfFortune;          // unread
  DestructionCoinSettings destructionCoinSettings;
  CharacterUnlocks characterUnlocks;
  SiteValues siteValues;
  UiSettings uiSettings;
  GameplayUiSettings gameplayUiSettings;  // unread
  MissionSettings missionSettings;        // unread
  MultiplayerSettings multiplayerSettings;
  std::vector<CollisionEffectSettings> collisionEffectSettings;  // row n is for the animation with value n
  PerformanceSettings performanceSettings;
  std::vector<CollectableInfo> multiplayerCollectables;
  std::vector<RandomizedObjectInfo> randomizedObjects;
  BoosterInfo boosterInfo;
  ParticleInfo particleInfo;
  InternalTestInfo internalTestValues;
  TurboInfo turboInfo;
  float MatchMakingMinimumWaitInSeconds = 3;
  // The leading `::` is needed because the member has the same name as the class and hides it
  // inside this scope.
  engine::Asset<::GadgetData> GadgetData;
  float vfxFadeDuration = 0.2f;

  // Set by A/B tests only.
  std::int32_t AiDifficultyGroup = 0;  // unread
  // Not part of FIELDS, so the stored form does not carry it, nor the groups before and after it.
  // A new asset starts with 0.
  std::int32_t VictoryRoadGroup = 0;   // unread
  std::int32_t GadgetConfigGroup = 0;  // unread

  // Both return true if all bits of `flag` are set.
  bool CheckFlag(BOOLEANFLAGS flag) const { return (BooleanFlags & engine::toInt(flag)) == engine::toInt(flag); }
  // Comparing with the flag and not with 0 lets a caller ask for several bits at once: with 10
  // stored, the mask 3 gives 10 & 3 = 2, which is not 3, so the answer is false. `None` is 0 and
  // gives true.
  bool CheckFlag2(BOOLEANFLAGS2 flag) const { return (BooleanFlags2 & engine::toInt(flag)) == engine::toInt(flag); }
  // True if the game may show adverts that the player has not asked for.
  bool IsForcedAdsEnabled() const;
  // Returns null, and logs an error, if the group has no row.
  const PowerupSpawnGroupSettings* GetPowerupSpawnGroupSettings(POWERUPSPAWNGROUP spawnGroup) const;
  // Returns zeros, and logs an error, if the animation has no row.
  CollisionEffectSettings GetCollisionEffectSettings(CollisionAnimType collisionAnimType) const;
  // At present there are no such offers.
  ShopItem GetSpecialOfferWithPlacement(IAPPlacement, bool, bool) const { return {}; }
  // Has to agree with `GetSpecialOfferWithPlacement`: as long as that returns an empty item, true
  // here would make a caller show an offer without contents.
  bool IsSpecialOfferAvailableWithPlacement(IAPPlacement, bool, bool) const { return false; }

  // Returns a reference to a member, so it must not be used after the asset is gone or its lists
  // have changed.
  const std::vector<AbTestGroup>& GetAbTestGroups() const {
    // The lists are not merged: with three groups in the general list and one in the Android list,
    // the result is that one group.
    return AbTestGroupsAndroid.empty() ? AbTestGroups : AbTestGroupsAndroid;
  }
  // Applies the changes of the group, including those to the blocks of the loader's sites. Works only on a copy that
  // was made at runtime.
  void ApplyAbTestGroup(const AbTestGroup& group, ResLoad& resload);

  // The result is a view and does not own its text, so an implementation must return something
  // that outlives the call, such as a string literal.
  std::string_view MissingField(const SerializedConfigAsset& shipped) const override;

  // A new member must be added here as well, otherwise it keeps its default whatever the data
  // says. Unread members are listed too, so a copy that is written out still contains them.
  FIELDS(ConfigVersionName,
      AbTestApplied,
      AbTestGroups,
      AbTestGroupsAndroid,
      AbTestGroupsIos,
      JunctionRotationTime,
      LaneWidth,
      LayerHeight,
      swipeSettings,
      FullHitThreshold,
      RampSideHitMaxStep,
      EnergyFromBattery,
      MagnetPullRange,
      MagnetPullSpeedMoreThanPlayerSpeed,
      DoubleCoinsMaxDistance,
      DoubleCoinsSpawnAnimationSpeed,
      BooleanFlags,
      BooleanFlags2,
      MaxPower,
      SpeedIncreaseSteps,
      RunSpeedIncreaseDistance,
      MissionEnergyStartValue,
      MissionEnergyMax,
      MissionEnergyRecoveryInterval,
      ChestTimerInHours,
      OpenChestInstantlyCost,
      ResourceBaseCost,
      CharacterScale,
      StuntBlockSpacing,
      FirstStuntMission,
      ResumeRunCutOffDistance,
      CoinsFromAd,
      TokensFromAd,
      gameEndAdMultiplier,
      mpCoinsAdMultiplier,
      RunCountForForcedAd_Android,
      RunCountForForcedAd_iOS,
      ContinueRunCostsWithoutAds,
      StartupSequenceIndex,
      MinimumTimeWatchAd,
      AlwaysCheckMinimumTimeForReward,
      MPAvailableAfterMission,
      singleRunBonusCoins,
      ShowHintsCount,
      MovementTransitionDuration,
      CameraNoiseShakeDuration,
      SPImmortalDuration,
      MPImmortalDuration,
      destructionRange,
      FreeRunDistanceTargets,
      RateMeCheckMissionsCompleted,
      DefaultSpawnGroupSettings,
      BasicRunnerSettings,
      stuntVehicleSettings,
      shop,
      ObjectRandomizeColorPalette,
      LoginRewards,
      FreeMysteryChestTimerInHours,
      WheelOfFortune,
      destructionCoinSettings,
      characterUnlocks,
      siteValues,
      uiSettings,
      gameplayUiSettings,
      missionSettings,
      multiplayerSettings,
      collisionEffectSettings,
      performanceSettings,
      multiplayerCollectables,
      randomizedObjects,
      boosterInfo,
      particleInfo,
      internalTestValues,
      turboInfo,
      MatchMakingMinimumWaitInSeconds,
      GadgetData,
      vfxFadeDuration)
};
