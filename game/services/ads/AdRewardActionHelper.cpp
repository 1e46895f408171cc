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

template <class Screen> engine::Ref<Screen> openScreen() {
  return GUIPanels::instance ? GUIPanels::instance->GetInstance<Screen>() : nullptr;
}

void continueRun(const AdToWatch& request) {
  const auto screen = openScreen<UiCanvas_ContinueRun>();
  if (screen && request.giveReward) screen->AdWatched(request.adPlacement);
  if (screen && !request.giveReward) screen->AdClosedButNotWatched();
}

template <GUIPANEL panel> void tellWatched(const AdToWatch& request) {
  if (const auto screen = GUIPanels::instance->GetInstance(panel); screen && request.giveReward)
    engine::callOperation(screen->object(), "AdWatched", 0);
}

void doubleEarnings(const AdToWatch& request) {
  if (const auto screen = openScreen<UiCanvas_GameOver>(); screen && request.giveReward)
    screen->AdWatched(request.adPlacement);
}

void forcedAdClosed(const AdToWatch& request) {
  if (const auto screen = openScreen<UiCanvas_GameOver>()) screen->ForcedAdClosed(request.adPlacement);
}

void qualify(const AdToWatch&) {
  if (const auto screen = openScreen<UiCanvas_RaceFinished>()) screen->NextRound();
}

void doubleReward(const AdToWatch&) {
  RaceModule& race = *RaceModule::Instance();
  race.IsDoubleReward = race.IsRaceCompleted = true;
  race.likesCurrent *= 2;
  UnclaimedWinnings::SetRace(race.likesCurrent, UnclaimedWinnings::IsPrizeDue());
  GUIPanels::instance->ShowGUIPanel(GUIPANEL::UiCanvas_Home);
  engine::Time::setTimeScale(1);
}

// clang-format off
constexpr std::pair<AdPlacement, void (*)(const AdToWatch&)> adRewardActions[] = {
    {AdPlacement::continue_run,               continueRun},
    {AdPlacement::continue_run_multiplayer,   continueRun},
    {AdPlacement::out_of_coins,               tellWatched<GUIPANEL::UiCanvas_Popup>},
    {AdPlacement::out_of_tokens,              tellWatched<GUIPANEL::UiCanvas_Popup>},
    {AdPlacement::save_bonus,                 tellWatched<GUIPANEL::UiCanvas_Popup>},
    {AdPlacement::free_shop_item,             tellWatched<GUIPANEL::UiCanvas_Shop>},
    {AdPlacement::double_coins,               doubleEarnings},
    {AdPlacement::double_energy,              doubleEarnings},
    {AdPlacement::forcedAd_runEnd,            forcedAdClosed},
    {AdPlacement::forcedAd_missionComplete,   forcedAdClosed},
    {AdPlacement::multiply_coins_multiplayer, [](const AdToWatch&) {}},
    {AdPlacement::qualify,                    qualify},
    {AdPlacement::doubleReward,               doubleReward},
};
// clang-format on

}  // namespace

void AdRewardActionHelper::Do(const AdToWatch& request) {
  for (const auto& [placement, action] : adRewardActions)
    if (placement == request.adPlacement) return action(request);
  Log::WriteError("Unknow AdType " + std::to_string(engine::toInt(request.adPlacement)));
}

void AdRewardActionHelper::Withhold(const AdToWatch& request) {
  if (request.adPlacement == AdPlacement::continue_run || request.adPlacement == AdPlacement::continue_run_multiplayer)
    continueRun(request);
}
