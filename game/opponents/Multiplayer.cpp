#include "game/opponents/Multiplayer.hpp"

#include "engine/base/Registration.hpp"

ASSET(Multiplayer, SerializedConfigAsset);
