#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/meta/saves/TutorialPlayerProgress.hpp"

// How far the player is in the tutorials of the menu. This component is on the object of the PlayerProgressModule.
class TutorialPlayerProgressModule : public engine::Behaviour {
public:
  // Creates the module on the first call.
  static engine::Ref<TutorialPlayerProgressModule> Instance();

  engine::Asset<PlayerProgress::TutorialPlayerProgress> tutorialPlayerProgress;

  TutorialState GetState(TutorialType type) const { return tutorialPlayerProgress->value.GetState(type); }
  bool IsActive(TutorialType type) const { return GetState(type) == TutorialState::Active; }
  // Does not save: call `Save` afterwards.
  void SetState(TutorialType type, TutorialState state) { tutorialPlayerProgress->value.SetState(type, state); }
  void Save() { tutorialPlayerProgress->Save(); }
  // Marks one tutorial as completed and the next one as active, and saves.
  void Advance(TutorialType completed, TutorialType next);

  void onCreate() override;
};
