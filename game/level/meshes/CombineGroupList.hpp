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

// One mesh that is to be merged with others.
struct SceneObjectDatas {
  engine::Vector3 Position;  // the position by which the meshes are sorted
  engine::Asset<engine::Mesh> Mesh;
  std::int32_t SubMesh = 0;  // index of the part of the mesh that uses the group's material
  // Both are null for a mesh that was added without an object.
  engine::Ref<engine::MeshRenderer> MeshRenderer;
  engine::Ref<engine::Transform> Transform;
  engine::Matrix4 LocalToWorldMatrix;
};

// One merged mesh.
struct MeshCombineOutput {
  std::vector<std::int32_t> ListMeshIndexesToCombine;  // indexes of the merged meshes in the group
  engine::Ref<engine::Transform> ParentTransform;      // the object that shows the merged mesh
  engine::Asset<engine::Mesh> GeneratedMesh;
};

// The meshes of one material that are merged with each other.
struct CombineGroup {
  engine::Asset<engine::Material> Material;
  engine::Ref<engine::Transform> ParentTransform;  // parent of the merged meshes
  engine::Matrix4 ParentW2l;                       // world-to-local matrix of the parent when the group was made
  bool castsShadow = false;                        // true if one of the merged meshes casts a shadow
  // The group is a moving object with its children, and takes no other meshes.
  bool FirstOneIsParent = false;
  std::vector<SceneObjectDatas> ListSceneObjectDatas;
  std::vector<MeshCombineOutput> ListOutput;
};

// A request to the `MeshCombiner`. It covers everything below `Parent` and the meshes that were added without an
// object. Main thread only.
class CombineGroupList {
public:
  explicit CombineGroupList(engine::Ref<engine::Transform> parent) : Parent(parent) {}

  std::vector<CombineGroup> listGroups;
  engine::Ref<engine::Transform> Parent;
  std::int32_t Id = 0;
  std::int32_t totalVertsAllGroups = 0;
  engine::Ref<MeshCombiner> meshCombiner;  // null unless it is working on this request
  CombineFlags flags = CombineFlags::None;

  // Returns true when the work has ended, also if it failed or the parent was destroyed.
  bool Done() const { return flagCheck(CombineFlags::Done); }
  void SetDone();
  bool flagCheck(CombineFlags flag) const;
  void flagSet(CombineFlags flag, bool enable);

  // Returns the group of this material, which is created if it is missing. The reference is valid until the next group
  // is created.
  CombineGroup& GetGroup(const engine::Asset<engine::Material>& material, engine::Ref<engine::Transform> parent);
};
