/*
 * Registers EventsConfigAsset as an asset type based on ConfigAsset.
 */
#include "game/framework/EventsConfigAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(EventsConfigAsset, engine::ConfigAsset);
