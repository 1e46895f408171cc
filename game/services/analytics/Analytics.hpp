#pragma once

#include "engine/base/Enum.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/services/ads/AdToWatch.hpp"

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

enum class GUIDE : std::uint8_t;
enum class PopupType : std::uint8_t;
namespace Enums {
enum class PLAYMODE : std::uint8_t;
}
namespace Quennet::Base {
enum class GUIPANEL : std::uint8_t;
class GUIPanelBase;
}  // namespace Quennet::Base

// What is told of a race when its likes are banked.
struct GameRaceCompletedEvent {
  static GameRaceCompletedEvent Create() { return {}; }
};

// Tells what players do. No service takes it yet: everything is accepted and nothing leaves the device.
class Analytics : public engine::Behaviour {
public:
  // clang-format off
  // The name is the name of the property.
  ENUM_IN_CLASS(USER_PROPERTY, std::uint8_t,
       none, uuid, app, app_version, cohort_day, cohort_day_number, cohort_weekday, cohort_week_number,
       cohort_year_number, start_version, media_source, config, session, days_after_install,
       active_days_after_install, device_type, conversion_id, last_time_login, push_enabled,
       time_spent_in_game, time_spent_in_gameplay, total_games_played = 23, ads_watched,
       current_soft_currency, total_soft_got, total_soft_spent, server_connected, dev_build, att_status = 33,
       ads_personalized, idfa_gaid, atrib_campaign_init, atrib_campaign_act, total_rounds_played, avg_fps,
       median_fps, avg_likes, total_ads_watched)
  // How a run ended.
  ENUM_IN_CLASS(GAME_RESULT, std::uint8_t,
       death, mission_complete, give_up, multiplayer_win)
  // Where currency came from.
  ENUM_IN_CLASS(CURRENCY_SOURCE, std::uint8_t,
       none, free_run_collected, multiplayer_actions_done, chest, mission_reward, debug_window = 6,
       login_calendar, stunt_score_conversion, ad_watched, wheel_of_fortune, leaderboard, run_bonus,
       coins_doubled_with_ad, shop_free, single_run_bonus = 16, free_run_leaderboard, no_ads_double_coins,
       no_ads_double_energy, multiplayer_run = 21, multiplayer_coins_multiplied,
       no_ads_multiply_coins_multiplayer)
  // clang-format on

  static inline engine::Ref<Analytics> Instance;

  std::string ConfigNumberString;  // version, configuration and A/B-test group

  std::string gameStartedFrom = "main_menu";  // the screen that led into the present run

  // Once a launch, with the two forms of the user's id.
  void Init(std::int64_t /*userId*/, std::string_view /*pluginUserId*/) {}
  // Once an installation.
  void FirstInit() {}
  void InitCrossPromo(std::int64_t /*userId*/, std::string_view /*pluginUserId*/) {}
  // Sends the oldest event that waits; true while there are more.
  bool FlushCachedEvent() { return false; }
  void ResumeEventSending() {}

  void StartSession() {}
  void CloseSession(bool /*applicationQuit*/, std::int32_t /*gamesPlayed*/) {}

  // For all later events.
  void SetUserPropertyInt(USER_PROPERTY, std::int32_t /*value*/) {}
  void SetUserPropertyString(USER_PROPERTY, std::string_view /*value*/) {}
  void SetUserPropertyStringBypassCache(USER_PROPERTY, std::string_view /*value*/) {}

  void SetTotalGamesPlayed(std::int64_t /*count*/) {}
  void SetTotalRoundPlayed(std::int64_t /*count*/) {}
  void SetTotalAdsWatch(std::int64_t /*count*/) {}
  void SetAvgFps(std::int32_t /*fps*/) {}
  void SetMedianFps(std::int32_t /*fps*/) {}
  void SetAvgLikesCount(std::int32_t /*count*/) {}
  static void ClearRunValues() {}
  void RunEnded(Enums::PLAYMODE, GAME_RESULT, std::int32_t /*attempt*/) {}
  void TrackGameRaceCompleted(const GameRaceCompletedEvent&) {}
  void RunStartClicked(std::string_view /*playMode*/) {}

  void ConnectedToServer(std::int32_t /*milliseconds*/,
      bool /*registered*/,
      bool /*configLoaded*/,
      bool /*socialPlatform*/,
      bool /*platformAccount*/) {}
  void ScreenShown(Quennet::Base::GUIPANEL,
      Quennet::Base::GUIPANEL /*previous*/,
      const Quennet::Base::GUIPanelBase& /*screen*/,
      PopupType) {}
  void TutorialStepDone(std::int32_t /*tutorialId*/, std::int32_t /*stepId*/) {}
  void TutorialVideoShown(GUIDE) {}
  void TrackGameRaceCompleted() {}
  struct VictoryRoadTierUnlockedEvent {
    std::int32_t tier_id = 0;
    std::string item_type, item_id, league;
  };
  void TrackVictoryRoadTierUnlocked(const VictoryRoadTierUnlockedEvent&) {}
  void AdClicked(AdPlacement, AdType) {}
  void PopupShown(std::string_view /*type*/) {}
  void PopupPressed(std::string_view /*type*/,
      std::string_view /*result*/,
      const std::vector<std::pair<std::string, std::int32_t>>& /*extra*/ = {}) {}
  void ErrorMessage(std::int32_t /*problemId*/,
      std::string_view /*message*/,
      std::string_view /*stacktrace*/,
      const std::vector<std::string>& /*metadataNames*/,
      const std::vector<std::string>& /*metadataStrings*/) {}

  void onCreate() override { Instance = this; }
};
