#include "game/presentation/characters/CharacterInfoAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(CharacterInfoAssetBase, engine::ConfigAsset);
ASSET(CharacterInfoAsset, CharacterInfoAssetBase);
