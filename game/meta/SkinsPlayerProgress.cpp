/*
 * Registers `SkinsPlayerProgress` with the engine as a config asset.
 */
#include "game/meta/SkinsPlayerProgress.hpp"

#include "engine/base/Registration.hpp"

namespace PlayerProgress {

ASSET(SkinsPlayerProgress, engine::ConfigAsset);

}  // namespace PlayerProgress
