#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/framework/core/ObjectPool.hpp"
#include "game/framework/resources/ResourceNames.hpp"
#include "game/presentation/characters/Character.hpp"

#include <map>
#include <memory>
#include <optional>

class EffectPlayer;
class MainCharacterController;
namespace engine {
class Animator;
}

// The character in the menu, with its idle animations. The next race uses the same object.
class MenuCharController : public engine::Behaviour {
public:
  // The place of the character. The trigger "Play" teleports it out, the state "char_select-teleport" teleports it in.
  engine::Ref<engine::Animator> characterTeleportSlots;
  engine::RoutineHandle menuTemplateLoadHandle;      // runs while the effects are loading
  engine::Ref<engine::Transform> playerInstance;     // the character
  engine::Ref<MainCharacterController> fidgetModel;  // a component of `playerInstance`

  // Uses the runner of the last race if there is one; otherwise creates one in the equipped skin.
  void LoadMenuCharacter();
  // While `qualified` has a value, the character cheers, or looks as beaten as behind the finish line. This also holds
  // for a character that is loaded later.
  void ShowRaceEnd(std::optional<bool> qualified);
  // Dances once, then continues with the idle animations.
  void AnimateDance();
  // `effect` is one of the two teleport effects. Returns null, and logs an error, if it is not loaded yet.
  engine::Ref<EffectPlayer> PlayMenuEffect(ResourceNames::EffectTemplates effect, const engine::Vector3& position);

  // Teleports the character in when the home screen is open.
  void PlayEntranceAnims();
  void CancelEntranceAnims() { entranceAnimsHandle.kill(); }
  bool AllowInput() const { return !entranceAnimsHandle.isRunning(); }

  // A second model that the scene may contain. `ResetCharacters` removes it and stops the entrance.
  engine::Ref<MainCharacterController> GetCharacter(Character) const { return charModels; }
  void ResetCharacters(bool recreateSameBGChars);

  // For developers: selects this character and creates the hero again.
  void Testing_SetCharacter(Character character);

  void onCreate() override;
  void onStart() override;
  void onDestroy() override;

  FIELDS(minFidgetAnimTime, maxFidgetAnimTime, characterTeleportSlots, charModels)

private:
  void takeRaceEndPose() const;
  engine::Routine LoadMenuTemplates();
  void StartFidgetLoop();
  engine::Routine fidget();
  engine::Routine dance();
  engine::Routine enter();

  float minFidgetAnimTime = 1;  // seconds between two idle animations
  float maxFidgetAnimTime = 5;
  engine::Ref<MainCharacterController> charModels;

  std::optional<bool> hasQualified;
  engine::RoutineHandle entranceAnimsHandle;
  engine::RoutineHandle fidgetRoutine;  // idle animations, or the dance
  std::map<ResourceNames::EffectTemplates, std::unique_ptr<ObjectPool>> menuEffectPools;
};
