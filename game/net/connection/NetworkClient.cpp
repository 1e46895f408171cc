#include "game/net/connection/NetworkClient.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(NetworkClient, engine::Behaviour);
