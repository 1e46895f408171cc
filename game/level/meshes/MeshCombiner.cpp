/*
 * Turns the renderers below a request's parent into merged meshes, in steps spread over several
 * frames. Each request becomes a job that gathers renderers into groups by material, copies their
 * mesh data, lets the worker thread merge the copies, and creates one object for each merged mesh.
 * The groups of the request and those of the merger run in parallel: the same index means the same
 * group, and within it the same entry. So neither list may be reordered or extended once reading
 * has begun. Subclasses change the choice, the order and the results through virtual functions.
 */
#include "game/level/meshes/MeshCombiner.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/MeshRenderer.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/util/scene/SceneTools.hpp"

#include <algorithm>
#include <functional>
#include <unordered_map>

COMPONENT(MeshCombiner, engine::Behaviour);

namespace {

// Handles one request: gathers and reads the meshes, waits for the worker thread, then uploads the result.
class MeshCombiner_Combine : public JobQueue::JobBase {
public:
  // The parameter has been moved from when `groups` is set, hence `this->request`. The hooks are
  // bound to virtual functions, so the worker reaches the overrides of a subclass.
  MeshCombiner_Combine(MeshCombiner& combiner, std::shared_ptr<CombineGroupList> request)
      : combiner(combiner),
        request(std::move(request)),
        groups(this->request->listGroups) {
    merger.hooks = {std::bind_front(&MeshCombiner::GetDefaultUv_Threaded, &combiner),
        std::bind_front(&MeshCombiner::OutputDone_Threaded, &combiner)};
  }

  // Marks the request as done in every case, because the block waits for it.
  ~MeshCombiner_Combine() override { request->SetDone(); }

  UPDATE_STATUS Update(JobQueue*) override {
    // The worker is asked before the parents are checked. If a parent disappears during the merge,
    // the job still waits for the worker to end before it finishes.
    if (State == Merging && !merger.Update()) return UPDATE_STATUS::YieldFrame;
    // Objects can be destroyed between two calls, so this is tested each time. One lost group
    // parent ends the whole request, and outputs already shown stay.
    if (!request->Parent || !std::ranges::all_of(groups, [](auto& group) { return !!group.ParentTransform; }))
      return finish();
    switch (State) {
      case Gathering: return MeshCombiner_GatherMeshes();
      case Reading: return MeshCombiner_GatherMeshDatas();
      default: return MeshCombiner_SetDataToMeshes();
    }
  }

private:
  // A request passes through these steps in order. It can finish early if there is nothing to
  // merge or a parent is gone.
  enum Step : std::uint8_t { Gathering, Reading, Merging, Uploading };
  // Both limits apply to one call of the reading step. The vertex limit is tested before each
  // mesh, and a mesh is copied whole: after 4,900 vertices a mesh of 20,000 is still taken, and
  // the call ends at 24,900.
  static constexpr std::size_t verticesInCall = 5000;
  static constexpr std::size_t meshesInCall = 100;

  UPDATE_STATUS finish() {
    request->SetDone();
    return UPDATE_STATUS::Done;
  }

  UPDATE_STATUS MeshCombiner_GatherMeshes() {
    // With this flag, disabled renderers are merged too, not just those of inactive objects.
    const bool all = request->flagCheck(CombineFlags::IncludeInactiveMeshes);
    for (const auto renderer : request->Parent->object().getComponentsInChildren<engine::MeshRenderer>(all))
      if (all || renderer->enabled()) combiner.HandleMeshFilter(*renderer, *request);
    // Groups may already exist here, from meshes that were added to the request before it was
    // started.
    if (groups.empty()) return finish();
    for (CombineGroup& group : groups) combiner.SortCombineGroup(group);
    // Gives the merger one group for each group of the request. `groupIndex` is used for both
    // lists from here on.
    merger.groups.resize(groups.size());
    State = Reading;
    return UPDATE_STATUS::CallAgain;
  }

