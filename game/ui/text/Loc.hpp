#pragma once

#include "game/ui/text/LocId.hpp"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// clang-format off
// The value of an ID is the line of its text in the table.
ENUM(LocId, std::int32_t,
       loc_none, txt_chests, txt_open_for, txt_free, txt_open_now_caps, txt_single_run_bonuses,
       txt_all_characters, txt_mab_bet, txt_stunts, txt_save_me_caps, txt_daily_challenges, txt_perfect,
       txt_selected, txt_hero_championship, txt_collect_more_score_until_time_is_up, txt_time_left_arg,
       txt_total_score, txt_prize, txt_log_in_rewards, txt_resets_in_arg, txt_day,
       txt_log_in_5_days_in_a_week_to_get_the_amazing_super_chest, txt_journal, txt_complete_mission_arg,
       txt_run, txt_next_mission, txt_next, txt_mission, txt_your_reward, txt_reward, txt_mission_arg,
       txt_give_up, txt_yes_caps, txt_no, txt_are_you_sure_you_want_to_quit, txt_are_you_enjoying_brinbrin_run,
       txt_yes, txt_not_really, txt_settings, txt_music, txt_effects, txt_shop, txt_run_and_get_arg,
       txt_get_for_run_or_unlock, txt_techo_kid_bundle, txt_unlock_new_character, txt_log_roll, txt_level,
       txt_max_points_c_t, txt_tap_to_proceed, txt_value_arg, txt_upgrade_arg, txt_win_coins, txt_free_spins,
       txt_free_spin, txt_mission_caps, txt_reach_the_mission_to_get_the_reward, txt_character_unlocked_caps,
       txt_claim, txt_character_unlocked, txt_collect_energy, txt_site_unlocked, txt_language,
       txt_not_enough_coins, txt_get_free_coins, txt_out_of_energy, txt_collect_energy_in_free_run,
       txt_free_run_caps, txt_more_energy_in, txt_reach_the_mission_to_get_the_reward_sl, txt_or = 71,
       txt_max_energy, txt_you_win, txt_update_is_available, txt_a_new_version_of_the_game_is_available,
       txt_update, txt_replay_missions_to_get_more_stars, txt_chapter, txt_collect_tokens, txt_collect_letters,
       txt_perform_stunts, txt_collect, txt_collect_to_run, txt_reach_distance, txt_collect_spider_tokens,
       txt_get_for_run_arg, txt_unlock_arg, txt_open_now_sl, txt_collect_reward, txt_unlock, txt_upgrade,
       txt_maxed, txt_reach_mission_to_unlock, txt_save_me, txt_tap_to_glide, txt_get_additional_points, txt_go,
       txt_new_challenges_in, txt_great_job, txt_your_rank, txt_mission_colon, txt_run_bonus,
       txt_mission_complete, txt_try_again, txt_near_miss, txt_run_and_get, txt_finished, txt_time_left,
       txt_you, txt_resets_in, txt_day_, txt_collect_reward_arg, txt_complete_mission, txt_restart,
       txt_beat_your_highscore, txt_chapter_, txt_open, txt_free_run, txt_close, txt_open_now, txt_opens_in,
       txt_stunt_championship, txt_reach_mission_to_unlock_arg, txt_unlocks_in, txt_level_arg, txt_level_1,
       txt_max_points, txt_max_points_x, txt_upgrade_, txt_free_spins_in, txt_free_run_distance,
       txt_championship, txt_perform_stunts_until_time_is_up, txt_beat_your_best_score, txt_high_scores,
       txt_get_stunt_points, character_mab_bet, stunt_log_roll, stunt_triple_threat, stunt_soaring_eagle,
       character_tessa_line, stunt_hail_to_the_masses, stunt_get_to_the_choppa, stunt_queen_of_the_world,
       character_robo_kid, stunt_chillax_kid, stunt_nunchaku_kid, stunt_vitruvian_kid, character_tech_kid,
       stunt_low_trajectory, stunt_scooterang, stunt_orbital_dash, character_space_cowgirl, stunt_hi_yo_scooter,
       stunt_stellar_boost, stunt_sharpscooter, character_sword_kid, stunt_bladespin, stunt_bravura_blade,
       stunt_domination, character_mab_bet_cape, character_mab_bet_gasMask, character_mab_bet_sunglasses,
       character_mab_bet_lightHelmet, character_mab_bet_crown, txt_unlock_location, txt_notifications, txt_spin,
       character_boo, stunt_boo_1, stunt_boo_2, stunt_boo_3, character_lick, stunt_lick_1, stunt_lick_2,
       stunt_lick_3, Site_Streets, Site_Rooftops, Site_StormDrain, Site_Fruitmarket, Site_SpiderLair,
       Site_RobotFactory, Site_MagicForest, Shop_Offer_1_dsc, Shop_Offer_1_name, Shop_FreeItem_1_name,
       Shop_Item_1_name, Shop_Item_2_name, Shop_Item_3_name, Not_free_Bonus, Not_tournament_over,
       Not_Get_your_reward, Not_free_chest_is_open, Not_Free_spins_available, txt_tos, txt_privacy_policy,
       txt_please_select_your_age, txt_improve_your_experience, txt_we_are_aiming, txt_play, txt_accept,
       txt_deny, txt_age_gate_txt, txt_user_data_txt, txt_personalized_ads, txt_best_score,
       stunt_classic_mab_bet_1, stunt_classic_mab_bet_2, stunt_classic_mab_bet_3, txt_no_internet_connection,
       txt_ok, character_mab_bet_classic, txt_keep_running_offer, txt_one_free_revive, txt_lawkeeper_offer,
       txt_caped_mab_bet, txt_hero_league_offer, txt_super_brinmo_outfits, txt_all_ads_removed_from_game = 220,
       character_mab_bet_aeon_visor, character_mab_bet_crawler, character_mab_bet_ndroid, txt_all_ads_removed,
       txt_keep_running, txt_revive = 227, txt_plus_max_energy, txt_get, Site_SpaceStation,
       character_no_of_steel, character_mab_bet_x, character_fire_brinmo, character_earth_brinmo,
       character_ice_brinmo, character_wind_brinmo, txt_disable_all_ads = 238, txt_no_additional_payments,
       txt_start, txt_days_free_then, txt_arg_per_arg_arg, txt_length_months, txt_length_weeks,
       txt_length_years, txt_unlock_all_characters = 248, txt_any_used_portion, txt_free_trial,
       txt_enjoy_your_daily = 252, txt_track_permission, txt_your_data, txt_dont_allow, txt_by_accepting,
       txt_accepting_wont_grant, txt_allow_tracking, txt_ask_me_later, txt_important, txt_tap_accept,
       txt_accept_caps, txt_ok_nt, txt_deny_nt, Site_Airport, txt_reach_top, txt_rank_as_high_as_possible,
       txt_runners, txt_go_countdown, txt_run_again, txt_you_without_exclamation, txt_happy_b_day, txt_new,
       txt_multiplayer_race, txt_can_you_outrun, txt_champion, txt_race_winner, txt_position,
       txt_position_with_args, txt_1st, txt_2nd, txt_3rd, txt_qualified, txt_lap, txt_lap_with_args,
       txt_speed_increased, txt_not_enough_tokens, txt_get_free_tokens, txt_customize,
       txt_race_number, txt_reach_top_to_qualify, txt_top_arg, txt_finding_runners, txt_round_1, txt_round_2,
       txt_final, txt_not_qualified, txt_final_lost, txt_next_round, txt_qualify_anyway, txt_race_likes,
       txt_give_up_race, txt_likes_will_be_lost, txt_paused, txt_results, txt_skip, txt_new_race_unlocked,
       txt_boost, txt_swipe_up, txt_swipe_down, txt_swipe_left, txt_swipe_right, txt_drone_hint, txt_glove_hint,
       txt_tutorial_done, txt_guide_jump, txt_guide_slide, txt_guide_climb, txt_guide_red, txt_guide_wallrun,
       txt_guide_trampoline, txt_guide_goo, txt_race_number_caps, txt_trophies, txt_training_bag, txt_guide_boost,
       txt_home, txt_skins, txt_gadgets, txt_events, txt_power, txt_lesson_bag, txt_lesson_bag_wait,
       txt_lesson_bag_open, txt_lesson_gadget, txt_lesson_upgrade, txt_lesson_select, txt_lesson_race,
       txt_common, txt_rare, txt_epic, txt_legendary, txt_stat_run, txt_stat_climb, txt_stat_wallrun, txt_climb,
       txt_wall_run, txt_walls, league_newbie, league_iron, league_silver, txt_league, txt_new_league,
       txt_unlocked, txt_victory_road, txt_league_gadgets, txt_skin, txt_new_skin, skin_courier, skin_kitty,
       skin_imp, skin_hopper, skin_airmail, skin_royal, location_mexico, gadget_gloves, gadget_skates,
       gadget_boots, gadget_suit, gadget_jet_pack, gadget_skateboard_dsc, gadget_gloves_dsc, gadget_skates_dsc,
       gadget_boots_dsc, gadget_suit_dsc, gadget_jet_pack_dsc, txt_duration, txt_cooldown, txt_charge_up,
       txt_infinite, txt_not_applicable, txt_best, txt_shards, txt_choose_gadget, txt_name, txt_race,
       txt_upgrade_question, txt_upgraded, txt_ready_to_upgrade, txt_how_to_get_coins, txt_gold_coins,
       txt_training_token, txt_tap_to_open, txt_you_got, txt_bag_not_ready, txt_one_bag_at_a_time,
       txt_timed_chest, txt_token_args, txt_bonus_tokens,
       txt_coming_soon, txt_daily_event, txt_special_event, event_morning_dash, event_morning_dash_dsc,
       event_rooftop_relay, event_rooftop_relay_dsc, event_courier_cup, event_courier_cup_dsc, txt_drag_to_turn,
       txt_skin_from_road, txt_your_name, txt_tap_to_change, txt_rate_the_game, txt_likes_parcel,
       txt_big_likes_parcel, txt_gift_every_hour, txt_watch_video, txt_chest_tease, txt_chest_tease_dsc,
       txt_heroic_cape, txt_cape_unlocks_in, txt_cape_dsc,
       txt_place_st, txt_place_nd, txt_place_rd, txt_place_th,
       txt_advert, txt_advert_stand_in, txt_advert_reward,
       race_lunch_break, race_siesta_sprint, race_lantern_run, race_rush_hour, race_cactus_alley, race_night_shift,
       race_top_floor, race_last_delivery, action_double_jump, action_jump_climb, action_smash, action_zipline,
       action_big_air, action_slide, txt_leave_run, txt_back,
       txt_guide_release, txt_guide_bottle, txt_guide_crash, txt_guide_double, action_boosted_too_long,
       action_boost_crash, txt_places_taken, txt_made_it, txt_out, txt_leaving_loses_likes, txt_practice,
       txt_opens_with_likes, txt_next_race, txt_bag_slots_full, txt_tip_boost,
       location_downtown, location_china, league_bronze, league_gold, skin_frosty,
       skin_dino, skin_buzz, skin_teddy, skin_neon, gadget_skateboard,
       LAST)
