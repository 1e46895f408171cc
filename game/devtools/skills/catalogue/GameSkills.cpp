/*
 * Changes item stats at run time and manages the shared parts of timed power-ups. ModifyStatSkill
 * writes to the item asset and is done in one call. GameSkill resets its clock when a record is
 * created and again when the skill ends, since the asset outlives the run.
 */
#include "game/devtools/skills/catalogue/GameSkills.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Material.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/ui/Image.hpp"
#include "game/devtools/skills/ItemAssetActivations.hpp"
#include "game/devtools/skills/SkillGroupActivation.hpp"
#include "game/framework/core/Log.hpp"
#include "game/level/LevelController.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/util/Tools.hpp"
#include "game/util/scene/SceneTools.hpp"

#include <limits>

namespace Quennet::Skills {

ASSET(ModifyStatSkill, BaseSkill);
ASSET(GameSkill, BaseSkill);

SkillStatus ModifyStatSkill::DoExecution(SkillGroupActivation& group, int) {
  // Every entry of the matching type is changed. From 2 with a value of 3, Increment gives 5, Set
  // 3 and Multiply 6.
  for (ItemAsset::ItemStat& stat : group.itemAssetActivations.itemAsset->stats) {
    if (stat.statType != statType) continue;
    float& added = stat.value.runtimeValueFlat;
    switch (action) {
      case Action::Increment: added += value; break;
      case Action::Set: added = value; break;
      case Action::Multiply: added *= value; break;
      case Action::Divide: added /= value; break;
      default: Log::WriteError("Unhandled case " + Tools::numberAndName(action));
    }
  }
  return SkillStatus::Done;
}

void GameSkill::StopExecution() {
  // Infinity lies past any finite duration, so the length need not be known here.
  Elapsed = std::numeric_limits<float>::infinity();
  IsSkillActive = false;
}

void GameSkill::SetIconFillAmount(engine::Ref<engine::Image> image, float elapsed, float duration) {
  constexpr std::int32_t fillAmount = engine::Graphics::propertyId("_fillAmount");
  // After 3 of 12 seconds the fill is 0.75. The result is not clamped, and duration must not be 0.
  if (image && image->material()) image->material()->setFloat(fillAmount, 1 - elapsed / duration);
}

std::unique_ptr<SkillActivationBase> GameSkill::CreateActivation(SkillGroupActivation&, int) {
  Elapsed = 0;
  return std::make_unique<SkillActivation>();
}

void GameSkill::SkillExecutionEnded(SkillGroupActivation& group, int skillIndex) {
  Elapsed = 0;
  IsSkillActive = false;
  const auto* const record = group.recordOf<SkillActivation>(skillIndex);
  // Ending a group also reaches skills that never started; they have no instance to destroy and
  // play no sound.
  if (!record) return;
  if (record->Instance) Tools::Destroy(&record->Instance->object());
  if (LevelController::instance && !LevelController::instance->RunEnding)
    AudioSystem::instance->playEffectClip(AudioEffectClips::SFX_PowerUp_Off, false);
}

}  // namespace Quennet::Skills
