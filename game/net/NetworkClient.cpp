/*
 * Registers the NetworkClient component with engine::Behaviour as its base.
 */
#include "game/net/NetworkClient.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(NetworkClient, engine::Behaviour);
