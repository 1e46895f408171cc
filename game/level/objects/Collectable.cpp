/*
 * Grants the reward of a pick-up and takes the pick-up off the track. The amounts come from the
 * shared tuning asset, looked up by type, and go to the skills and the character that the current
 * level holds. A type without a tuning entry yields zero amounts and a log entry instead of a
 * failure.
 */
#include "game/level/objects/Collectable.hpp"

#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/level/LevelController.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/skills/PlayerSkills.hpp"

COMPONENT(Collectable, engine::Behaviour);
COMPONENT(CollectableHolder, engine::Behaviour);

namespace {

// Returns an entry of zeros, and logs an error, for a type without an entry.
GeneralConfigsAsset::CollectableInfo FindCollectableInfoOfType(LaneObjectType type) {
  for (const auto& info : ResLoadBase::_instance->GeneralConfigs->multiplayerCollectables)
    if (info.type == type) return info;
  Log::WriteError("Couldn't find collectable info from general configs. Type: " + engine::nameOf(type));
  return {};
}

}  // namespace

void Collectable::GiveReward() {
  LevelController& level = *LevelController::instance;
  // Leaves before the pick-up is deactivated, so it stays on the track.
  if (!level.playerSkills) return;
  if (type == LaneObjectType::Collectable_SpeedBoost) {
    AudioSystem::instance->playEffectClip(AudioEffectClips::SFX_Collect_Bottle, false);
    level.playerSkills->AddSkill(type, FindCollectableInfoOfType(type).staminaGain);
    // The reduction is read from the gadget boost's entry, not from the entry of the collected
    // type.
    level.MainCharacterController_->RechargeGadget(
        FindCollectableInfoOfType(LaneObjectType::Collectable_GadgetBoost).gadgetCooldownDurationReduction);
  } else {
    Log::WriteError("Tried to collect unused collectable type: " + engine::nameOf(type));
  }
  // Also runs for an unhandled type. Deactivating the parent switches off the whole pick-up, not
  // just this collider part.
  transform().parent()->object().setActive(false);
}