  UPDATE_STATUS MeshCombiner_GatherMeshDatas() {
    CombineGroup& group = groups[groupIndex];
    std::vector<MeshMerger::Source>& sources = merger.groups[groupIndex].MeshDatas;
    // Read again in each call. For an object below this parent, a move of the parent between calls
    // changes both matrices, and their product stays the same.
    const engine::Matrix4 toParent = group.ParentTransform->worldToLocal();
    // The number of sources is also the index of the next entry, so reading resumes where the last
    // call stopped. With 250 small meshes the calls end at 100, 200 and 250.
    const std::size_t end = std::min(group.ListSceneObjectDatas.size(), sources.size() + meshesInCall);
    for (copiedInCall = 0; sources.size() < end && copiedInCall < verticesInCall;) {
      // Each entry yields exactly one source, even if its mesh is unreadable. The indexes that the
      // merger returns are therefore valid for `ListSceneObjectDatas` too.
      SceneObjectDatas& entry = group.ListSceneObjectDatas[sources.size()];
      check(entry);
      // A mesh without an object uses the parent's matrix from when it was added. The parent may have moved since.
      const engine::Matrix4 placement =
          entry.Transform ? toParent * entry.Transform->localToWorld() : group.ParentW2l * entry.LocalToWorldMatrix;
      const auto mesh = copyOf(*entry.Mesh);
      // An unreadable mesh has an empty copy. Its real part would point outside the copy's
      // triangles, so a default part takes its place.
      sources.push_back(
          {mesh, mesh->triangles.empty() ? engine::SubMesh() : entry.Mesh->part(entry.SubMesh), placement});
      // Counts the whole mesh for each entry, even if the entry uses one part of it: a mesh of
      // 1,000 vertices with three parts adds 3,000.
      request->totalVertsAllGroups += static_cast<std::int32_t>(mesh->vertices.size());
    }
    // The index moves on only when the current group has been read completely, because the second
    // condition is not evaluated before.
    if (sources.size() < group.ListSceneObjectDatas.size() || ++groupIndex < groups.size())
      return UPDATE_STATUS::CallAgain;
    // The upload goes through the groups from the start again. After `Start` the merger's groups
    // belong to the worker until `merger.Update` returns true.
    groupIndex = 0;
    State = Merging;
    merger.Start();
    return UPDATE_STATUS::YieldFrame;
  }

  // A mesh that looks broken is not merged and keeps its renderer.
  void check(SceneObjectDatas& entry) const {
    const engine::Mesh& mesh = *entry.Mesh;
    const auto path = [&] { return entry.Transform ? Tools::getFullPath(entry.Transform) : mesh.name(); };
    // A mismatch is only reported. The merger decides by itself whether the colors reach far
    // enough for the vertices in use.
    if (request->flagCheck(CombineFlags::IncludeColor) && !mesh.colors.empty() &&
        mesh.colors.size() != mesh.vertices.size())
      Log::WriteError("color array size mismatch " + std::to_string(mesh.colors.size()) + " vs " +
                      std::to_string(mesh.vertices.size()) + " " + path());
    const auto& triangles = mesh.triangles;
    const bool empty = !mesh.isReadable() || triangles.empty() || mesh.vertices.empty();
    // The combined bits are zero only if all three indexes are 0. Such a first triangle is
    // reported if more indexes follow; a mesh with a single triangle is not tested for it.
    if (!empty && (triangles.size() <= 3 || (triangles[0] | triangles[1] | triangles[2]) != 0)) return;
    Log::WriteError((empty ? "no tris " : "zero tris ") + path());
    // Without this reference `retire` passes the entry over, so the renderer is neither switched
    // off nor destroyed.
    entry.MeshRenderer = nullptr;
  }

  // Copies each mesh only once, even if it is used in several places.
  std::shared_ptr<const engine::MeshData> copyOf(const engine::Mesh& mesh) {
    // A new key starts with a null pointer, which is filled below. Only a first copy counts
    // towards the vertex limit of the call; repeated meshes are held back by `meshesInCall`.
    auto& copy = copies[&mesh];
    if (!copy) {
      copy = mesh.isReadable() ? std::make_shared<const engine::MeshData>(mesh) : std::make_shared<engine::MeshData>();
      copiedInCall += mesh.vertices.size();
    }
    return copy;
  }

  // A group that the worker has not merged gets no object, and its renderers stay on.
  UPDATE_STATUS MeshCombiner_SetDataToMeshes() {
    // Leaves `Merging`, so that `Update` no longer asks the worker.
    State = Uploading;
    CombineGroup& group = groups[groupIndex];
    std::vector<MeshMerger::Result>& results = merger.groups[groupIndex].ListOutput;
    // The number of outputs doubles as the progress counter, and each call shows one result. The
    // request must therefore start with empty output lists.
    if (group.ListOutput.size() < results.size()) {
      show(group, results[group.ListOutput.size()]);
      return UPDATE_STATUS::CallAgain;
    }
    return ++groupIndex < groups.size() ? UPDATE_STATUS::CallAgain : finish();
  }

