#include "game/meta/tables/DifficultyConfigAsset.hpp"

#include "engine/base/Registration.hpp"

namespace GameSettings {

ASSET(DifficultyConfigAsset, engine::ConfigAsset);

}  // namespace GameSettings
