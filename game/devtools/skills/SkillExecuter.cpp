/*
 * Keeps the list of running items and drives them once per frame. An item is started here,
 * processed until none of its groups runs, then taken off the list and cleaned up. Skills may call
 * back into the executer at any of these points, so items leave the list before their end
 * operations run, and local pointers keep them alive until then.
 */
#include "game/devtools/skills/SkillExecuter.hpp"

#include "engine/base/Registration.hpp"
#include "game/devtools/skills/ItemAssetActivations.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/core/Quitting.hpp"
#include "game/util/scene/SceneTools.hpp"

#include <utility>

namespace Quennet::Skills {

COMPONENT(SkillExecuterBase, engine::Behaviour);
COMPONENT(SkillExecuter, SkillExecuterBase);

SkillExecuterBase::ItemPtr SkillExecuterBase::ActivateNewItemAssetSkills(const engine::Asset<ItemAsset>& itemAsset,
    ITEMACTION action,
    std::shared_ptr<SkillActivationBase> sharedSkillActivationData,
    EnabledSkills skillsEnabled,
    SkillData skillDataProvided) {
  const int first = itemAsset->GetSkillGroupIndex(action, 0);
  // Listed before its groups start, so skills that run at once can already find or kill it. If no
  // group has the action, the item is returned idle and the next frame removes it.
  ItemPtr item = itemAssetActivations.emplace_back(std::make_shared<ItemAssetActivations>());
  item->itemAsset = itemAsset;
  item->skillExecuter = this;
  item->sharedSkillData = std::move(sharedSkillActivationData);
  item->skillDataProvided = skillDataProvided;
  item->skillsEnabled = skillsEnabled;
  for (int group = first; group >= 0; group = itemAsset->GetSkillGroupIndex(action, group + 1))
    item->AddSkillGroupExecution(group, 0);
  return item;
}

std::vector<SkillExecuterBase::ItemPtr> SkillExecuterBase::FindItemAssetActivations(GLOBALTYPE globalType) const {
  std::vector<ItemPtr> found;
  for (const ItemPtr& item : itemAssetActivations)
    if (item->itemAsset->globalType == globalType) found.push_back(item);
  return found;
}

// Goes from the last item to the first, because skills may start and kill items meanwhile.
void SkillExecuterBase::onFrame() {
  for (std::size_t i = itemAssetActivations.size(); i-- > 0;) {
    // Skills may have removed several items: if the last of three kills all, `i` is 1 next and the
    // list is empty.
    if (i >= itemAssetActivations.size()) continue;
    const ItemPtr item = itemAssetActivations[i];
    if (item->Process()) continue;
    // Erases by value, since the item may no longer be at `i`.
    std::erase(itemAssetActivations, item);
    item->Cleanup();
  }
}

void SkillExecuterBase::KillAllSkills() {
  // Items that end operations start go into the emptied list and are not killed by this call.
  for (const ItemPtr& item : std::exchange(itemAssetActivations, {})) item->Kill();
}

void SkillExecuterBase::KillItemAssetActivation(int index) {
  if (index < 0 || index >= std::ssize(itemAssetActivations))
    return Log::WriteError("ItemAssetActivation oob " + std::to_string(index));
  const ItemPtr item = itemAssetActivations[index];
  std::erase(itemAssetActivations, item);
  item->Kill();
}

void SkillExecuterBase::onDestroy() {
  // Set before any cleanup, so that end operations see `SkillExecuterDestroyed` return true.
  destroyed = true;
  if (programIsQuitting) return;
  const std::vector<ItemPtr> left = std::exchange(itemAssetActivations, {});
  if (isPersistent && !left.empty())
    Log::WriteError("Ongoing ItemAssetActivations " + std::to_string(left.size()) + " " + Tools::getFullPath(object()));
  // Ends the newest items first.
  for (auto item = left.rbegin(); item != left.rend(); ++item) (*item)->Cleanup();
}

}  // namespace Quennet::Skills
