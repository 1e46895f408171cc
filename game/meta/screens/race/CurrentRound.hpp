#pragma once

#include "engine/content/Asset.hpp"

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {
class Animator;
class Sprite;
}  // namespace engine

// Facts about the current or the last round, for the screens of a race.
namespace CurrentRound {

std::int32_t number();   // 1 to 3
std::int32_t runners();  // including the player
std::int32_t QualifyingCount();
// For example "MAKE THE TOP 6 OR YOU'RE OUT".
std::string qualifyingRule();
// Plays the animation of the current round in the row of rounds: "Result" while the round is open, then "Pass" or
// "Fail".
void showOn(engine::Animator& rounds, std::string_view outcome);

engine::Asset<engine::Sprite> playerPortrait();
// For an unknown opponent it logs a warning, and returns the portrait of the first skin.
engine::Asset<engine::Sprite> opponentPortrait(std::int32_t index);

}  // namespace CurrentRound
