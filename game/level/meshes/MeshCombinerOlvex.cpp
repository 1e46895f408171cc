/*
 * Chooses which renderers of a block are merged, and with what. The nearest lane object above a
 * renderer decides: fixed, lasting graphics go to the base class and are grouped by material,
 * while a moving group is collected from its head into a group of its own. Everything else keeps
 * its renderer. Meshes of templates enter the block's request directly, without a renderer to
 * switch off later.
 */
#include "game/level/meshes/MeshCombinerOlvex.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/MeshRenderer.hpp"
#include "game/framework/core/Log.hpp"
#include "game/level/blocks/Block.hpp"
#include "game/level/blocks/BlockPromise.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/util/scene/SceneTools.hpp"

COMPONENT(MeshCombinerOlvex, MeshCombiner);

namespace {

// Returns the nearest lane object on the way from `start` up to `top`, or null.
const LaneObject* laneObjectAround(const engine::Transform& start, engine::Ref<engine::Transform> top) {
  // `top` itself is not examined, so a lane object on the request's parent does not count as an
  // owner.
  for (engine::Ref<engine::Transform> place = start; place && place != top; place = place->parent())
    if (const auto found = place->getComponent<LaneObject>()) return found.get();
  return nullptr;
}

// Returns true if the object may disappear. Its mesh must not be merged into the block, where it would stay visible.
bool mayVanish(const LaneObject& object) { return object.CanBeDestroyed() || object.HidableGraphics; }

}  // namespace

bool MeshCombinerOlvex::AddMeshToCombineList(const engine::Vector3& position,
    const engine::Quaternion& rotation,
    const engine::Vector3& scale,
    const BlockPromise& blockPromise,
    engine::Ref<engine::MeshRenderer> renderer) {
  if (!renderer || !renderer->mesh() || !renderer->sharedMaterial()) return false;
  CombineGroupList& request = *blockPromise.Block->CombineRequest();
  for (std::int32_t part = 0; part < renderer->mesh()->subMeshCount(); ++part) {
    const auto& material = materialOf(*renderer, part);
    // A part without triangles is refused and must not affect the shadow. Otherwise `GetGroup`
    // finds the group that the call has just used or created.
    if (AddMeshToCombineList(request, position, rotation, scale, request.Parent, renderer->mesh(), material, part))
      request.GetGroup(material, request.Parent).castsShadow |= renderer->castsShadow;
  }
  return true;
}

void MeshCombinerOlvex::HandleMeshFilter(engine::MeshRenderer& renderer, CombineGroupList& groupList) {
  const std::string& tag = renderer.object().tag();
  if (tag == "NoAtlas" || tag == "NoBatching") return;
  const LaneObject* const owner = laneObjectAround(renderer.transform(), groupList.Parent);
  if (owner && owner->CheckFlag(LaneObjectFlags::DisableBatching)) return;
  // Renderers without a lane object are plain scenery and take the normal way, like those of
  // objects that neither move nor vanish.
  if (!owner || (!owner->IsMovingObject() && !mayVanish(*owner)))
    return MeshCombiner::HandleMeshFilter(renderer, groupList);
  // Only the graphics of the head start a group. The other members end here without an entry,
  // since `addMovingGroup` collects them from the head; adding them here too would merge them
  // twice.
  const bool headsMovingGroup =
      owner->IsMovingObject() && owner->GroupParent && owner->LaneObjectGraphics == &renderer.transform();
  if (headsMovingGroup && hasMeshAndMaterial(renderer)) addMovingGroup(*owner, renderer, groupList);
}

bool MeshCombinerOlvex::BeginNewOutput_Threaded(const MeshMerger::Result& output, std::size_t vertsNext) const {
  constexpr float longestMetres = 100;
  // The length is measured along z, the axis by which the sources are sorted. Exactly 100 already
  // counts as full.
  return MeshCombiner::BeginNewOutput_Threaded(output, vertsNext) || output.mesh.bounds.size().z >= longestMetres;
}

// Merges the whole group or nothing: all its meshes must have the same material.
void MeshCombinerOlvex::addMovingGroup(
    const LaneObject& parent, engine::MeshRenderer& renderer, CombineGroupList& groupList) {
  // Built outside the request, so that each early return below leaves the request unchanged and
  // the members keep their renderers. `FirstOneIsParent` stops `GetGroup` from putting fixed
  // meshes of the same material into it.
  CombineGroup group{
      .Material = renderer.sharedMaterial(), .ParentTransform = parent.LaneObjectGraphics, .FirstOneIsParent = true};
  const auto add = [&group](engine::Ref<engine::MeshRenderer> member) {
    // `addToGroup` takes only the first part here, so a mesh with several parts would lose the
    // rest.
    if (!member || !member->mesh() || member->mesh()->subMeshCount() > 1 || member->sharedMaterial() != group.Material)
      return false;
    addToGroup(group, *member);
    return true;
  };
  if (!add(renderer)) return;
  for (std::size_t i = 0; i < parent.GetChildren().size(); ++i) {
    const engine::Ref<LaneObject> child = parent.GetChildren()[i];
    // A null child is reported and skipped, and the others are still merged. A child without
    // graphics or with an unsuitable mesh gives up the whole group.
    if (!child)
      Log::WriteError("Null child at index " + std::to_string(i) + " of " + Tools::getFullPath(parent.transform()) +
                      " type " + engine::nameOf(parent.ObjectType) + " groupType " + engine::nameOf(parent.GroupType));
    else if (!child->LaneObjectGraphics || !add(child->LaneObjectGraphics->getComponent<engine::MeshRenderer>()))
      return;
  }
  groupList.listGroups.push_back(std::move(group));
}
