#pragma once

#include "game/meta/rewards/Reward.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"

#include <vector>

// The chain of screens that shows rewards one by one. The player owns all of them before the chain begins. Each screen
// holds its position in the chain, and passes it on to the next screen.
struct RewardGetGUIPanelHelper {
  std::int32_t i = 0;  // index of the reward that is shown
  std::vector<Reward> r;
  GUIPANEL panelType{};  // the screen that shows it

  // Reads the arguments with which `NextItem` has opened `screen`.
  static RewardGetGUIPanelHelper Of(const GUIPanelBase& screen, const PanelArgs& args);
  // Returns an empty reward if `i` lies outside the list.
  Reward reward() const { return i >= 0 && i < std::ssize(r) ? r[static_cast<std::size_t>(i)] : Reward{}; }

  // Opens the screen of reward `i`.
  void NextItem() const;
  // Closes this screen and opens the next one: the next reward, or the summary after several rewards. After a single
  // reward it calls `Terminate`.
  void TryNextItem();
  // Returns to the screen where the chain began, or from the victory road to the home screen.
  void Terminate() const;
  // Reloads the menu, which opens with the home screen.
  static void ToHome();

  void ChangeBG() const;
  static void PlaySound();
};
