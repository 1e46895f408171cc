/*
 * Sets one bit per finished load, so a repeated report changes nothing until the last missing bit
 * clears them.
 */
#include "game/ui/menus/LoadMainMenuSkip.hpp"

#include "game/framework/flow/MainBase.hpp"
#include "game/framework/flow/RuntimeStatisticsBase.hpp"

void LoadMainMenuSkip::FinishedState(LoadState state) {
  if (MainBase::instance && MainBase::instance->gameState() == GAMESTATE::Game) return;
  if (loads.set(static_cast<std::size_t>(state)).all()) loads.reset();
}
