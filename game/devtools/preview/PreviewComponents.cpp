/*
 * Builds preview objects for development scenes from the same templates and renderers that the
 * game uses, and shows short developer messages. The character is finished within its start call,
 * whereas the block is set up as jobs that its frame handler works off in small slices. Both
 * depend on `ResLoad` being ready when they start. The message display shares one static instance,
 * through which a static call fills the label and sets the countdown that later hides it.
 */
#include "game/devtools/preview/PreviewComponents.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Registration.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/blocks/Block.hpp"
#include "game/level/blocks/BlockInfo.hpp"
#include "game/level/blocks/BlockPromise.hpp"
#include "game/level/track/SiteTemplate.hpp"
#include "game/presentation/characters/CharacterRenderer.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "game/util/scene/SceneTools.hpp"

COMPONENT(PreviewCharacter, engine::Behaviour);
COMPONENT(PreviewBlock, engine::Behaviour);
COMPONENT(ModelPreviewSceneAnimatorUpdater, engine::Behaviour);
COMPONENT(ProtoDev_Info, engine::Behaviour);

void PreviewCharacter::onStart() {
  constexpr int mostSteps = 100;
  JobQueue jobs;
  getComponentInChildren<CharacterRenderer>()->Init(character, jobs, ResLoad::instance->runtimeTextureAtlaser);
  // Works off the whole queue here, because it is a local variable that no later frame could
  // update. The step limit ends the loop even if a job never completes.
  for (int step = 0; step < mostSteps && !jobs.AllDone(); ++step) jobs.Update(JobQueue::MaxSecondsPerFrame);
}

static const BlockTemplate* blockNamed(Site site, std::string_view identifier) {
  if (const auto& found = ResLoad::instance->SiteTemplates.at(engine::toInt(site)))
    for (BlockTemplate& candidate : found->LevelBlockInfo->Blocks)
      if (candidate.IdentifierName == identifier) return &candidate;
  return nullptr;
}

void PreviewBlock::onStart() {
  // The result points into the loaded templates, so the pick-ups are erased from the copy in
  // `layout`. That copy is a member because the promise receives its address and the jobs run on
  // after this method.
  const BlockTemplate* const shipped = blockNamed(site, identifier);
  if (!shipped) return Log::WriteError("Block not found " + identifier);
  layout = *shipped;
  // Leaves out the pick-ups, because they come from the pools of a level.
  std::erase_if(layout.LaneObjects, [](const auto& placement) { return Gval::IsCollectable(placement.ObjectType); });
  const auto empty = ResLoad::LoadBundleAsset<engine::Transform>("Templates/Block", ResLoad::TemplateExtension);
  const auto promise = std::make_shared<BlockPromise>(&layout);
  block = promise->Block = engine::instantiate(empty->object(), transform())->getComponent<Block>();
  // Moves the block back by half its length to centre it: with a distance of 60, z becomes -30.
  block->transform().setLocalPosition({0, 0, -promise->Distance() / 2});
  block->SetData(promise);
  Block::SetupWithTemplate(jobs, 0, false, promise, true, Site::None);
}

void PreviewBlock::onFrame() {
  constexpr float secondsAFrame = 0.002f;
  jobs.Update(secondsAFrame);
  // `block` stays null if the identifier was not found, so nothing happens then.
  if (!block || !jobs.AllDone()) return;
  engine::SceneObject& built = block->object();
  for (const auto part : built.getComponentsInChildren<engine::Transform>(true)) Tools::StripDownTemplate(part);
  built.setActive(true);
  // The parts must be stripped once, after the last job, so the component switches itself off
  // here.
  setEnabled(false);
}

void ModelPreviewSceneAnimatorUpdater::onCreate() { animator = getComponent<engine::Animator>(); }

void ProtoDev_Info::showProtoDev_Info(std::string_view text, float incTime) {
  if (!instance) return;
  // Each char adds 0.05 s: 40 give 2 s, while 200 would give 10 s and are cut to 6. An empty text
  // still gets 1 s.
  instance->infoDisplayTime = engine::clamp(static_cast<float>(text.size()) * 0.05f + incTime, 1, 6);
  instance->getComponent<engine::Label>()->setText(text);
  instance->transform().parent()->object().setActive(true);
}

void ProtoDev_Info::onFrame() {
  infoDisplayTime -= MainBase::deltaTime;
  if (infoDisplayTime < 0) transform().parent()->object().setActive(false);
}
