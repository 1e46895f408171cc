#include "game/level/track/ThemeInfoAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(ThemeInfoAsset, engine::ConfigAsset);
