#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/runner/skills/LikesAsset.hpp"

#include <vector>

// Gives energy for a sequence of different stunts (a combo). The combo ends if the next stunt comes too late.
class TurboController : public engine::Behaviour {
public:
  std::int32_t currCombo = 0;  // number of different stunts
  float totalEnergyAmount = 0;
  float finalEnergyCount = 0;    // each amount is multiplied by the length of the combo at that time
  float comboResetDuration = 0;  // seconds

  // A repeated stunt adds only half of its amount to `totalEnergyAmount`.
  void ComboAction(float amount, LikesAsset::ActionType moveState);
  void AddScore(float amount);
  void CalculateFinalEnergy_ALT(float energy) { finalEnergyCount += static_cast<float>(currCombo) * energy; }
  void ComboEnd();
  void BreakCombo() { ComboEnd(); }
  static void AnimateEnergyCollection(float amount);

  void onStart() override;
  void onFrame() override;

private:
  double comboMaxTime = 0;  // game time at which the combo ends
  std::vector<LikesAsset::ActionType> comboAction;
};
