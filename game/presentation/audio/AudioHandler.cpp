/*
 * Moves its object to FollowTarget plus FollowOffset in each late frame; without a target the
 * object stays put.
 */
#include "game/presentation/audio/AudioHandler.hpp"

#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"

COMPONENT(AudioHandler, engine::Behaviour);

void AudioHandler::onCreate() {
  Instance = this;
  MyTransform = &transform();
}

void AudioHandler::onLateFrame() {
  if (FollowTarget) transform().setPosition(FollowTarget->position() + FollowOffset);
}
