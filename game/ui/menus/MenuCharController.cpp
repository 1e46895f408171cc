/*
 * Provides the menu's character, its animations and its teleport effects. `LoadMenuCharacter`
 * takes over or creates the runner and stores its controller in `fidgetModel`, which the idle
 * loop, the dance and the race end pose all act on. The idle loop and the dance share one routine
 * handle, so only one of them runs. The entrance waits for the effect pools that `onCreate` starts
 * loading, then shows the character in its slot.
 */
#include "game/ui/menus/MenuCharController.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Random.hpp"
#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Routine.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/core/Quitting.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/effects/EffectPlayer.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/RunnerAnimatorIds.hpp"
#include "game/ui/menus/LoadMainMenuSkip.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/util/gameplay/Gval.hpp"

using ResourceNames::EffectTemplates;

COMPONENT(MenuCharController, engine::Behaviour);
OPERATION(MenuCharController, PlayEntranceAnims);
OPERATION(MenuCharController, Testing_SetCharacter);

void MenuCharController::onCreate() { menuTemplateLoadHandle = startRoutine(LoadMenuTemplates()); }

void MenuCharController::onStart() {
  // A dance started earlier holds the same handle and ends in the idle loop, so a second loop must
  // not start.
  if (!fidgetRoutine.isRunning()) StartFidgetLoop();
}

void MenuCharController::onDestroy() {
  if (programIsQuitting) return;
  // The map still owns the pools here, so it is cleared only afterwards.
  for (auto& [effect, pool] : menuEffectPools) ObjectPool::Destroy(pool);
  menuEffectPools.clear();
}

// --- the character

void MenuCharController::LoadMenuCharacter() {
  constexpr float towardsTheCamera = -90;
  playerInstance = Gval::playerTransform;
  if (playerInstance) {
    playerInstance->getComponent<MainCharacterController>()->SetShadowMenu();
  } else {
    const SkinID skin = PlayerProgressModule::instance()->skinsProgress->value.equipped;
    // Skins and characters are matched by name. A skin whose name is no Character gives Mabbet.
    const Character character = engine::parse<Character>(engine::nameOf(skin)).value_or(Character::Mabbet);
    playerInstance = LevelController::InstantiatePlayer(character, AccessoryType::COUNT, true, CharacterType::Player);
    if (characterTeleportSlots) playerInstance->setParent(&characterTeleportSlots->transform());
  }
  playerInstance->setPosition({});
  playerInstance->setEulerAngles({0, towardsTheCamera, 0});
  fidgetModel = playerInstance->getComponent<MainCharacterController>();
  // A result reported before the character existed is applied now.
  if (hasQualified) takeRaceEndPose();
  LoadMainMenuSkip::FinishedState(LoadMainMenuSkip::LoadState::character);
}

void MenuCharController::ResetCharacters(bool /*recreateSameBGChars*/) {
  CancelEntranceAnims();
  // If this model is also the current runner, only the reference is dropped, because the runner is
  // still in use.
  if (charModels && Gval::playerTransform != &charModels->transform()) engine::destroyNow(&charModels->object());
  charModels = {};
}

void MenuCharController::Testing_SetCharacter(Character character) {
  // COUNT is not a character, so the highest valid value is one below it.
  constexpr auto last = static_cast<Character>(engine::toInt(Character::COUNT) - 1);
  DataHandler::instance->setSelectedCharacter(std::clamp(character, Character::Mabbet, last));
  if (Gval::playerTransform) engine::destroyNow(&Gval::playerTransform->object());
  // With this reference empty, `LoadMenuCharacter` creates a new runner instead of reusing the old
  // one.
  Gval::playerTransform = {};
  LoadMenuCharacter();
  playerInstance->setLocalScale(engine::Vector3::one);
  // `LoadMenuCharacter` puts the character at the world origin; this moves it to the origin of its
  // parent.
  playerInstance->setLocalPosition({});
}

// --- animations of the character

void MenuCharController::StartFidgetLoop() { fidgetRoutine = startRoutine(fidget()); }

engine::Routine MenuCharController::fidget() {
  constexpr AudioEffectClips sounds[] = {
      AudioEffectClips::SFX_Mb_Fidget_01, AudioEffectClips::SFX_Mb_Fidget_02, AudioEffectClips::SFX_Mb_Fidget_03};
  while (true) {
    co_await engine::seconds(engine::Random::range(minFidgetAnimTime, maxFidgetAnimTime));
    // Checked after each wait, since the character may be loaded or replaced in the meantime.
    if (!fidgetModel || !fidgetModel->MyAnimator) continue;
    // One number selects both the animation and its sound, so it must stay within the three
    // entries of `sounds`.
    const int type = engine::Random::range(0, 3);
    fidgetModel->MyAnimator->setFloat("FidgetType", static_cast<float>(type));
    fidgetModel->MyAnimator->setTrigger("Fidget");
    if (GUIPanels::instance->isPanelActive(GUIPANEL::UiCanvas_Home))
      AudioSystem::instance->playEffectClip(sounds[type], false);
  }
}

void MenuCharController::ShowRaceEnd(std::optional<bool> qualified) {
  hasQualified = qualified;
  if (fidgetModel) takeRaceEndPose();
}

