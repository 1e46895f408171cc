#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/meta/saves/TutorialPlayerProgress.hpp"

// How far the player is in the lessons of the menu; on the object of the PlayerProgressModule.
class TutorialPlayerProgressModule : public engine::Behaviour {
public:
  // Made when it is first asked for.
  static engine::Ref<TutorialPlayerProgressModule> Instance();

  engine::Asset<PlayerProgress::TutorialPlayerProgress> tutorialPlayerProgress;

  TutorialState GetState(TutorialType type) const { return tutorialPlayerProgress->value.GetState(type); }
  bool IsActive(TutorialType type) const { return GetState(type) == TutorialState::Active; }
  // The caller saves.
  void SetState(TutorialType type, TutorialState state) { tutorialPlayerProgress->value.SetState(type, state); }
  void Save() { tutorialPlayerProgress->Save(); }
  // Completes one lesson, begins the next, and saves.
  void Advance(TutorialType completed, TutorialType next);

  void onCreate() override;
};
