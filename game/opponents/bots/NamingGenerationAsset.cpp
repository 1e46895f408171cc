#include "game/opponents/bots/NamingGenerationAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(NamingGenerationAsset, engine::ConfigAsset);
