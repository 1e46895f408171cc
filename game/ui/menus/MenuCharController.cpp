#include "game/ui/menus/MenuCharController.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Random.hpp"
#include "engine/base/Registration.hpp"
#include "engine/time/Routine.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/util/gameplay/Gval.hpp"

COMPONENT(MenuCharController, engine::Behaviour);

void MenuCharController::onStart() { startRoutine(fidget()); }

void MenuCharController::LoadMenuCharacter() {
  playerInstance = Gval::playerTransform;
  if (!playerInstance) {
    const SkinID skin = PlayerProgressModule::instance()->skinsProgress->value.equipped;
    playerInstance =
        LevelController::InstantiatePlayer(engine::parse<Character>(engine::nameOf(skin)).value_or(Character::Mabbet),
            AccessoryType::None,
            true,
            CharacterType::Player);
    playerInstance->setParent(&characterTeleportSlots->transform());
  }
  constexpr float towardsTheCamera = -90;
  playerInstance->setPosition({});
  playerInstance->setEulerAngles({0, towardsTheCamera, 0});
  fidgetModel = playerInstance->getComponent<MainCharacterController>();
}

void MenuCharController::PlayMenuEffect(std::int32_t effectType, const engine::Vector3& position) {
  constexpr float longestEffect = 2;
  constexpr engine::Vector3 chest{0, 1, 0};
  const auto effect = ResLoad::instance->LoadEffect(static_cast<ResLoad::EffectTemplates>(effectType));
  if (effect) engine::destroy(engine::instantiate(&effect->object(), {position + chest, {}}), longestEffect);
}

engine::Routine MenuCharController::fidget() {
  constexpr AudioEffectClips sounds[] = {
      AudioEffectClips::SFX_Mb_Fidget_01, AudioEffectClips::SFX_Mb_Fidget_02, AudioEffectClips::SFX_Mb_Fidget_03};
  while (true) {
    co_await engine::seconds(engine::Random::range(minFidgetAnimTime, maxFidgetAnimTime));
    if (!fidgetModel || !fidgetModel->MyAnimator) continue;
    const int type = engine::Random::range(0, 3);
    fidgetModel->MyAnimator->setFloat("FidgetType", static_cast<float>(type));
    fidgetModel->MyAnimator->setTrigger("Fidget");
    if (GUIPanels::instance->isPanelActive(GUIPANEL::UiCanvas_Home))
      AudioSystem::instance->playEffectClip(sounds[type], false);
  }
}
