/*
 * Collects the meshes of objects below a root and replaces their renderers with merged ones.
 * StaticBatcher gathers sources with take() and groups them by material, layer and shadow casting;
 * build() then merges each group and creates the new objects below the root. The two operations
 * differ only in which objects they hand to take().
 */
#include "game/presentation/world/RuntimeStaticBatchingForChildren.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Material.hpp"
#include "engine/graphics/MeshRenderer.hpp"
#include "engine/scene/Transform.hpp"
#include "game/level/meshes/MeshMerger.hpp"

#include <algorithm>

COMPONENT(RuntimeStaticBatchGroup, engine::Component);
COMPONENT(RuntimeStaticBatchingForChildren, engine::Behaviour);
OPERATION(RuntimeStaticBatchingForChildren, StaticBatchObjects);
OPERATION(RuntimeStaticBatchingForChildren, StaticBatchObjectsAdvanced);

namespace {

class StaticBatcher {
public:
  explicit StaticBatcher(engine::Transform& root) : root(root) {}

  // Adds the mesh of `thing` to its batch. Returns false if `thing` shows no readable mesh.
  bool take(engine::Ref<engine::Transform> thing) {
    const auto renderer = thing ? thing->getComponent<engine::MeshRenderer>() : nullptr;
    if (!renderer || !renderer->activeAndEnabled() || !renderer->sharedMaterial()) return false;
    if (!renderer->mesh() || !renderer->mesh()->isReadable()) return false;
    const engine::Mesh& mesh = *renderer->mesh();
    const auto data = std::make_shared<const engine::MeshData>(mesh);
    const auto& materials = renderer->sharedMaterials();
    for (int part = 0; part < mesh.subMeshCount(); ++part) {
      // If the mesh has more parts than there are materials, the last material serves the rest:
      // with 2 materials, parts 0, 1 and 2 use 0, 1 and 1.
      const auto& material = materials[std::min<std::size_t>(part, materials.size() - 1)];
      // The matrix brings the vertices into the root's space, where the merged object lies: with
      // an unrotated, unscaled root at x = 10, a thing at x = 12 ends up at x = 2.
      batchOf({material, renderer->object().layer(), renderer->castsShadow})
          .sources.push_back({data, mesh.part(part), root.worldToLocal() * thing->localToWorld()});
    }
    // A switched-off renderer fails the check above, so an object offered twice is merged only
    // once.
    renderer->setEnabled(false);
    return true;
  }

  void build() const {
    for (const Batch& batch : batches)
      for (MeshMerger::Result& merged : MeshMerger::Thread_CombineMeshes(batch.sources)) {
        const auto object = engine::SceneObject::create("Static batch", &root);
        object->setLayer(batch.look.layer);
        const auto renderer = object->addComponent<engine::MeshRenderer>();
        renderer->setMesh(new engine::Mesh(std::move(merged.mesh)));
        renderer->setSharedMaterial(batch.look.material);
        renderer->castsShadow = batch.look.castsShadow;
      }
  }

private:
  struct Look {
    engine::Asset<engine::Material> material;
    std::int32_t layer;
    bool castsShadow;
    bool operator==(const Look&) const = default;
  };
  struct Batch {
    Look look;
    std::vector<MeshMerger::Source> sources;
  };
  // The returned reference holds only until the next call, which may grow the vector.
  Batch& batchOf(const Look& look) {
    const auto known = std::ranges::find(batches, look, &Batch::look);
    return known != batches.end() ? *known : batches.emplace_back(Batch{look, {}});
  }

  engine::Transform& root;
  std::vector<Batch> batches;
};

}  // namespace

void RuntimeStaticBatchingForChildren::StaticBatchObjects() {
  StaticBatcher batcher(transform());
  for (engine::Transform* const child : transform().children())
    batcher.take(child->childCount() > 0 ? child->child(0) : engine::Ref(child));
  // Runs after the loop because build() adds children to the very object whose children the loop
  // visits.
  batcher.build();
}

void RuntimeStaticBatchingForChildren::StaticBatchObjectsAdvanced() {
  StaticBatcher batcher(transform());
  for (engine::Transform* const child : transform().children()) {
    if (const auto listed = child->getComponent<RuntimeStaticBatchGroup>()) {
      for (const auto& group : listed->groups)
        for (const auto& thing : group.objects) batcher.take(thing);
    } else if (!batcher.take(child->child(0))) {
      batcher.take(child);
    }
  }
  batcher.build();
}
