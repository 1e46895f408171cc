#pragma once

#include "engine/base/Enum.hpp"
#include "engine/base/Math.hpp"
#include "engine/graphics/Mesh.hpp"
#include "engine/scene/Ref.hpp"

#include <cstdint>
#include <vector>

class MeshCombiner;
namespace engine {
class Material;
class MeshRenderer;
class Transform;
}  // namespace engine

// clang-format off
ENUM(CombineFlags, std::int32_t,
     None, Dummy, Done, IncludeInactiveMeshes = 4, IncludeColor = 8, KeepRenderersEnabledAfterCombine = 16,
     DestroyRenderersAfterCombine = 32)
// clang-format on

// One mesh that is to be merged.
struct SceneObjectDatas {
  engine::Vector3 Position;  // by which they are sorted
  engine::Asset<engine::Mesh> Mesh;
  std::int32_t SubMesh = 0;  // the part of it that wears the group's material
  // Both none for a mesh without an object.
  engine::Ref<engine::MeshRenderer> MeshRenderer;
  engine::Ref<engine::Transform> Transform;
  engine::Matrix4 LocalToWorldMatrix;
};

// One merged mesh.
struct MeshCombineOutput {
  std::vector<std::int32_t> ListMeshIndexesToCombine;  // its sources in the group
  engine::Ref<engine::Transform> ParentTransform;      // its object
  engine::Asset<engine::Mesh> GeneratedMesh;
};

// All meshes of one material that stay together.
struct CombineGroup {
  engine::Asset<engine::Material> Material;
  engine::Ref<engine::Transform> ParentTransform;  // of the outputs
  engine::Matrix4 ParentW2l;                       // when the group was made
  bool castsShadow = false;                        // one of its sources does
  bool FirstOneIsParent = false;                   // a moving object with its children: it takes no other meshes
  std::vector<SceneObjectDatas> ListSceneObjectDatas;
  std::vector<MeshCombineOutput> ListOutput;
};

// A request to the MeshCombiner: everything below a parent, and meshes that were added without an object. Main thread.
class CombineGroupList {
public:
  explicit CombineGroupList(engine::Ref<engine::Transform> parent) : Parent(parent) {}

  std::vector<CombineGroup> listGroups;
  engine::Ref<engine::Transform> Parent;
  std::int32_t Id = 0;
  std::int32_t totalVertsAllGroups = 0;
  engine::Ref<MeshCombiner> meshCombiner;  // while it works on this
  CombineFlags flags = CombineFlags::None;

  // Also when the parent has gone meanwhile, or the work has failed.
  bool Done() const { return flagCheck(CombineFlags::Done); }
  void SetDone();
  bool flagCheck(CombineFlags flag) const;
  void flagSet(CombineFlags flag, bool enable);

  // The standing group of this material, made if need be; good until the next one is made.
  CombineGroup& GetGroup(const engine::Asset<engine::Material>& material, engine::Ref<engine::Transform> parent);
};