void MenuCharController::takeRaceEndPose() const {
  engine::Animator& animator = *fidgetModel->MyAnimator;
  // True gives type 0 and false type 1, both with the finish flag on. No value gives 0 with the
  // flag off, which ends the pose. The trigger comes last, when both parameters are in place.
  animator.setInt(RunnerAnimatorIds::GoalType, hasQualified.value_or(true) ? 0 : 1);
  animator.setBool(RunnerAnimatorIds::FinishId, hasQualified.has_value());
  animator.setTrigger(RunnerAnimatorIds::IdleId);
}

void MenuCharController::AnimateDance() {
  if (!fidgetModel) return;
  // Stops the idle loop so that no fidget interrupts the dance. If a dance is running, it starts
  // over.
  fidgetRoutine.kill();
  fidgetRoutine = startRoutine(dance());
}

engine::Routine MenuCharController::dance() {
  constexpr const char* ANIM_DANCE = "Stattoken";
  constexpr const char* CLIP_DANCE = "Yrrels_MM_Idle_Stattoken";
  // `PlayAnimation` returns the seconds to wait before the idle animations resume.
  co_await engine::seconds(fidgetModel->PlayAnimation(ANIM_DANCE, CLIP_DANCE));
  // `fidget` never finishes, so from here on this routine is the idle loop.
  co_await fidget();
}

void MenuCharController::PlayEntranceAnims() {
  if (!AllowInput()) return Log::WriteError("Tried to start new EntranceAnims while animations already in progress");
  entranceAnimsHandle = startRoutine(enter());
}

engine::Routine MenuCharController::enter() {
  while (GUIPanels::instance->ongoingPanelLoad != GUIPANEL::None) co_await engine::nextFrame;
  // The pools must be filled before `PlayMenuEffect` below, and the home screen must be open or
  // loading.
  while (menuTemplateLoadHandle.isRunning() || !GUIPanels::instance->isPanelActiveOrLoading(GUIPANEL::UiCanvas_Home))
    co_await engine::nextFrame;

  const engine::Ref<engine::Transform> character =
      characterTeleportSlots ? characterTeleportSlots->transform().child(0) : nullptr;
  if (!character) {
    Log::WriteError("EntranceAnimsHandler slot null or transform child out of bounds");
    co_return;
  }
  // The shadow and the effect use the position of the slot, not that of the character.
  const engine::Vector3 place = characterTeleportSlots->transform().position();
  characterTeleportSlots->play("char_select-teleport", 0, 0.5f);
  character->object().setActive(true);
  character->setLocalScale(engine::Vector3::one);
  if (const auto body = character->getComponent<MainCharacterController>()) body->EnableShadow(place);
  PlayMenuEffect(EffectTemplates::Effect_Teleport_In, place);
  AudioSystem::instance->playEffectClip(AudioEffectClips::SFX_Character_Teleport_In, false);
  // Keeps the routine running a little longer, so `AllowInput` stays false for another quarter of
  // a second.
  co_await engine::seconds(0.25f);
}

// --- effects

// The effects are children of this object, so that a teleport effect plays on while the scene changes.
engine::Routine MenuCharController::LoadMenuTemplates() {
  struct Stock {
    EffectTemplates effect;
    int count;
  };
  static constexpr Stock stocks[] = {
      {EffectTemplates::Effect_Teleport_In, 3}, {EffectTemplates::Effect_Teleport_Out, 2}};

  co_await engine::nextFrame;
  for (const Stock& stock : stocks) {
    // The pool enters the map before its template is loaded, which lets `PlayMenuEffect` tell an
    // unknown effect from one that isn't ready.
    ObjectPool& pool =
        *(menuEffectPools[stock.effect] = std::make_unique<ObjectPool>(engine::nameOf(stock.effect), stock.count));
    pool.DefaultParent = &transform();
    const AsyncLoadPtr load = ResLoad::LoadBundleAssetAsync<engine::Transform>(
        ResLoad::GetEffectTemplatePath(stock.effect), ResLoad::TemplateExtension);
    co_await loaded(load);
    // A failed load leaves this pool without a template and goes on to the next effect.
    if (!load->transform()) continue;
    pool.SetTemplate(load->transform());
    for (int i = 0; i < stock.count; ++i) pool.AddItemToPool(true);
  }
}

engine::Ref<EffectPlayer> MenuCharController::PlayMenuEffect(EffectTemplates effect, const engine::Vector3& position) {
  const auto found = menuEffectPools.find(effect);
  if (found == menuEffectPools.end() || !found->second->TemplateSet) {
    Log::WriteError((found == menuEffectPools.end() ? "No object pool for effect " : "Pool not populated yet ") +
                    engine::nameOf(effect));
    return {};
  }
  const ObjectPool::ItemPtr item = found->second->TakeItem(false);
  const auto player = item->MyTransform->getComponent<EffectPlayer>();
  player->MyPoolItem = item->GetReference();
  // Placed before it is activated, so that it doesn't appear where the pooled object was last
  // used.
  player->transform().setPosition(position + player->PositionOffset);
  player->object().setActive(true);
  player->Play({}, {}, 0, false);
  return player;
}
