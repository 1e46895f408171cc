#pragma once

#include "engine/content/Asset.hpp"

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {
class Animator;
class Sprite;
}  // namespace engine

// What the screens of a race tell of the round that is being run, or has just been.
namespace CurrentRound {

std::int32_t number();   // 1 to 3
std::int32_t runners();  // with the player
std::int32_t QualifyingCount();
// "MAKE THE TOP 6 OR YOU'RE OUT"
std::string qualifyingRule();
// On the row of rounds: "Result" while it is open, then "Pass" or "Fail".
void showOn(engine::Animator& rounds, std::string_view outcome);

engine::Asset<engine::Sprite> playerPortrait();
// That of the first skin, with a warning, for an opponent who is not known.
engine::Asset<engine::Sprite> opponentPortrait(std::int32_t index);

}  // namespace CurrentRound
