#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/level/objects/LaneObjectType.hpp"

#include <vector>

class EffectPlayer;

// The player's stamina in a race, and the speed boost that uses it. Requests, gains and losses are ignored before the
// start of the run and after its end has begun.
class PlayerSkills : public engine::Behaviour {
public:
  // The input that starts the boost. The tuning asset selects it.
  enum BoostInput : std::int32_t { Button, DoubleTap, DoubleTapUntilEmpty, Hold };

  LaneObjectType selectedSkill{};
  bool staminaRegen = false;    // true from the moment when the stamina is used up until it has recovered
  bool isOutOfStamina = false;  // true while the runner stands still to recover
  bool boosting = false;

  void Init();

  // --- stamina

  float PlayerStamina() const { return playerStamina; }
  bool IsOutOfStamine() const { return playerStamina <= 0; }
  // Returns the stamina that running uses per second.
  static float DrainRate();
  // Uses stamina for this frame, at a rate of `amount` per second. When it is used up, the runner stops to recover.
  void ConsumeStamina(float amount);
  // Adds stamina, and also the skill if the player has none.
  void AddSkill(LaneObjectType type, float energyCount);
  void SetStamina(float amount);
  // Reduces the stamina to half of the maximum.
  void RemoveExtraStamina();

  // --- the boost

  // `inputType` is 0 for the button and 1 for a finger. If the runner is not running, the request waits as long as the
  // finger stays down.
  void RequestSkillUse(std::int32_t inputType, bool instant);
  void UseSelectedSkill();
  void UseSkill(LaneObjectType type);
  void SelectSkill(LaneObjectType type);
  void RemoveSkill(LaneObjectType type);
  void StopAllSkills(bool isPlayer);
  // Restores the state of the start of the run.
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
