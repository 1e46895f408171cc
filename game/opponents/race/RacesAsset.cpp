#include "game/opponents/race/RacesAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(RacesAsset, SerializedConfigAsset);
