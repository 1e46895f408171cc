/*
 * Two plain records about an opponent: `Opponent` names the save value that holds the score, while
 * `OpponentFinalScore` carries the number itself.
 */
#pragma once

#include "game/framework/resources/ResourceNames.hpp"
#include "game/persistence/save/SaveValues.hpp"

#include <cstdint>
#include <string>

namespace Structs {

struct Opponent {
  std::string name;
  ResourceNames::Images icon{};
  IntValues scoreSaveValue{};  // holds the score
};

struct OpponentFinalScore {
  std::string name;
  ResourceNames::Images icon{};
  std::int32_t score = 0;
};

}  // namespace Structs
