/*
 * Turns the outcome of a video into a call on the screen that belongs to its placement. `Do` looks
 * the placement up in a table of actions, which find their screen and mostly check `giveReward`
 * before they tell it anything. `Withhold` covers the failed video and acts only for the
 * placements that continue a run.
 */
#include "game/services/ads/AdRewardActionHelper.hpp"

#include "engine/animation/AnimationSteps.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/core/Log.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/progress/UnclaimedWinnings.hpp"
#include "game/meta/screens/race/UiCanvas_RaceFinished.hpp"
#include "game/services/ads/AdToWatch.hpp"
#include "game/ui/race/UiCanvas_ContinueRun.hpp"
#include "game/ui/race/UiCanvas_GameOver.hpp"
#include "game/ui/screens/GUIPanels.hpp"

namespace {

// Gives null both when the screen is missing and when there are no panels at all, so callers need
// only one test.
template <class Screen> engine::Ref<Screen> openScreen() {
  return GUIPanels::instance ? GUIPanels::instance->GetInstance<Screen>() : nullptr;
}

// The waiting screen gets exactly one of two answers, so it can go on even without a reward.
void ContinueRun(const AdToWatch& request) {
  const auto screen = openScreen<UiCanvas_ContinueRun>();
  if (screen && request.giveReward) screen->AdWatched(request.adPlacement);
  if (screen && !request.giveReward) screen->AdClosedButNotWatched();
}

void tellWatched(GUIPANEL panel, const AdToWatch& request) {
  // Calls the method by its name, because the panel is known here only by its id and not by its
  // type.
  if (const auto screen = GUIPanels::instance->GetInstance(panel); screen && request.giveReward)
    engine::callOperation(screen->object(), "AdWatched", 0);
}

void OutOfResource(const AdToWatch& request) { tellWatched(GUIPANEL::UiCanvas_Popup, request); }
void GiveFreeShopItem(const AdToWatch& request) { tellWatched(GUIPANEL::UiCanvas_Shop, request); }

void doubleEarnings(const AdToWatch& request) {
  if (const auto screen = openScreen<UiCanvas_GameOver>(); screen && request.giveReward)
    screen->AdWatched(request.adPlacement);
}

// Does not look at `giveReward`: the screen has to go on after a forced ad in either case.
void ForceAd(const AdToWatch& request) {
  if (const auto screen = openScreen<UiCanvas_GameOver>()) screen->ForcedAdClosed(request.adPlacement);
}

void Qualify(const AdToWatch&) {
  if (const auto screen = openScreen<UiCanvas_RaceFinished>()) screen->NextRound();
}

void DoubleReward(const AdToWatch&) {
  RaceModule& race = *RaceModule::Instance();
  race.IsDoubleReward = race.IsRaceCompleted = true;
  // Doubled before it is stored, so the unclaimed winnings hold the new amount: 500 likes are
  // saved as 1000.
  race.likesCurrent *= 2;
  UnclaimedWinnings::SetRace(race.likesCurrent, UnclaimedWinnings::IsPrizeDue());
  GUIPanels::instance->ShowGUIPanel(GUIPANEL::UiCanvas_Home);
  engine::Time::setTimeScale(1);
}

// clang-format off
constexpr std::pair<AdPlacement, void (*)(const AdToWatch&)> adRewardActions[] = {
    {AdPlacement::continue_run,               ContinueRun},
    {AdPlacement::continue_run_multiplayer,   ContinueRun},
    {AdPlacement::out_of_coins,               OutOfResource},
    {AdPlacement::out_of_tokens,              OutOfResource},
    {AdPlacement::save_bonus,                 OutOfResource},
    {AdPlacement::free_shop_item,             GiveFreeShopItem},
    {AdPlacement::double_coins,               doubleEarnings},
    {AdPlacement::double_energy,              doubleEarnings},
    {AdPlacement::forcedAd_runEnd,            ForceAd},
    {AdPlacement::forcedAd_missionComplete,   ForceAd},
    {AdPlacement::multiply_coins_multiplayer, [](const AdToWatch&) {}},
    {AdPlacement::qualify,                    Qualify},
    {AdPlacement::doubleReward,               DoubleReward},
};
// clang-format on

}  // namespace

// A placement whose action is empty still counts as found, so it returns without reaching the
// error below.
void AdRewardActionHelper::Do(const AdToWatch& request) {
  for (const auto& [placement, action] : adRewardActions)
    if (placement == request.adPlacement) return action(request);
  Log::WriteError("Unknow AdType " + std::to_string(engine::toInt(request.adPlacement)));
}

// `ContinueRun` decides by `giveReward`, so the request must carry false here for the screen to
// learn that the video was not watched.
void AdRewardActionHelper::Withhold(const AdToWatch& request) {
  if (request.adPlacement == AdPlacement::continue_run || request.adPlacement == AdPlacement::continue_run_multiplayer)
    ContinueRun(request);
}
