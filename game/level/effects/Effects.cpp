// Pooled particle effects, and the emojis of the audience.

#include "engine/graphics/ParticleSystem.hpp"
#include "engine/scene/SceneObject.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/framework/resources/ResourceJobs.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/effects/EffectPlayer.hpp"
#include "game/level/effects/EmojiParticleInfo.hpp"
#include "game/runner/skills/EmojiTypeFlags.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/util/Tools.hpp"

// Only the first call for an effect type creates its pool and fixes the capacity. A further call
// keeps that pool and queues another job to fill it. The returned job is already in the queue.
JobQueue::Job LevelController::CreateEffectPool(ResLoad::EffectTemplates effectType,
    std::int32_t capacity,
    TransformRef parent,
    std::int32_t ensureCountAvailable) {
  std::unique_ptr<ObjectPool>& pool = EffectPools.at(static_cast<std::size_t>(effectType));
  if (!pool) pool = std::make_unique<ObjectPool>(engine::nameOf(effectType), capacity);
  const std::string path = ResLoad::GetEffectTemplatePath(effectType);
  // The load of the template starts here, before the queue gets to the job.
  const auto job = std::make_shared<PopulateObjectPool>(path,
      ResLoad::LoadBundleAssetAsync<engine::Transform>(path, ResLoad::TemplateExtension),
      *pool,
      parent,
      static_cast<std::int16_t>(ensureCountAvailable),
      engine::toInt(effectType));
  MyJobQueue.AddToQueue(job);
  return job;
}

engine::Ref<EffectPlayer> LevelController::PlayEffect(ResLoad::EffectTemplates effectType,
    Vector3 pos,
    TransformRef followTarget,
    engine::Ref<LaneObject> laneObject,
    float duration,
    bool /*fixedPos*/,
    bool unscaledDeltaTime,
    bool usePoolOnly) {
  // Logs nothing while the pools are still being filled.
  ObjectPool* const pool = EffectPools.at(static_cast<std::size_t>(effectType)).get();
  // A missing pool and a missing template are both normal early in the level's start, so each
  // becomes an error only from its own state on. The caller gets null in either case and must
  // expect it.
  if (!pool) {
    if (InitializeState >= LevelInitializeState::JobsDone)
      Log::WriteError("No object pool for effect " + engine::nameOf(effectType));
    return {};
  }
  if (!pool->TemplateSet) {
    if (InitializeState >= LevelInitializeState::CleanupStart)
      Log::WriteError("Template not set for effect " + engine::nameOf(effectType));
    return {};
  }
  // With `usePoolOnly` the effect is dropped when no instance is free, so nothing is taken from
  // the pool.
  if (usePoolOnly && pool->CountAvailable() < 1) return {};

  const ObjectPool::ItemPtr item = pool->TakeItem(false);
  const engine::Ref<EffectPlayer> effect = item->MyTransform->getComponent<EffectPlayer>();
  // Has to be set before the effect plays, because `EffectPlayer::Stop` finds the way back to the
  // pool through it.
  effect->MyPoolItem = item->GetReference();
  effect->setEnabled(true);
  PositionAndPlayEffect(effect, pos, followTarget, laneObject, duration, false, unscaledDeltaTime);
  return effect;
}

// Plays an effect without a pool, from a new instance of its template. `MyPoolItem` is not set, so
// the effect destroys its object at the end. The result is null if the template cannot be loaded.
engine::Ref<EffectPlayer> LevelController::PlayEffectUnpooled(ResLoad::EffectTemplates effectType,
    Vector3 pos,
    TransformRef followTarget,
    engine::Ref<LaneObject> laneObject,
    float duration,
    bool unscaledDeltaTime) {
  const TransformRef model = ResLoad::instance->LoadEffect(effectType);
  if (!model) return {};
  const engine::Ref<EffectPlayer> effect = engine::instantiate(&model->object())->getComponent<EffectPlayer>();
  PositionAndPlayEffect(effect, pos, followTarget, laneObject, duration, false, unscaledDeltaTime);
  return effect;
}

void LevelController::PositionAndPlayEffect(engine::Ref<EffectPlayer> effectPlayer,
    Vector3 pos,
    TransformRef followTarget,
    engine::Ref<LaneObject> laneObject,
    float duration,
    bool /*fixedPos*/,
    bool unscaledDeltaTime) {
  // The effect is placed before it becomes active, so it does not show up at the spot of its last
  // use. A follow target does not change this position until the next `onFrame`.
  effectPlayer->transform().setPosition(pos + effectPlayer->PositionOffset);
  effectPlayer->object().setActive(true);
  effectPlayer->Play(followTarget, laneObject, duration, unscaledDeltaTime);
}

// --- emojis

static engine::Routine PlayEmojiRoutine(engine::Ref<LevelController> level, std::vector<std::int32_t> indexes) {
  // The routine owns its list of indexes, as it goes on after `PlayEmoji` has returned. Emojis are
  // emitted one at a time, with the configured interval after each.
  for (const std::int32_t index : indexes) {
    level->EmitEmojiByIndex(index);
    co_await engine::seconds(ResLoad::instance->GeneralConfigs->particleInfo.likesIntervalMin);
  }
}

void LevelController::PlayEmoji(EmojiTypeFlags types, std::int32_t count, std::string_view actionName) {
  if (!emojiParticleInfo) return;  // still being loaded
  // The text depends only on the name, so it appears even if `types` selects no emoji.
  if (!actionName.empty()) emojiParticleInfo->ShowActionText(Loc::translated(actionName));

  // Bit k of `types` stands for particle system k.
  std::array<std::int32_t, 5> kinds{};
  // Collects the selected systems at the front of `kinds`. With bits 1 and 4 set it holds 1, 4, 0,
  // 0, 0 and `kindCount` is 2, so `draw` gives 1 or 4 and does not reach the unused zeros.
  int kindCount = 0;
  for (std::int32_t k = 1; k <= 5; ++k)
    if (Tools::flagCheck(types, Tools::intToFlag(k))) kinds[kindCount++] = k;
  if (kindCount == 0) return;
  const auto draw = [&] { return kinds[engine::Random::range(0, kindCount)]; };

  // A count of 0 or less also emits one emoji.
  if (count <= 1) return EmitEmojiByIndex(draw());
  std::vector<std::int32_t> indexes(count);
  // Each emoji is drawn on its own, so kinds can repeat: a count of 3 may give 4, 1, 4.
  for (std::int32_t& index : indexes) index = draw();
  startRoutine(PlayEmojiRoutine(this, std::move(indexes)));
}

// `PlayEmoji` passes 1 to 5, so `emojiParticles` needs six entries, with the unused system at 0.
void LevelController::EmitEmojiByIndex(std::int32_t index) { emojiParticles.at(index)->emit(1); }
