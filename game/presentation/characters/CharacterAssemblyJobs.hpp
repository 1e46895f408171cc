#pragma once

#include "engine/graphics/Mesh.hpp"
#include "game/framework/core/JobQueue.hpp"
#include "game/presentation/characters/CharacterRenderer.hpp"
#include "game/presentation/characters/RuntimeTextureAtlaser.hpp"

#include <functional>
#include <memory>
#include <vector>

// The steps of CharacterRenderer::Init. Each call does one bounded piece of work.
namespace JobQueueJobs {

// A body part on its way through the jobs.
struct MeshInfo {
  engine::Asset<engine::Mesh> mesh;
  RuntimeTextureAtlaser::Placement atlasedTexture = RuntimeTextureAtlaser::AtlasedTexture::Invalid();
};
using MeshInfos = std::shared_ptr<std::vector<MeshInfo>>;

// Works on one level of detail, and is done at once when its renderer is gone or has begun another assembly.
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
  bool discardAtlasContentsIfFull = false;  // otherwise a full atlas is followed by a new one

protected:
  virtual void DrawTextureToAtlas(const CharacterRendererAsset::BodyPart& part, MeshInfo& info);

private:
  UPDATE_STATUS step() override;
  UPDATE_STATUS placeTextures();
};

// The same, with each texture in the colours of its part.
class AtlasTexturesExtraDataColor : public AtlasTextures {
public:
  using AtlasTextures::AtlasTextures;

private:
  void DrawTextureToAtlas(const CharacterRendererAsset::BodyPart& part, MeshInfo& info) override;
};

// A lower level of detail takes the places of the first.
class CopyAtlasedTextures : public CharacterAssemblyJob {
public:
  using CharacterAssemblyJob::CharacterAssemblyJob;

  MeshInfos source;

private:
  UPDATE_STATUS step() override;
};

// Merges the meshes, which share their bones, into one whose texture coordinates point into the atlas.
class CombineSkinnedMeshes : public CharacterAssemblyJob {
public:
  using CharacterAssemblyJob::CharacterAssemblyJob;

  engine::Asset<engine::Mesh> baseMesh;  // gives the bind poses
  // With the result; none when there were no vertices.
  std::function<void(const engine::Asset<engine::Mesh>&)> callbackDone;

private:
  UPDATE_STATUS step() override;
  void reserve();
  void append(const MeshInfo& info);
  void finish();

  engine::MeshData outputMesh;
};

}  // namespace JobQueueJobs
