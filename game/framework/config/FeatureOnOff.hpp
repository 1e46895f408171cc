#pragma once

#include "game/framework/config/FeatureOnOffAssetBase.hpp"

// The game's own feature switches.
class FeatureOnOff : public FeatureOnOffAssetBase {
public:
  bool secondEventAnalytics = true;
  std::uint32_t LevelGenerationSeedMax = 10000;  // 0: no limit
  bool NoTransitionBlocks = false;
  bool AutoResumeRun = false;
  bool UnlockAll = false;
  bool test_slomoOnKill = false;
  bool disableWallrun = false;
  bool disableSuperHero = false;
  bool disablePowerupLimits = false;
  bool saveOwnGhostDatas = false;           // in the local database
  bool sendOwnGhostDataToServer = true;     // while networking is on
  bool saveBotGhostDatas = false;           // records the runs of bots for the ghost pool
  std::int32_t botMinDistanceToSave = 200;  // metres
  bool ghostLocalPlaybackTest = false;
  bool TestingGameMode = false;
  bool TestingSite = false;
  bool NoContinueOnMP = false;
  std::int32_t TestingMultiplayerLocationIndex = -1;
  std::int32_t TestingMultiplayerRaceIndex = -1;
  std::int32_t TestingMultiplayerStartingSpotIndex = -1;
  std::int32_t TestingMissionIndex = -1;
  bool alwaysForceMissionIndex = false;
  bool DontExitTestingGameMode = false;
  bool sliceBuilder = false;
  bool spawnOnlyBotsInMultiplayer = false;
  bool spawnOnlyBestBots = true;
  bool manualUpdateLaneObjectAnimators = false;
  bool turboSpeedMultiplayerRecording = false;
  std::int32_t multiplayerRandomBotMinEvents = 10;
  std::int32_t multiplayerRandomBotMaxEvents = 50;
  bool pauseOnLoadingScreen = false;
  bool onlyOptionalSiteChanges = false;
  bool onlyForcedSiteChanges = false;
  std::string forceIsoCountryCode;  // in place of the one that the server reports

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
