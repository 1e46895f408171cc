#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/presentation/characters/CharacterRendererAsset.hpp"

#include <cstdint>
#include <span>
#include <vector>

class JobQueue;
class RuntimeTextureAtlaser;
struct GadgetItem;
namespace engine {
class SkinnedMeshRenderer;
}

// Assembles a character from its parts: one skinned mesh for each level of detail, and one texture in the atlas that
// all characters share.
class CharacterRenderer : public engine::Behaviour {
public:
  struct LodGroup {
    float maxDistance = 0;
    engine::Asset<engine::Mesh> mesh;
    std::vector<CharacterRendererAsset::BodyPart> combineSkinnedMeshes;
    FIELDS(maxDistance, mesh, combineSkinnedMeshes)
  };

  engine::Ref<engine::SkinnedMeshRenderer> myRenderer;
  std::vector<LodGroup> lodGroups;  // full detail first
  engine::Asset<CharacterRendererAsset> rendererAsset;
  bool noSaveValues = false;  // use the parts in `lodGroups` instead of the player's choices
  FIELDS(myRenderer, lodGroups, rendererAsset, noSaveValues)

  // The meshes and materials that the present assembly has created.
  std::vector<engine::Asset<engine::AssetObject>> instantiatedAssets;

  void CheckRendererAssetLoaded(Character character);
  // Chooses the parts and queues the jobs that assemble them. The character is visible when these have run. The
  // override lists have one entry for each slot; if they are empty, the player's saved choices are used. A new call
  // cancels the jobs of earlier ones.
  void Init(Character character,
      JobQueue& jobQueue,
      engine::Ref<RuntimeTextureAtlaser> atlaser,
      std::span<const std::int32_t> overrideSlotChoices = {},
      std::span<const std::int32_t> overrideColorChoices = {},
      std::int32_t overrideBodyColorIndex = -1,
      std::int32_t overrideSkinIndex = -1,
      const GadgetItem* gadget = nullptr);
  // Copies the parts of group 0 to this group, with their simpler meshes.
  void FillLodGroup(std::int32_t lodGroupIndex);
  // Shows the mesh of the first group whose `maxDistance` is above `distance`; beyond the last group, nothing.
  void UpdateLod(float distance);
  // Below 1 the character is partly transparent.
  void setOpacity(float opacity);
  void DestroyInstantiatedAssets();

  // The number of assemblies so far. A job works only for the assembly that queued it.
  std::uint32_t assembly() const { return assembly_; }

private:
  std::uint32_t assembly_ = 0;
  engine::Asset<engine::Material> solid, seeThrough;  // `seeThrough` is a copy of `solid`
};
