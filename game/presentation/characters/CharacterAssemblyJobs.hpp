#pragma once

#include "engine/graphics/Mesh.hpp"
#include "game/framework/core/JobQueue.hpp"
#include "game/presentation/characters/CharacterRenderer.hpp"
#include "game/presentation/characters/RuntimeTextureAtlaser.hpp"

#include <functional>
#include <memory>
#include <vector>

// The jobs that CharacterRenderer::Init queues. Each call of a job does a small, limited piece of work.
namespace JobQueueJobs {

// A body part while the jobs work on it.
struct MeshInfo {
  engine::Asset<engine::Mesh> mesh;
  RuntimeTextureAtlaser::Placement atlasedTexture = RuntimeTextureAtlaser::AtlasedTexture::Invalid();
};
using MeshInfos = std::shared_ptr<std::vector<MeshInfo>>;

// A job for one level of detail. It ends at once if its renderer was destroyed or has begun another assembly.
class CharacterAssemblyJob : public JobQueue::JobBase {
public:
  CharacterAssemblyJob(CharacterRenderer& renderer, std::size_t group, MeshInfos infos);
  UPDATE_STATUS Update(JobQueue*) final;

  const MeshInfos meshInfos;  // one for each part

protected:
  virtual UPDATE_STATUS step() = 0;
  const std::vector<CharacterRendererAsset::BodyPart>& parts() const;

private:
  engine::Ref<CharacterRenderer> characterRenderer;
  std::uint32_t assembly;
  std::size_t lodGroupIndex;
};

// Finds room for the textures of all parts in one atlas, then draws them.
class AtlasTextures : public CharacterAssemblyJob {
public:
  using CharacterAssemblyJob::CharacterAssemblyJob;

  engine::Ref<RuntimeTextureAtlaser> runtimeTextureAtlaser;
  bool discardAtlasContentsIfFull = false;  // if false, a full atlas is followed by a new one

protected:
  virtual void DrawTextureToAtlas(const CharacterRendererAsset::BodyPart& part, MeshInfo& info);

private:
  UPDATE_STATUS step() override;
  UPDATE_STATUS placeTextures();
};

// The same, but draws each texture in the colours of its part.
class AtlasTexturesExtraDataColor : public AtlasTextures {
public:
  using AtlasTextures::AtlasTextures;

private:
  void DrawTextureToAtlas(const CharacterRendererAsset::BodyPart& part, MeshInfo& info) override;
};

// Gives a lower level of detail the same places in the atlas as the first level.
class CopyAtlasedTextures : public CharacterAssemblyJob {
public:
  using CharacterAssemblyJob::CharacterAssemblyJob;

  MeshInfos source;

private:
  UPDATE_STATUS step() override;
};

// Merges the meshes, which share their bones, into one mesh. Its texture coordinates refer to the atlas.
class CombineSkinnedMeshes : public CharacterAssemblyJob {
public:
  using CharacterAssemblyJob::CharacterAssemblyJob;

  engine::Asset<engine::Mesh> baseMesh;  // source of the bind poses
  // Called with the merged mesh, or with null if there are no vertices.
  std::function<void(const engine::Asset<engine::Mesh>&)> callbackDone;

private:
  UPDATE_STATUS step() override;
  void reserve();
  void append(const MeshInfo& info);
  void finish();

  engine::MeshData outputMesh;
};

}  // namespace JobQueueJobs
