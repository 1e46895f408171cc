/*
 * Registers `DifficultyConfigAsset` with the engine as a config asset.
 */
#include "game/meta/DifficultyConfigAsset.hpp"

#include "engine/base/Registration.hpp"

namespace GameSettings {

ASSET(DifficultyConfigAsset, engine::ConfigAsset);

}  // namespace GameSettings
