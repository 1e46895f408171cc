/*
 * Registers EventsConfigAsset with the engine as a kind of ConfigAsset.
 */
#include "game/framework/config/EventsConfigAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(EventsConfigAsset, engine::ConfigAsset);
