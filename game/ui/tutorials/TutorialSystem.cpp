#include "game/ui/tutorials/TutorialSystem.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(TutorialSystem, engine::Behaviour);

void TutorialSystem::onCreate() { instance = this; }
void TutorialSystem::onFrame() {}
void TutorialSystem::onDestroy() {}
void TutorialSystem::CancelAllTutorials() {}
