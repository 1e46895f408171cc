#pragma once

#include "game/meta/rewards/Reward.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"

#include <vector>

// The chain of screens that shows rewards one by one; they were all granted before it began. Each screen holds its
// place in the chain and hands it on to the next.
struct RewardGetGUIPanelHelper {
  std::int32_t i = 0;  // the reward that is shown
  std::vector<Reward> r;
  GUIPANEL panelType{};  // the screen that shows it

  // From the arguments with which NextItem opens a screen.
  static RewardGetGUIPanelHelper Of(const GUIPanelBase& screen, const PanelArgs& args);
  // An empty one when there is none.
  Reward reward() const { return i >= 0 && i < std::ssize(r) ? r[static_cast<std::size_t>(i)] : Reward{}; }

  // Opens the screen of reward `i`.
  void NextItem() const;
  // Closes this screen for that of the next reward, for the summary after several, or for the end.
  void TryNextItem();
  // Back to where the chain began; from the victory road that is home.
  void Terminate() const;
  // Loads the menu anew.
  static void ToHome();

  void ChangeBG() const;
  static void PlaySound();
};
