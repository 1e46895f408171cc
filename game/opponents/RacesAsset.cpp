#include "game/opponents/RacesAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(RacesAsset, SerializedConfigAsset);
