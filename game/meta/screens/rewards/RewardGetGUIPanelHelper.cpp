/*
 * Leads through a list of rewards, one screen each, and refreshes the menu at the end. NextItem
 * passes the position and the list as panel arguments, Of rebuilds the helper from them, and
 * TryNextItem advances or finishes. The position thus travels with the arguments and is not kept
 * in any shared object.
 */
#include "game/meta/screens/rewards/RewardGetGUIPanelHelper.hpp"

#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/meta/screens/home/NavigationBar.hpp"
#include "game/meta/screens/home/UiContent_Stats.hpp"
#include "game/meta/screens/rewards/AnimatedBackground.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/ui/menus/UIController.hpp"
#include "game/ui/screens/GUIPanels.hpp"

static GUIPANEL screenOfReward(const Reward& reward) {
  // The first match wins, so a reward with several fields set gets the screen of the earliest
  // test. Theme keys are what remains.
  if (reward.skinID != SkinID{}) return GUIPANEL::UiCanvas_GetSkin;
  if (reward.gadget) return GUIPANEL::UiCanvas_GetGadget;
  if (!reward.currency.empty()) return GUIPANEL::UiCanvas_GetCurrency;
  if (reward.stat != StatType::NONE) return GUIPANEL::UiCanvas_GetStat;
  return GUIPANEL::UiCanvas_GetThemeKey;
}

RewardGetGUIPanelHelper RewardGetGUIPanelHelper::Of(const GUIPanelBase& screen, const PanelArgs& args) {
  // Positions and types must match the {i, r} that NextItem passes.
  return {panelArg<std::int32_t>(args, 0), panelArg<std::vector<Reward>>(args, 1), screen.panelType};
}

void RewardGetGUIPanelHelper::NextItem() const { GUIPanels::instance->ShowGUIPanel(screenOfReward(reward()), {i, r}); }

void RewardGetGUIPanelHelper::TryNextItem() {
  GUIPanels::instance->CloseGUIPanel(panelType);
  // With 3 rewards, i goes from 2 to 3 and the summary opens, with each reward as a separate
  // argument. With one reward, i goes from 0 to 1 and the chain ends at once.
  if (++i < std::ssize(r))
    NextItem();
  else if (r.size() > 1)
    GUIPanels::instance->ShowGUIPanel(GUIPANEL::UICanvas_GachaSummary, PanelArgs(r.begin(), r.end()));
  else
    Terminate();
}

void RewardGetGUIPanelHelper::Terminate() const {
  GUIPanels& screens = *GUIPanels::instance;
  // The menu is loaded afresh in this case, so the refreshes below are left out.
  if (screens.isPanelActive(GUIPANEL::UiCanvas_VictoryRoad)) return ToHome();
  if (screens.isPanelActive(GUIPANEL::UICanvas_Debug)) screens.ShowGUIPanel(GUIPANEL::UiCanvas_Home);
  UiContent_Stats::Animate(r);
  UIController::instance->ShowResources();
  UIController::instance->UpdateCoinsText();
  NavigationBar::SetVisible(true);
  if (const auto home = screens.GetInstance(GUIPANEL::UiCanvas_Home)) home->show();
}

void RewardGetGUIPanelHelper::ToHome() {
  Main& main = *Main::instance;
  if (main.menuIsLoading) return;
  main.RuntimeStatisticsValues->multiplayerStartedFromPanel = GUIPANEL::UiCanvas_Home;
  main.loadMenu("", GAMESTATE::MainMenu);
}

void RewardGetGUIPanelHelper::ChangeBG() const { AnimatedBackground::ChangeColor(reward().rarity); }

void RewardGetGUIPanelHelper::PlaySound() {
  AudioSystem::instance->playEffectClip(AudioEffectClips::SFX_Unlocked, false);
}
