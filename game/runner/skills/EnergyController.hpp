#pragma once

#include "engine/scene/Behaviour.hpp"

#include <vector>

class UiCanvas_GamePlay;

// clang-format off
ENUM(EnergyType, std::int8_t,
     Power, Mission_Run, Mission_Refill_Timed, Mission_Collect, Mission_Refill_Timed_Radial, Mission_Collect_Letters,
     Mission_Get_StuntPoints, COUNT)
// clang-format on

// The energies of the level: `Power`, which is an integer, and those of missions, which go from 0 to 1.
class EnergyController : public engine::Behaviour {
public:
  struct Energy {
    EnergyType energyType{};
    float energyFillAmountMin = 0, energyFillAmountMax = 0;
    FIELDS(energyType, energyFillAmountMin, energyFillAmountMax)

    float GetCurrentValueAdjusted(float currentFillAmount) const {
      return energyFillAmountMin + (energyFillAmountMax - energyFillAmountMin) * currentFillAmount;
    }
  };

  struct RuntimeEnergy {
    EnergyType energyType{};
    float curValueFloat = 0;
    float valueMultiplier = 0;
    float energyRecoveryRate = 0;  // increase per second
    float loseGameAmount = 0, winGameAmount = 0;
    std::int32_t curValueInt = 0;
  };

  std::vector<Energy> energies;                   // indexed by type
  engine::Ref<UiCanvas_GamePlay> gameplayCanvas;  // set by the display when it opens
  // While true, no value changes and the player does not move forward.
  bool paused = true;

  const Energy& GetEnergy(EnergyType type) const;
  RuntimeEnergy GetRuntimeEnergy(EnergyType type) const;
  // Sets all values of an energy. It recovers from now on if the rate and the multiplier are not 0.
  void InitRuntimeEnergy(EnergyType type,
      float energyRecoveryRate,
      float startingValueFloat,
      float valueMultiplier,
      float loseGameAmount,
      float winGameAmount,
      std::int32_t startingValueInt);
  void SetEnergyRecover(EnergyType type);
  void DisableEnergyRecover(EnergyType type);
  void DisableAllEnergiesRecover() { recoveringEnergies.clear(); }

  // `Power` only accepts integers.
  void AddToEnergyValue(EnergyType type, float value, bool clamp01);
  void AddToEnergyValue(EnergyType type, std::int32_t value);
  void SetEnergyValue(EnergyType type, float value);
  void SetEnergyValue(EnergyType type, std::int32_t value);
  // Sets the energy to `value` times its multiplier.
  void AdjustEnergy(EnergyType type, float value);
  // Also works while the energies are paused.
  void SetEnergyMultiplier(EnergyType type, float value);

  bool HasEnergyLeft(EnergyType type) const;
  bool IsPowerMaxed() const;
  bool IsEnergyPaused(EnergyType type) const;

  void onCreate() override;
  void onLateFrame() override;

  FIELDS(energies)

private:
  RuntimeEnergy& runtime(EnergyType type);

  std::vector<RuntimeEnergy> runtimeEnergies;
  std::vector<EnergyType> recoveringEnergies;
};
