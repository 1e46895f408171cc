#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/framework/core/ObjectPool.hpp"
#include "game/framework/resources/ResourceNames.hpp"
#include "game/presentation/characters/Character.hpp"

#include <map>
#include <memory>

class EffectPlayer;
class MainCharacterController;
namespace engine {
class Animator;
}

// The character that stands in the menu and cannot keep still. The next run takes it along.
class MenuCharController : public engine::Behaviour {
public:
  // Where it stands; the trigger "Play" takes it away, the state "char_select-teleport" brings it.
  engine::Ref<engine::Animator> characterTeleportSlots;
  engine::RoutineHandle menuTemplateLoadHandle;      // runs while its effects load
  engine::Ref<engine::Transform> playerInstance;     // the character
  engine::Ref<MainCharacterController> fidgetModel;  // the same

  // The runner of the last race if there is one, else a new one in the equipped skin.
  void LoadMenuCharacter();
  // Once, and then it fidgets again.
  void AnimateDance();
  // One of the two teleports; none until they are loaded, which is logged.
  engine::Ref<EffectPlayer> PlayMenuEffect(ResourceNames::EffectTemplates effect, const engine::Vector3& position);

  // It teleports in, once the home screen is there.
  void PlayEntranceAnims();
  void CancelEntranceAnims() { entranceAnimsHandle.kill(); }
  bool AllowInput() const { return !entranceAnimsHandle.isRunning(); }

  // A second model that the scene may show; resetting removes it and ends the entrance.
  engine::Ref<MainCharacterController> GetCharacter(Character) const { return charModels; }
  void ResetCharacters(bool recreateSameBGChars);

  // For developers: selects this character and makes the hero anew.
  void Testing_SetCharacter(Character character);

  void onCreate() override;
  void onStart() override;
  void onDestroy() override;

  FIELDS(minFidgetAnimTime, maxFidgetAnimTime, characterTeleportSlots, charModels)

private:
  engine::Routine LoadMenuTemplates();
  void StartFidgetLoop();
  engine::Routine fidget();
  engine::Routine dance();
  engine::Routine enter();

  float minFidgetAnimTime = 1;  // seconds of rest
  float maxFidgetAnimTime = 5;
  engine::Ref<MainCharacterController> charModels;

  engine::RoutineHandle entranceAnimsHandle;
  engine::RoutineHandle fidgetRoutine;  // fidgeting or dancing
  std::map<ResourceNames::EffectTemplates, std::unique_ptr<ObjectPool>> menuEffectPools;
};
