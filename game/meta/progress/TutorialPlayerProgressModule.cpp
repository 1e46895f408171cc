/*
 * Loads the tutorial progress and moves it from one step to the next. The component sits on the
 * object of `PlayerProgressModule`, so asking for it creates that module first and it stays across
 * scenes with it.
 */
#include "game/meta/progress/TutorialPlayerProgressModule.hpp"

#include "engine/base/Registration.hpp"
#include "game/meta/progress/MetaContent.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"

COMPONENT(TutorialPlayerProgressModule, engine::Behaviour);

static engine::Ref<TutorialPlayerProgressModule> theTutorialProgress;

engine::Ref<TutorialPlayerProgressModule> TutorialPlayerProgressModule::Instance() {
  if (!theTutorialProgress) PlayerProgressModule::instance()->object().addComponent<TutorialPlayerProgressModule>();
  return theTutorialProgress;
}

void TutorialPlayerProgressModule::onCreate() {
  theTutorialProgress = this;
  MetaContent::loadSaved(tutorialPlayerProgress, "Meta/TutorialPlayerProgress");
}

void TutorialPlayerProgressModule::Advance(TutorialType completed, TutorialType next) {
  SetState(completed, TutorialState::Completed);
  // If both types are the same, the later call decides and the step ends up active.
  SetState(next, TutorialState::Active);
  Save();
}
