/*
 * Registers the content loader, which publishes itself on creation and outlives scene changes.
 */
#include "game/framework/ResLoadBase.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(ResLoadBase, engine::Behaviour);

void ResLoadBase::onCreate() {
  _instance = this;
  engine::keepAcrossScenes(&object());
}
