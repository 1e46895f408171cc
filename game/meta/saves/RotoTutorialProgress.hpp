#pragma once

#include "game/meta/saves/JsonSaveObject.hpp"

namespace PlayerProgress {

struct RotoValue {
  bool isInstructionShowned = false;
  FIELDS(isInstructionShowned)

  void Reset() { *this = {}; }
};

// Whether the rescue drone has been explained.
class RotoTutorialProgress : public JsonSaveObject<RotoValue> {
public:
  std::string_view KEY() const override { return "RotoTutorial"; }
  FIELDS(value)
};

}  // namespace PlayerProgress
