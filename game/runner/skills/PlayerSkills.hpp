#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/level/objects/LaneObjectType.hpp"

#include <vector>

class EffectPlayer;

// The player's stamina in a race, and the speed boost that spends it. Requests, gains and losses count only from the
// start of the run until it is ending.
class PlayerSkills : public engine::Behaviour {
public:
  // What asks for the boost; the tuning asset chooses.
  enum BoostInput : std::int32_t { Button, DoubleTap, DoubleTapUntilEmpty, Hold };

  LaneObjectType selectedSkill{};
  bool staminaRegen = false;    // from running out until it is regained
  bool isOutOfStamina = false;  // the part of that in which the runner stands still
  bool boosting = false;

  void Init();

  // --- stamina

  float PlayerStamina() const { return playerStamina; }
  bool IsOutOfStamine() const { return playerStamina <= 0; }
  // What running takes in a second.
  static float DrainRate();
  // For this frame, at so much a second. With nothing left the runner stops to catch its breath.
  void ConsumeStamina(float amount);
  // Adds stamina, and the skill if there is none.
  void AddSkill(LaneObjectType type, float energyCount);
  void SetStamina(float amount);
  // Down to half of the most.
  void RemoveExtraStamina();

  // --- the boost

  // `inputType` 0 is the button, 1 a finger. While the runner is not running it waits as long as the finger stays.
  void RequestSkillUse(std::int32_t inputType, bool instant);
  void UseSelectedSkill();
  void UseSkill(LaneObjectType type);
  void SelectSkill(LaneObjectType type);
  void RemoveSkill(LaneObjectType type);
  void StopAllSkills(bool isPlayer);
  // As at the start.
  void ClearSkills();

  void onStart() override { Init(); }
  void onFrame() override;
  void onDestroy() override;

private:
  engine::Routine waitUntilRunning(std::int32_t inputType);
  engine::Routine waitForSecondTap();
  engine::Routine waitForHold();
  engine::Routine boost();
  engine::Routine regainStamina();
  void BoostStart();
  void BoostEnd();
  void stopBoost();
  void stopBoostEffect();
  void UpdateUI() const;
  void UpdateUI(bool powerUpButtonActive) const;

  LaneObjectType ownedSkill{};
  bool isInitialized = false;
  std::int32_t testGroup = DoubleTap;
  engine::RoutineHandle speedBoostRoutine, inputRoutine, waitForRequestRoutine;
  float playerStamina = 0, maxStamina = 0;
  engine::Ref<EffectPlayer> boostEffect;
};