  void show(CombineGroup& group, MeshMerger::Result& result) {
    // Added before the result is examined, because the caller counts outputs to find the next
    // result. If an empty result added none, the same one would be tried forever.
    MeshCombineOutput& output = MeshCombiner::AddNewMeshHolder(group);
    output.ListMeshIndexesToCombine = std::move(result.ListMeshIndexesToCombine);
    if (result.mesh.vertices.empty())
      return Log::WriteError(
          "no verts for combine id " + std::to_string(request->Id) + " group " + std::to_string(groupIndex) +
          " outputIndex " + std::to_string(group.ListOutput.size() - 1) + " outputVertsTotal " +
          std::to_string(result.VertexCount) + " array null False" + Tools::getFullPath(request->Parent));
    // The merged object is created before the old renderers are retired, all in the same call, so
    // no frame lacks the meshes.
    MeshCombiner::InstantiateMeshOutput(output, group, std::move(result.mesh));
    for (const std::int32_t index : output.ListMeshIndexesToCombine)
      retire(group.ListSceneObjectDatas[index].MeshRenderer);
    // The subclass sees the output when the old renderers are retired but the mesh is not yet
    // uploaded.
    combiner.OutputDoneMeshDataSet(output, *request);
    output.GeneratedMesh->upload(false);
  }

  void retire(engine::Ref<engine::MeshRenderer> renderer) const {
    if (!renderer) return;
    // Destroying takes precedence if both flags are set. Only the renderer component is destroyed,
    // not its object.
    if (request->flagCheck(CombineFlags::DestroyRenderersAfterCombine))
      engine::destroy(engine::Ref<engine::Component>(renderer));
    else if (!request->flagCheck(CombineFlags::KeepRenderersEnabledAfterCombine))
      renderer->setEnabled(false);
  }

  MeshCombiner& combiner;  // owns the queue that owns this job
  const std::shared_ptr<CombineGroupList> request;
  // Refers into `request` and must stay declared after it, because members are initialized in the
  // order of declaration.
  std::vector<CombineGroup>& groups;
  std::size_t groupIndex = 0;
  std::unordered_map<const engine::Mesh*, std::shared_ptr<const engine::MeshData>> copies;
  std::size_t copiedInCall = 0;
  MeshMerger merger;
};

}  // namespace

void MeshCombiner::onFrame() {
  // With the default values, a frame of 0.03 s gives 0.006 s. A frame of 0.1 s would give 0.02 s
  // and is cut to 0.01 s; one of 0.005 s is raised from 0.001 s to 0.003 s.
  jobQueue.Update(
      engine::clamp(MainBase::unscaledDeltaTime * fractionOfDeltaTimeAllowed, minSecondsPerFrame, maxSecondsPerFrame));
}

// Ends the worker threads here, while the subclass whose functions they call still exists.
void MeshCombiner::onDestroy() { jobQueue = {}; }

void MeshCombiner::CombineMeshes(const std::shared_ptr<CombineGroupList>& groupList) {
  // The first request gets 1, so an `Id` of 0 means that the request was not started.
  groupList->Id = ++CombineGroupIdCounter;
  groupList->meshCombiner = this;
  jobQueue.AddToQueue(std::make_shared<MeshCombiner_Combine>(*this, groupList));
}

bool MeshCombiner::AddMeshToCombineList(CombineGroupList& groupList,
    const engine::Vector3& position,
    const engine::Quaternion& rotation,
    const engine::Vector3& scale,
    engine::Ref<engine::Transform> parent,
    const engine::Asset<engine::Mesh>& mesh,
    const engine::Asset<engine::Material>& material,
    std::int32_t subMesh) {
  // A part without triangles is refused as well, so it does not create a group.
  if (!mesh || !material || mesh->part(subMesh).indexCount == 0) return false;
  // The parent's rotation and position apply to the offset, but its scale does not. An offset of
  // (1, 0, 2) from an unrotated parent at (10, 0, 0) gives (11, 0, 2), whatever the scale.
  const engine::Vector3 inWorld = parent->position() + parent->rotation() * position;
  groupList.GetGroup(material, parent)
      .ListSceneObjectDatas.push_back({.Position = inWorld,
          .Mesh = mesh,
          .SubMesh = subMesh,
          .LocalToWorldMatrix = engine::Matrix4::placement(inWorld, parent->rotation() * rotation, scale)});
  return true;
}

