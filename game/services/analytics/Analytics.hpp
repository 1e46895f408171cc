#pragma once

#include "engine/base/Enum.hpp"
#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/services/ads/AdToWatch.hpp"
#include "game/services/analytics/GameRaceCompletedEvent.hpp"
#include "game/services/analytics/GameResult.hpp"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

class EventData;
class ProjectAnalyticsTracker;
struct ShownOffer;
enum class GUIDE : std::uint8_t;
enum class PopupType : std::uint8_t;
namespace Enums {
enum class PLAYMODE : std::uint8_t;
}
namespace Quennet::Base {
enum class GUIPANEL : std::uint8_t;
enum class RUNTIMESTAT : std::int32_t;
class GUIPanelBase;
}  // namespace Quennet::Base

// The interface through which the whole game reports what players do. Sits in the boot scene. services/README.md
// describes the way of an event.
class Analytics : public engine::Behaviour {
public:
  using GAME_RESULT = GameResult;
  // clang-format off
  // The name of each value is the name of the property.
  ENUM_IN_CLASS(USER_PROPERTY, std::uint8_t,
       none, uuid, app, app_version, cohort_day, cohort_day_number, cohort_weekday, cohort_week_number,
       cohort_year_number, start_version, media_source, config, session, days_after_install,
       active_days_after_install, device_type, conversion_id, last_time_login, push_enabled,
       time_spent_in_game, time_spent_in_gameplay, total_games_played = 23, ads_watched,
       current_soft_currency, total_soft_got, total_soft_spent, server_connected, dev_build, att_status = 33,
       ads_personalized, idfa_gaid, atrib_campaign_init, atrib_campaign_act, total_rounds_played, avg_fps,
       median_fps, avg_likes, total_ads_watched)
  // Where currency came from, and what it was spent on.
  ENUM_IN_CLASS(CURRENCY_SOURCE, std::uint8_t,
       none, free_run_collected, multiplayer_actions_done, chest, mission_reward, debug_window = 6,
       login_calendar, stunt_score_conversion, ad_watched, wheel_of_fortune, leaderboard, run_bonus,
       coins_doubled_with_ad, shop_free, single_run_bonus = 16, free_run_leaderboard, no_ads_double_coins,
       no_ads_double_energy, multiplayer_run = 21, multiplayer_coins_multiplied,
       no_ads_multiply_coins_multiplayer)
  ENUM_IN_CLASS(CURRENCY_SINK, std::uint8_t,
       none, unlock_race, skip_chest_timer, unlock_accessory, upgrade_stunt, unlock_character, continue_run,
       character_customization)
  // How the player reacted to the offer to continue a run.
  ENUM_IN_CLASS(KEEPRUNNING_POPOUP_RESULT, std::uint8_t,
       none, close, revive_ads, timer_waited, revive_used, coins_used, revice_ads_multiplayer, coins_used_multiplayer)
  ENUM_IN_CLASS(RATEME_RESULT, std::uint8_t,
       open, close, rate)
  // clang-format on

  struct VictoryRoadTierUnlockedEvent {
    static constexpr std::string_view name = "VICTORYROAD_TIER_UNLOCKED";
    std::int32_t tier_id = 0;
    std::string item_type, item_id, league;
    EventData dict() const;
  };

  static constexpr std::string_view GuiPanelPrefix = "UiCanvas_";  // events name a screen without this prefix

  static inline engine::Ref<Analytics> Instance;

  std::string ConfigNumberString;             // version, configuration and A/B-test group
  std::int32_t NotificationId = 0;            // the type of the notification that opened the game
  std::string gameStartedFrom = "main_menu";  // the screen from which the current run was started

  // --- the start

  // Call this once per launch, with both forms of the user's id. It takes effect once the A/B-test group is known.
  void Init(std::int64_t userId, std::string_view pluginUserId);
  // Call this once per installation.
  void FirstInit();
  void InitCrossPromo(std::int64_t userId, std::string_view pluginUserId);
  bool InitializedAndSessionOpen() const;
  // Sends the oldest waiting event. Returns true while more wait. Sends nothing before the A/B-test group is known.
  bool FlushCachedEvent();
  // Tells all running services whether the player consents.
  void ConsentChanged();

  void StartSession();
  void CloseSession(bool applicationQuit, std::int32_t gamesPlayed);

  // --- user properties. They are kept until the next event, but it carries the user data of the trackers instead