// clang-format on

// All texts of the game, in the player's language. The table is one text, with tabs between the languages: a line with
// their English names, one with their native names, then one for each ID. The server can replace single texts.
class Loc {
public:
  using ID = LocId;

  // Null until the table is loaded at start-up.
  static inline std::unique_ptr<Loc> instance;
  static Loc& instantiate(std::string allTranslations);

  // Returns an empty text for `loc_none`, and the name of the id if the table has no text for it.
  static std::string getString(ID id);
  // For names and descriptions that the game's tables contain in English. Finds the first line with exactly this
  // English text, and returns its translation. A text without a line is returned unchanged.
  static std::string translated(std::string_view english);
  std::string _getString(std::int32_t id) const;

  // Language ids count from 1.
  std::int32_t loadedLang() const { return loadedLang_; }
  void loadLang(std::int32_t id);
  bool setActiveLang(std::string_view name);
  // Find a language by its English or native name. Both return 0 if there is none.
  std::int32_t getLangId(std::string_view name) const;
  std::int32_t getLangIDNative(std::string_view nativeName) const;
  std::string getLangName(std::int32_t id) const;  // "?" for an unknown id
  std::string getLanguageNativeName(std::int32_t id) const;
  bool isLangIdAvailable(std::int32_t id) const;
  std::int32_t languageCount() const { return static_cast<std::int32_t>(listLanguages.size()); }
  // The language of the device, or the first language if the table does not contain it.
  std::int32_t getSystemLanguageId() const;

  // Replaces single texts: `text` has a line with an id and its translations for each of them. An empty text removes
  // all replacements. Call `loadLangOverrides` afterwards, and after every change of the language.
  void setLangOverridesText(std::string text);
  void loadLangOverrides();

private:
  // The position of a text in the table.
  struct OffsetLen {
    std::int32_t offset = -1;
    std::int32_t len = 0;
    bool needsFormat = false;  // contains a backslash
  };

  explicit Loc(std::string allTranslations);
  static bool findColumn(std::string_view text, std::size_t lineStart, std::int32_t column, OffsetLen& found);

  std::string allTranslations;
  std::string allTranslationsOverride;
  std::size_t firstDataLine = 0;                         // position of the first line after the headers
  std::vector<OffsetLen> translationOffsetLens;          // empty if no language is loaded
  std::vector<OffsetLen> translationOffsetLensOverride;  // empty, or as long as `translationOffsetLens`
  std::vector<std::string> listLanguages;
  std::vector<std::string> listLanguageNativeNames;
  std::int32_t loadedLang_ = 0;
  std::int32_t loadedLangOverride = 0;
};
