#include "game/presentation/characters/AccessoriesAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(AccessoriesAsset, engine::ConfigAsset);
