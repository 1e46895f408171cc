/*
 * Defines the menu tutorials, their states and the record that stores how far the player has come
 * in them. A tutorial needs no entry until its state is set, so emptying the list puts all of them
 * back to `Waiting`.
 */
#pragma once

#include "game/meta/saves/JsonSaveObject.hpp"

#include <vector>

// The tutorials of the menu.
ENUM(TutorialType,
    std::uint8_t,
    TrainingBag,
    TrainingBagCountDown,
    TrainingBagCollect,
    UpgradeGadget,
    PlayUpgradedGadget,
    SelectSkateboard)
ENUM(TutorialState, std::uint8_t, Waiting, Active, Completed)

namespace PlayerProgress {

struct TutorialPhase {
  TutorialType type{};
  TutorialState state{};
  FIELDS(type, state)
};

struct TutorialValue {
  std::vector<TutorialPhase> phases;
  FIELDS(phases)

  void Reset() { phases.clear(); }
  // Returns `Waiting` if no state has been set.
  TutorialState GetState(TutorialType type) const;
  // Does not check the order of states; a completed tutorial can become active again.
  void SetState(TutorialType type, TutorialState state);
};

class TutorialPlayerProgress : public JsonSaveObject<TutorialValue> {
public:
  std::string_view KEY() const override { return "Tutorial"; }
  FIELDS(value)
};

}  // namespace PlayerProgress