  void SetUserPropertyBool(USER_PROPERTY property, bool value);
  void SetUserPropertyInt(USER_PROPERTY property, std::int64_t value);
  void SetUserPropertyFloat(USER_PROPERTY property, float value);
  void SetUserPropertyString(USER_PROPERTY property, std::string_view value);
  // Sends the property to the service at once; does nothing before `Init` has taken effect.
  void SetUserPropertyStringBypassCache(USER_PROPERTY property, std::string_view value);
  void SetNotificationsEnabledProperty();
  void SetTotalGamesPlayed(std::int64_t count) { SetUserPropertyInt(USER_PROPERTY::total_games_played, count); }
  void SetTotalRoundPlayed(std::int64_t count) { SetUserPropertyInt(USER_PROPERTY::total_rounds_played, count); }
  void SetTotalAdsWatch(std::int64_t count) { SetUserPropertyInt(USER_PROPERTY::total_ads_watched, count); }
  void SetAvgFps(std::int32_t fps) { SetUserPropertyInt(USER_PROPERTY::avg_fps, fps); }
  void SetMedianFps(std::int32_t fps) { SetUserPropertyInt(USER_PROPERTY::median_fps, fps); }
  void SetAvgLikesCount(std::int32_t count) { SetUserPropertyInt(USER_PROPERTY::avg_likes, count); }
  // The total of all runs, including the current one.
  static std::int64_t TotalOf(Quennet::Base::RUNTIMESTAT stat);
  // The state that the ad service reported last.
  static bool GetAdAvailable();

  // --- events that are lost while `InitializedAndSessionOpen` returns false

  void AdClicked(AdPlacement placement, AdType type);
  void AdStarted(AdPlacement placement, AdType type);
  void AdWatched(AdPlacement placement, AdType type);
  void AdFailed(AdPlacement placement, AdType type, std::string_view reason);
  void ConnectedToServer(
      std::int32_t milliseconds, bool registered, bool configLoaded, bool socialPlatform, bool platformAccount);
  // `reason` is "close" or "buy".
  void OfferPopupPressed(std::string_view reason, const ShownOffer& offer, std::int32_t buyAttemptCount);
  void TutorialVideoShown(GUIDE guide);
  void RatemePopup(RATEME_RESULT result);
  void TrackGameRaceCompleted(const GameRaceCompletedEvent& event);
  // Sends no event, but adds the run to the statistics of its race.
  void RunEnded(Enums::PLAYMODE playMode, GAME_RESULT gameResult, std::int32_t attempt);

  // --- events that are kept until analytics has started

  // Reports only screens that are an OfferScreen.
  void ScreenShown(Quennet::Base::GUIPANEL panel,
      Quennet::Base::GUIPANEL previous,
      const Quennet::Base::GUIPanelBase& screen,
      PopupType popupType);
  void PopupShown(std::string_view type);
  void PopupPressed(std::string_view type, std::string_view result);
  void PopupPressed(std::string_view type, std::string_view result, const EventData& extraParams);
  void ErrorMessage(std::int32_t problemId,
      std::string_view message,
      std::string_view stacktrace,
      const std::vector<std::string>& metadataNames,
      const std::vector<std::string>& metadataStrings);

  // --- events that are not sent to any service

  static void ClearRunValues() {}
  void RunStartClicked(std::string_view /*playMode*/) {}
  void TutorialStepDone(std::int32_t /*tutorialId*/, std::int32_t /*stepId*/) {}
  void ResumeEventSending() {}
  void TrackVictoryRoadTierUnlocked(const VictoryRoadTierUnlockedEvent&) {}

  void onCreate() override;
  void onDestroy() override;

  FIELDS(tracker, apiKey, crossPromoApiKey)

private:
  engine::Routine DelayedInit(std::int64_t userId, std::string pluginUserId);
  void _Init(std::int64_t userId, const std::string& pluginUserId);
  engine::Routine startCrossPromo(std::string pluginUserId);
  void OnEveryEvent();
  void send(std::string_view name, EventData parameters);
  void sendIfStarted(std::string_view name, EventData parameters);

  engine::Asset<ProjectAnalyticsTracker> tracker;
  std::string apiKey, crossPromoApiKey;  // keys for the event service

  std::int64_t userIdInitialized = 0;
  std::int64_t userIdInitializedCrossPromo = 0;
};
