#pragma once

#include "game/framework/config/FeatureOnOffAssetBase.hpp"

// The game's own feature switches. Those marked "unread" have no effect, because no code reads them.
class FeatureOnOff : public FeatureOnOffAssetBase {
public:
  bool secondEventAnalytics = true;              // unread
  std::uint32_t LevelGenerationSeedMax = 10000;  // 0: no limit
  bool NoTransitionBlocks = false;
  bool AutoResumeRun = false;               // unread
  bool UnlockAll = false;                   // unread
  bool test_slomoOnKill = false;            // unread
  bool disableWallrun = false;              // unread
  bool disableSuperHero = false;            // unread
  bool disablePowerupLimits = false;        // unread
  bool saveOwnGhostDatas = false;           // stores the player's runs in the local database
  bool sendOwnGhostDataToServer = true;     // while networking is on
  bool saveBotGhostDatas = false;           // records the runs of bots for the ghost pool
  std::int32_t botMinDistanceToSave = 200;  // metres
  bool ghostLocalPlaybackTest = false;
  bool TestingGameMode = false;                           // unread
  bool TestingSite = false;                               // unread
  bool NoContinueOnMP = false;                            // unread
  std::int32_t TestingMultiplayerLocationIndex = -1;      // unread
  std::int32_t TestingMultiplayerRaceIndex = -1;          // unread
  std::int32_t TestingMultiplayerStartingSpotIndex = -1;  // unread
  std::int32_t TestingMissionIndex = -1;                  // unread
  bool alwaysForceMissionIndex = false;                   // unread
  bool DontExitTestingGameMode = false;                   // unread
  bool sliceBuilder = false;                              // unread
  bool spawnOnlyBotsInMultiplayer = false;
  // Only sets `AutopilotController::skillLevel`, which no bot of a race uses.
  bool spawnOnlyBestBots = true;
  bool manualUpdateLaneObjectAnimators = false;
  bool turboSpeedMultiplayerRecording = false;      // unread
  std::int32_t multiplayerRandomBotMinEvents = 10;  // unread
  std::int32_t multiplayerRandomBotMaxEvents = 50;  // unread
  bool pauseOnLoadingScreen = false;                // unread
  bool onlyOptionalSiteChanges = false;             // unread
  bool onlyForcedSiteChanges = false;               // unread
  std::string forceIsoCountryCode;                  // replaces the country code that the server reports

  FIELDS(secondEventAnalytics,
      LevelGenerationSeedMax,
      NoTransitionBlocks,
      AutoResumeRun,
      UnlockAll,
      test_slomoOnKill,
      disableWallrun,
      disableSuperHero,
      disablePowerupLimits,
      saveOwnGhostDatas,
      sendOwnGhostDataToServer,
      saveBotGhostDatas,
      botMinDistanceToSave,
      ghostLocalPlaybackTest,
      TestingGameMode,
      TestingSite,
      NoContinueOnMP,
      TestingMultiplayerLocationIndex,
      TestingMultiplayerRaceIndex,
      TestingMultiplayerStartingSpotIndex,
      TestingMissionIndex,
      alwaysForceMissionIndex,
      DontExitTestingGameMode,
      sliceBuilder,
      spawnOnlyBotsInMultiplayer,
      spawnOnlyBestBots,
      manualUpdateLaneObjectAnimators,
      turboSpeedMultiplayerRecording,
      multiplayerRandomBotMinEvents,
      multiplayerRandomBotMaxEvents,
      pauseOnLoadingScreen,
      onlyOptionalSiteChanges,
      onlyForcedSiteChanges,
      forceIsoCountryCode)
};