void MeshCombiner::AddMeshesToCombineList(CombineGroupList& groupList, engine::Ref<engine::Transform> source) {
  for (const auto renderer : source->object().getComponentsInChildren<engine::MeshRenderer>()) {
    if (!renderer->mesh() || !renderer->sharedMaterial()) continue;
    for (std::int32_t part = 0; part < renderer->mesh()->subMeshCount(); ++part) {
      CombineGroup& group = groupList.GetGroup(materialOf(*renderer, part), groupList.Parent);
      addToGroup(group, *renderer, part);
      // `addToGroup` has just appended this entry. Clearing both references makes the reading step
      // use the stored matrix and keeps `retire` away from the renderer.
      group.ListSceneObjectDatas.back().MeshRenderer = nullptr;
      group.ListSceneObjectDatas.back().Transform = nullptr;
    }
  }
}

void MeshCombiner::DestroyCombinedMeshes(CombineGroupList& groupList) {
  for (CombineGroup& group : groupList.listGroups)
    for (MeshCombineOutput& output : group.ListOutput) {
      // Only the meshes are released; the objects and the output entries stay. An output without
      // vertices never got an object, so its reference is null.
      if (output.ParentTransform) output.ParentTransform->getComponent<engine::MeshRenderer>()->setMesh(nullptr);
      output.GeneratedMesh = nullptr;
    }
}

void MeshCombiner::InstantiateMeshOutput(MeshCombineOutput& output, const CombineGroup& group, engine::MeshData mesh) {
  output.GeneratedMesh = new engine::Mesh(std::move(mesh));
  output.GeneratedMesh->setName("CombinedMesh");
  // The vertices are in the coordinates of the group's parent. The new object must stay at the
  // parent's origin, without rotation or scale of its own.
  engine::SceneObject& object = *engine::SceneObject::create("MeshCombineGroup", group.ParentTransform);
  output.ParentTransform = object.transform();
  engine::MeshRenderer& renderer = *object.addComponent<engine::MeshRenderer>();
  renderer.setSharedMaterial(group.Material);
  renderer.setMesh(output.GeneratedMesh);
  renderer.castsShadow = group.castsShadow;
}

bool MeshCombiner::BeginNewOutput_Threaded(const MeshMerger::Result& output, std::size_t vertsNext) const {
  // Includes the next source: 15,000 vertices and 5,000 more reach the limit of 20,000, while
  // 4,999 more do not.
  return output.VertexCount + vertsNext >= MeshMerger::maxVertices;
}

engine::Vector2 MeshCombiner::GetDefaultUv_Threaded(const MeshMerger::Result&, std::int32_t) const {
  return MeshMerger::missingUv;
}

void MeshCombiner::HandleMeshFilter(engine::MeshRenderer& renderer, CombineGroupList& groupList) {
  if (!hasMeshAndMaterial(renderer)) return;
  // Each part goes to the group of its own material, so one renderer can have entries in several
  // groups.
  for (std::int32_t part = 0; part < renderer.mesh()->subMeshCount(); ++part)
    addToGroup(groupList.GetGroup(materialOf(renderer, part), groupList.Parent), renderer, part);
}

// Sorts the meshes by z, so that neighbours are merged with each other. The merged mesh can then be culled as a whole.
void MeshCombiner::SortCombineGroup(CombineGroup& group) {
  // Entries with equal z keep the order in which they were added.
  std::ranges::stable_sort(
      group.ListSceneObjectDatas, {}, [](const SceneObjectDatas& entry) { return entry.Position.z; });
}

bool MeshCombiner::hasMeshAndMaterial(const engine::MeshRenderer& renderer) {
  if (renderer.mesh() && renderer.sharedMaterial()) return true;
  Log::WriteError((renderer.mesh() ? "MeshRenderer without material found " : "Null sharedMesh ") +
                  Tools::getFullPath(renderer.transform()));
  return false;
}

void MeshCombiner::addToGroup(CombineGroup& group, const engine::MeshRenderer& renderer, std::int32_t subMesh) {
  const engine::Transform& place = renderer.transform();
  group.ListSceneObjectDatas.push_back(
      {place.position(), renderer.mesh(), subMesh, renderer, place, place.localToWorld()});
  group.castsShadow |= renderer.castsShadow;
}

const engine::Asset<engine::Material>& MeshCombiner::materialOf(
    const engine::MeshRenderer& renderer, std::int32_t subMesh) {
  const auto& materials = renderer.sharedMaterials();
  // A mesh with three parts and two materials uses the materials 0, 1 and 1. The list must not be
  // empty, or the subtraction wraps around; callers test `sharedMaterial` first.
  return materials[std::min<std::size_t>(subMesh, materials.size() - 1)];
}
