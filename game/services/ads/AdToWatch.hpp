#pragma once

#include "engine/base/Enum.hpp"

#include <cstdint>
#include <string>

// Where a video was asked for; the name goes to analytics, and the reward depends on it.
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
  std::string arg;          // given by who asked, for the reward
  float timeStart;          // real time since the start
  bool gamePaused = false;  // by this request
  bool giveReward = false;  // the reward has arrived
  bool keepPausedAfterClose;

  AdToWatch(AdPlacement placement, AdType type, std::string argument, bool keepPaused);
};
