/*
 * Registers the asset type of the player's skins with the engine.
 */
#include "game/meta/progress/SkinsPlayerProgress.hpp"

#include "engine/base/Registration.hpp"

namespace PlayerProgress {

ASSET(SkinsPlayerProgress, engine::ConfigAsset);

}  // namespace PlayerProgress
