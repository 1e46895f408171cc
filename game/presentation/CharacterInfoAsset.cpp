/*
 * Registers CharacterInfoAsset with the engine as a kind of engine::ConfigAsset.
 */
#include "game/presentation/CharacterInfoAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(CharacterInfoAsset, engine::ConfigAsset);
