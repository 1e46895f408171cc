/*
 * Registers the sprite list as a config asset, without logic of its own.
 */
#include "game/ui/widgets/SpritesLinkerAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(SpritesLinkerAsset, engine::ConfigAsset);
