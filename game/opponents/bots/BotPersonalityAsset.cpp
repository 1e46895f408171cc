/*
 * Registers `BotPersonalityAsset` as an asset type derived from `SerializedConfigAsset`.
 */
#include "game/opponents/bots/BotPersonalityAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(BotPersonalityAsset, SerializedConfigAsset);
