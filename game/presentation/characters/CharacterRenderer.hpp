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

// Puts a character together from its parts: one skinned mesh for each level of detail, and one texture in the atlas
// that all characters share.
class CharacterRenderer : public engine::Behaviour {
public:
  struct LodGroup {
    float maxDistance = 0;
    engine::Asset<engine::Mesh> mesh;
    std::vector<CharacterRendererAsset::BodyPart> combineSkinnedMeshes;
    FIELDS(maxDistance, mesh, combineSkinnedMeshes)
  };

  engine::Ref<engine::SkinnedMeshRenderer> myRenderer;
  std::vector<LodGroup> lodGroups;  // full detail, then less
  engine::Asset<CharacterRendererAsset> rendererAsset;
  bool noSaveValues = false;  // the parts are those authored in lodGroups
  FIELDS(myRenderer, lodGroups, rendererAsset, noSaveValues)

  // The meshes and materials of the present assembly.
  std::vector<engine::Asset<engine::AssetObject>> instantiatedAssets;

  void CheckRendererAssetLoaded(Character character);
  // Chooses the parts and queues the jobs; the character shows once they have run. The overrides have an entry for each
  // slot; empty ones mean what the player has saved. Jobs of an earlier call come to nothing.
  void Init(Character character,
      JobQueue& jobQueue,
      engine::Ref<RuntimeTextureAtlaser> atlaser,
      std::span<const std::int32_t> overrideSlotChoices = {},
      std::span<const std::int32_t> overrideColorChoices = {},
      std::int32_t overrideBodyColorIndex = -1,
      std::int32_t overrideSkinIndex = -1,
      const GadgetItem* gadget = nullptr);
  // The parts of group 0 with their simpler meshes.
  void FillLodGroup(std::int32_t lodGroupIndex);
  // Shows the first group that reaches that far; beyond the last one nothing.
  void UpdateLod(float distance);
  // Below 1 one sees through the character.
  void setOpacity(float opacity);
  void DestroyInstantiatedAssets();

  // Counts the assemblies: a job is good for the one that queued it.
  std::uint32_t assembly() const { return assembly_; }

private:
  std::uint32_t assembly_ = 0;
  engine::Asset<engine::Material> solid, seeThrough;  // the second is made of the first
};
