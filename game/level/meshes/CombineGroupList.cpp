/*
 * Keeps the state of one merge request: bit flags that tell when it has ended, and the groups,
 * looked up by material.
 */
#include "game/level/meshes/CombineGroupList.hpp"

#include "engine/graphics/Material.hpp"
#include "engine/scene/Transform.hpp"
#include "game/util/Tools.hpp"

void CombineGroupList::SetDone() {
  flagSet(CombineFlags::Done, true);
  meshCombiner = nullptr;
}

bool CombineGroupList::flagCheck(CombineFlags flag) const { return Tools::flagCheck(flags, flag); }

void CombineGroupList::flagSet(CombineFlags flag, bool enable) {
  flags = enable ? Tools::flagSet(flags, flag) : Tools::flagClear(flags, flag);
}

CombineGroup& CombineGroupList::GetGroup(
    const engine::Asset<engine::Material>& material, engine::Ref<engine::Transform> parent) {
  // A moving object's group is passed over even if its material matches. `parent` counts only when
  // the group is created.
  for (CombineGroup& group : listGroups)
    if (group.Material == material && !group.FirstOneIsParent) return group;
  return listGroups.emplace_back(
      CombineGroup{.Material = material, .ParentTransform = parent, .ParentW2l = parent->worldToLocal()});
}
