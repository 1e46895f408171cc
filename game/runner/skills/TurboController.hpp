#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/runner/skills/LikesAsset.hpp"

#include <vector>

// Counts a chain of different stunts into energy. The chain ends when the next one comes too late.
class TurboController : public engine::Behaviour {
public:
  std::int32_t currCombo = 0;  // different actions
  float totalEnergyAmount = 0;
  float finalEnergyCount = 0;    // weighted by the combo
  float comboResetDuration = 0;  // seconds

  // A repeated action adds only half of its amount to the total.
  void ComboAction(float amount, LikesAsset::ActionType moveState);
  void AddScore(float amount);
  void CalculateFinalEnergy_ALT(float energy) { finalEnergyCount += static_cast<float>(currCombo) * energy; }
  void ComboEnd();
  void BreakCombo() { ComboEnd(); }
  static void AnimateEnergyCollection(float amount);

  void onStart() override;
  void onFrame() override;

private:
  double comboMaxTime = 0;  // game time
  std::vector<LikesAsset::ActionType> comboAction;
};
