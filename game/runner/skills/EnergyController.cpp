/*
 * Keeps one run-time record per configured energy and changes it through recovery over time or
 * explicit calls. `onCreate` makes the records, `InitRuntimeEnergy` fills one and may list its
 * type for recovery, and `onLateFrame` then adds to the listed ones. Additions and adjustments end
 * in the two `SetEnergyValue` overloads, where a pause blocks the write. A type's number is the
 * index into both vectors, so `energies` must follow the order of the enum.
 */
#include "game/runner/skills/EnergyController.hpp"

#include "engine/base/Math.hpp"
#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/resources/ResLoadBase.hpp"

#include <algorithm>

COMPONENT(EnergyController, engine::Behaviour);

namespace {

bool takesFractions(EnergyType type) {
  if (type == EnergyType::Power) Log::WriteError("Power should be updated by int value instead");
  return type != EnergyType::Power;
}

}  // namespace

void EnergyController::onCreate() {
  // Keeps the order of `energies`, on which the lookup by index relies. The multiplier stays 0
  // until `InitRuntimeEnergy`, so `IsEnergyPaused` returns true until then.
  for (const Energy& energy : energies) runtimeEnergies.push_back({.energyType = energy.energyType});
}

void EnergyController::onLateFrame() {
  for (const EnergyType type : recoveringEnergies) {
    const RuntimeEnergy& energy = runtime(type);
    // A rate of 0.1 with multiplier 2 adds 0.004 in a frame of 0.02 seconds; clamping stops the
    // recovery at 1.
    AddToEnergyValue(type, energy.energyRecoveryRate * engine::Time::frameTime() * energy.valueMultiplier, true);
  }
}

const EnergyController::Energy& EnergyController::GetEnergy(EnergyType type) const {
  return energies.at(engine::toInt(type));
}

EnergyController::RuntimeEnergy EnergyController::GetRuntimeEnergy(EnergyType type) const {
  return runtimeEnergies.at(engine::toInt(type));
}

EnergyController::RuntimeEnergy& EnergyController::runtime(EnergyType type) {
  return runtimeEnergies.at(engine::toInt(type));
}

void EnergyController::InitRuntimeEnergy(EnergyType type,
    float energyRecoveryRate,
    float startingValueFloat,
    float valueMultiplier,
    float loseGameAmount,
    float winGameAmount,
    std::int32_t startingValueInt) {
  // Written directly, so this also works while paused, which is the initial state. The values
  // follow the field order of `RuntimeEnergy`, not the parameter order.
  runtime(type) = {
      type, startingValueFloat, valueMultiplier, energyRecoveryRate, loseGameAmount, winGameAmount, startingValueInt};
  if (energyRecoveryRate != 0 && valueMultiplier != 0) SetEnergyRecover(type);
}

void EnergyController::SetEnergyRecover(EnergyType type) {
  // A type listed twice would recover twice per frame.
  if (std::ranges::find(recoveringEnergies, type) == recoveringEnergies.end()) recoveringEnergies.push_back(type);
}

void EnergyController::DisableEnergyRecover(EnergyType type) { std::erase(recoveringEnergies, type); }

void EnergyController::AddToEnergyValue(EnergyType type, float value, bool clamp01) {
  const float sum = runtime(type).curValueFloat + value;
  SetEnergyValue(type, clamp01 ? engine::clamp01(sum) : sum);
}

void EnergyController::AddToEnergyValue(EnergyType type, std::int32_t value) {
  SetEnergyValue(type, runtime(type).curValueInt + value);
}

void EnergyController::SetEnergyValue(EnergyType type, float value) {
  // The pause is tested first, so a fractional write to `Power` logs its error only while not
  // paused.
  if (!paused && takesFractions(type)) runtime(type).curValueFloat = value;
}

void EnergyController::SetEnergyValue(EnergyType type, std::int32_t value) {
  if (!paused) runtime(type).curValueInt = value;
}

void EnergyController::AdjustEnergy(EnergyType type, float value) {
  if (takesFractions(type)) SetEnergyValue(type, value * runtime(type).valueMultiplier);
}

void EnergyController::SetEnergyMultiplier(EnergyType type, float value) { runtime(type).valueMultiplier = value; }

bool EnergyController::HasEnergyLeft(EnergyType type) const {
  const RuntimeEnergy energy = GetRuntimeEnergy(type);
  // For a mission energy the comparison is strict: a value equal to `loseGameAmount` counts as
  // used up.
  return (type == EnergyType::Power && energy.curValueInt >= 0) || energy.curValueFloat > energy.loseGameAmount;
}

bool EnergyController::IsPowerMaxed() const {
  return GetRuntimeEnergy(EnergyType::Power).curValueInt >= ResLoadBase::_instance->GeneralConfigs->MaxPower;
}

bool EnergyController::IsEnergyPaused(EnergyType type) const {
  return paused || GetRuntimeEnergy(type).valueMultiplier <= 0;
}
