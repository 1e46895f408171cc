#pragma once

#include "game/ui/screens/GUIPanelBase.hpp"

#include <cstdint>
#include <string_view>

namespace engine {
class Animator;
class Label;
}  // namespace engine

// Shows the result of a round. The state of its animator decides which buttons are visible.
class UiCanvas_RaceFinished : public GUIPanel {
public:
  // Goes on to the next round, whether or not the player qualified. After the last round it ends the race.
  void NextRound();
  // Opens the home screen, which adds the likes of the race to the player's.
  void EndRun();
  // "st", "nd", "rd" or "th".
  static std::string_view GetPlacementOridnal(std::int32_t placement);

  void show() override;
  void closing() override;

  FIELDS(placement, ordinal, likeText, likeText_Red, doublelikeText, stateAnim, qualifyAnim)

private:
  engine::Ref<engine::Label> placement, ordinal, likeText, likeText_Red, doublelikeText;
  engine::Ref<engine::Animator> stateAnim, qualifyAnim;
};
