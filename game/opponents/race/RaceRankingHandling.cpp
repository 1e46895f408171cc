#include "game/opponents/race/RaceRankingHandling.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(RaceRankingHandling, engine::Behaviour);

void RaceRankingHandling::onCreate() { instance = this; }
