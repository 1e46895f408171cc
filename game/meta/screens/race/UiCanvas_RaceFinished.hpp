#pragma once

#include "game/ui/screens/GUIPanelBase.hpp"

#include <cstdint>
#include <string_view>

namespace engine {
class Animator;
class Label;
}  // namespace engine

// The result of a round. Which buttons it offers is up to the state of its animator.
class UiCanvas_RaceFinished : public GUIPanel {
public:
  // Whether the player qualified or not; after the last round it ends the race.
  void NextRound();
  // Home, where the likes of the race are credited.
  void EndRun();
  // "st", "nd", "rd" or "th".
  static std::string_view GetPlacementOridnal(std::int32_t placement);

  void show() override;

  FIELDS(placement, ordinal, likeText, likeText_Red, doublelikeText, stateAnim, qualifyAnim)

private:
  engine::Ref<engine::Label> placement, ordinal, likeText, likeText_Red, doublelikeText;
  engine::Ref<engine::Animator> stateAnim, qualifyAnim;
};
