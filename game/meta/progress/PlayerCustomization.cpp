/*
 * Registers the asset type of the player's customization record with the engine.
 */
#include "game/meta/progress/PlayerCustomization.hpp"

#include "engine/base/Registration.hpp"

namespace PlayerProgress {

ASSET(PlayerCustomization, engine::ConfigAsset);

}  // namespace PlayerProgress
