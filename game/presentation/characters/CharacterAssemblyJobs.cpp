/*
 * Builds one textured mesh per level of detail from separate body parts, in small steps driven by
 * the job queue. For the first level, the atlas job finds places for the textures and draws them;
 * for lower levels, a copy job takes over those places. The merge job then joins the meshes and
 * moves their texture coordinates to the atlas. The jobs of a level share one list of MeshInfo, so
 * the job that fills in meshes and places must run before the merge.
 */
#include "game/presentation/characters/CharacterAssemblyJobs.hpp"

#include "engine/graphics/Material.hpp"
#include "game/framework/core/Log.hpp"

#include <string>

namespace JobQueueJobs {

namespace {

enum AtlasStep : std::uint8_t { Placing, PlacingAgain, Drawing };
enum MergeStep : std::uint8_t { Reserving, Appending, Finishing };

// Appends `from`, or `count` times `zero` if `from` has another length than `count`.
template <class T> void appendOrZeros(std::vector<T>& to, const std::vector<T>& from, std::size_t count, T zero = {}) {
  // Keeps each vertex array as long as the vertex list. A mesh with 4 vertices and no colours gets
  // 4 times `zero`; without this, the data of later parts would belong to the wrong vertices.
  if (from.size() == count)
    to.insert(to.end(), from.begin(), from.end());
  else
    to.insert(to.end(), count, zero);
}

}  // namespace

CharacterAssemblyJob::CharacterAssemblyJob(CharacterRenderer& renderer, std::size_t group, MeshInfos infos)
    : meshInfos(std::move(infos)),
      characterRenderer(renderer),
      assembly(renderer.assembly()),
      lodGroupIndex(group) {}

JobQueue::JobBase::UPDATE_STATUS CharacterAssemblyJob::Update(JobQueue*) {
  // The job remembers the renderer's assembly number from its construction. Init raises that
  // number, so jobs from an earlier Init end here before they touch parts that have since been
  // replaced.
  return characterRenderer && characterRenderer->assembly() == assembly ? step() : UPDATE_STATUS::Done;
}

const std::vector<CharacterRendererAsset::BodyPart>& CharacterAssemblyJob::parts() const {
  return characterRenderer->lodGroups[lodGroupIndex].combineSkinnedMeshes;
}

// --- textures

JobQueue::JobBase::UPDATE_STATUS AtlasTextures::step() {
  // Placing handles all parts in one call, while drawing handles one part per call, with Index as
  // the next part.
  if (State != Drawing) return placeTextures();
  const auto i = static_cast<std::size_t>(Index++);
  DrawTextureToAtlas(parts()[i], (*meshInfos)[i]);
  (*meshInfos)[i].mesh = parts()[i].mesh;
  return i + 1 < parts().size() ? UPDATE_STATUS::CallAgain : UPDATE_STATUS::Done;
}

JobQueue::JobBase::UPDATE_STATUS AtlasTextures::placeTextures() {
  RuntimeTextureAtlaser& atlaser = *runtimeTextureAtlaser;
  for (std::size_t i = 0; i < parts().size(); ++i) {
    const auto& texture = parts()[i].texture;
    if (!texture) continue;
    auto& placement = (*meshInfos)[i].atlasedTexture;
    // With these arguments only the latest atlas is used. All parts must end up in the same atlas,
    // because the merged mesh is shown with a single material.
    placement = atlaser.AddTexture(texture,
        /*allowAddingNewAtlas=*/false,
        /*searchOnlyLatestAtlas=*/true,
        /*copyTexture=*/false,
        /*findTextureAllowed=*/false);
    if (placement->IsValid()) continue;

    const auto& atlases = atlaser.runtimeTextureAtlases;
    // A second failure, or a failure in an atlas that holds nothing, means that another attempt
    // would not help. The job then ends before drawing, which is also where the meshes are filled
    // in, so the merge finds no vertices and reports null.
    if (State == PlacingAgain || atlases.empty() || atlases.back()->atlasedTextures.empty()) {
      Log::WriteError("Could not add texture to clean atlas. MaxMeshes " + std::to_string(parts().size()) +
                      ". Texture width " + std::to_string(texture->width()) + " height " +
                      std::to_string(texture->height()) + " " + texture->name());
      return UPDATE_STATUS::Done;
    }
    if (discardAtlasContentsIfFull)
      atlases.back()->DiscardContents(true);
    else
      atlaser.AddNewTextureAtlas();
    // The next call starts again at part 0. If the third texture did not fit, the first two also
    // get new places, since their old ones are in the discarded or previous atlas.
    State = PlacingAgain;
    return UPDATE_STATUS::CallAgain;
  }
  State = Drawing;
  return UPDATE_STATUS::CallAgain;
}

void AtlasTextures::DrawTextureToAtlas(const CharacterRendererAsset::BodyPart&, MeshInfo& info) {
  if (const auto atlas = info.atlasedTexture->atlas.lock()) atlas->CopyTextureToAtlas(*info.atlasedTexture);
}

void AtlasTexturesExtraDataColor::DrawTextureToAtlas(const CharacterRendererAsset::BodyPart& part, MeshInfo& info) {
  // The atlaser's material is shared by all copies and keeps the colours of the part drawn before,
  // so they must be set before each draw.
  if (const auto& material = runtimeTextureAtlaser->copyTextureMaterial) {
    material->setColor(engine::Graphics::propertyId("_Color1"), part.colors.color1);
    material->setColor(engine::Graphics::propertyId("_Color2"), part.colors.color2);
    material->setColor(engine::Graphics::propertyId("_Color3"), part.colors.color3);
  }
  AtlasTextures::DrawTextureToAtlas(part, info);
}

JobQueue::JobBase::UPDATE_STATUS CopyAtlasedTextures::step() {
  for (std::size_t i = 0; i < meshInfos->size(); ++i) {
    (*meshInfos)[i].mesh = parts()[i].mesh;
    // Places are matched by index, so both levels must list their parts in the same order.
    // `source` is null if the first level queued no atlas job; the places then stay invalid.
    if (source && i < source->size()) (*meshInfos)[i].atlasedTexture = (*source)[i].atlasedTexture;
  }
  return UPDATE_STATUS::Done;
}

// --- meshes

JobQueue::JobBase::UPDATE_STATUS CombineSkinnedMeshes::step() {
  // Three parts take five calls: one to reserve, three to append and one to finish.
  switch (State) {
    case Reserving:
      reserve();
      State = Appending;
      return UPDATE_STATUS::CallAgain;
    case Appending:
      append((*meshInfos)[static_cast<std::size_t>(Index++)]);
      if (Index == std::ssize(*meshInfos)) State = Finishing;
      return UPDATE_STATUS::CallAgain;
    default: finish(); return UPDATE_STATUS::Done;
  }
}

void CombineSkinnedMeshes::reserve() {
  if (baseMesh)
    outputMesh.bindPoses = baseMesh->bindPoses;
  else
    Log::WriteError("Null baseMesh");
  // Adding up the sizes first lets the arrays grow in the later steps without moving their
  // contents.
  std::size_t vertices = 0, indexes = 0;
  for (const MeshInfo& info : *meshInfos) {
    if (!info.mesh) continue;
    vertices += info.mesh->vertices.size();
    indexes += info.mesh->triangles.size();
  }
  outputMesh.vertices.reserve(vertices);
  outputMesh.boneWeights.reserve(vertices);
  outputMesh.normals.reserve(vertices);
  outputMesh.uv[0].reserve(vertices);
  outputMesh.colors.reserve(vertices);
  outputMesh.triangles.reserve(indexes);
}

void CombineSkinnedMeshes::append(const MeshInfo& info) {
  if (!info.mesh) return;
  const engine::Mesh& mesh = *info.mesh;
  if (outputMesh.bindPoses.empty()) outputMesh.bindPoses = mesh.bindPoses;
  // The offset must be read before the vertices are appended, because it marks where this part
  // begins.
  const std::size_t verticesOffset = outputMesh.vertices.size(), count = mesh.vertices.size();
  appendOrZeros(outputMesh.vertices, mesh.vertices, count);
  appendOrZeros(outputMesh.boneWeights, mesh.boneWeights, count);
  appendOrZeros(outputMesh.normals, mesh.normals, count);
  appendOrZeros(outputMesh.uv[0], mesh.uv[0], count);
  // Colours are multiplied, so white is the neutral value.
  appendOrZeros(outputMesh.colors, mesh.colors, count, engine::Color32(255, 255, 255));
  if (info.atlasedTexture->IsValid())
    info.atlasedTexture->ModifyUvs(std::span(outputMesh.uv[0]).subspan(verticesOffset));
  // Indexes count from the start of their own mesh. If 100 vertices are already there, index 5 of
  // this part becomes 105.
  for (const std::uint32_t index : mesh.triangles)
    outputMesh.triangles.push_back(index + static_cast<std::uint32_t>(verticesOffset));
}

void CombineSkinnedMeshes::finish() {
  if (outputMesh.vertices.empty()) return callbackDone(nullptr);
  // The bounds need the complete vertex list, and must be computed before the data is moved into
  // the new mesh.
  outputMesh.recalculateBounds();
  const engine::Asset<engine::Mesh> mesh(new engine::Mesh(std::move(outputMesh)));
  mesh->setName("SwappableBodyPartsMesh");
  callbackDone(mesh);
}

}  // namespace JobQueueJobs
