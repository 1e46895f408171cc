#include "game/opponents/NamingGenerationAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(NamingGenerationAsset, engine::ConfigAsset);
