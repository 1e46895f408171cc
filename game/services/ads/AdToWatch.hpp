#pragma once

#include "engine/base/Enum.hpp"

#include <cstdint>
#include <string>

// The place in the game where an advert was asked for. Analytics reports this name, and the reward depends on it.
ENUM(AdPlacement,
    std::uint8_t,
    None,
    continue_run,
    chest_timer,
    wheel_of_fortune,
    single_run_character,
    out_of_coins,
    double_coins,
    save_bonus,
    double_energy,
    free_shop_item,
    forcedAd_runEnd,
    forcedAd_missionComplete,
    forcedAd_missionComplete_interstitial,
    forcedAd_restartMission_interstitial,
    forcedAd_restartFreeRun_interstitial,
    forcedAd_closeGameOver,
    forcedAd_giveUp_interstitial,
    continue_run_multiplayer,
    multiply_coins_multiplayer,
    forcedAd_restartMultiplayer_interstitial,
    forcedAd_closeMultiplayer_interstitial,
    out_of_tokens,
    qualify,
    doubleReward)

ENUM(AdType, std::uint8_t, None, video, interstitial)

// One request for an advert.
struct AdToWatch {
  AdPlacement adPlacement;
  AdType adType;
  std::string arg;          // set by the caller, for the reward
  float timeStart;          // seconds of real time since the program's start
  bool gamePaused = false;  // the game was paused for this advert
  bool giveReward = false;  // the service has granted the reward
  bool keepPausedAfterClose;

  AdToWatch(AdPlacement placement, AdType type, std::string argument, bool keepPaused);
};
