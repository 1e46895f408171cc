/*
 * Dresses a character and shows the result as one skinned mesh. Init chooses body parts and
 * colours from the saved or given choices, derives the second level of detail from them, and
 * queues jobs that merge each level. The finished meshes arrive later through a callback, which
 * stores them in lodGroups, where UpdateLod picks one by distance. Meshes and materials made for
 * this character alone are kept in instantiatedAssets until the next assembly replaces them.
 */
#include "game/presentation/characters/CharacterRenderer.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/SkinnedMeshRenderer.hpp"
#include "engine/graphics/Texture.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/tables/SkinsAsset.hpp"
#include "game/presentation/characters/CharacterAssemblyJobs.hpp"
#include "game/runner/skills/GadgetData.hpp"
#include "game/util/Tools.hpp"

#include <algorithm>
#include <string>

COMPONENT(CharacterRenderer, engine::Behaviour);

namespace {

using BodyPart = CharacterRendererAsset::BodyPart;
using Slot = CharacterRendererAsset::CustomizationSlot;
using SlotChoice = CharacterRendererAsset::CustomizationSlotChoice;

// The list must not be empty, since size() - 1 would wrap around. In a list of 3, index -2 gives
// element 0 and index 7 gives element 2.
template <class T> const T& clampedElement(const std::vector<T>& list, std::int32_t index) {
  return list[std::min(static_cast<std::size_t>(std::max(index, 0)), list.size() - 1)];
}

bool overridesFit(std::size_t slotCount, std::span<const std::int32_t> choices, std::span<const std::int32_t> colors) {
  // No choices means that no override was requested, so nothing is logged.
  if (choices.empty()) return false;
  if (choices.size() != slotCount)
    Log::WriteError("Override slot choices did not match with slot count");
  else if (colors.size() != slotCount)
    Log::WriteError("Override color choices did not match with slot count");
  // Both lists must have one value per slot, because Init reads them with the slot's index.
  return choices.size() == slotCount && colors.size() == slotCount;
}

// Collects the parts of one slot after the other, and gives them their colours.
class Wardrobe {
public:
  Wardrobe(const CharacterRendererAsset& asset_, std::int32_t bodyColorIndex_, std::int32_t skinIndex_)
      : asset(asset_),
        bodyColorIndex(bodyColorIndex_),
        skinIndex(skinIndex_) {}

  void wear(const Slot& slot, std::int32_t choiceIndex, std::int32_t colorIndex) {
    if (slot.choices.empty()) return;
    const bool isSkin = slot.slot == CustomatizationType::Skin, isTorso = slot.slot == CustomatizationType::Torso;
    // This comes before the returns below, so that the skin's colour reaches the body even if the
    // slot then adds no part. It can also set skinIndex, which the lines below use.
    if (isSkin && slot.choiceIndexEquippedSaveValue != IntValues{}) takeSkinColor(slot.choices.front());
    // For the skin slot too, this tests the equipped choice, although the parts are then taken
    // from the choice at skinIndex.
    if (clampedElement(slot.choices, choiceIndex).combineSkinnedMeshes.empty()) return;
    if (isSkin && (skinIndex < 0 || skinIndex >= std::ssize(slot.choices))) return;
    // The given body colour applies only while no skin is selected. A skin slot that comes earlier
    // may already have set skinIndex to 0, so the order of the slots matters.
    if (isTorso && bodyColorIndex != -1 && skinIndex == -1) colorIndex = bodyColorIndex;

    const SlotChoice& choice = clampedElement(slot.choices, isSkin ? skinIndex : choiceIndex);
    // Each part is a copy, so the colours set below do not change the asset.
    for (BodyPart part : choice.combineSkinnedMeshes) {
      if (!part.mesh) continue;
      // Conflicts are only collected here. They are applied after the last slot, so a part can
      // also remove one that was added before it.
      if (asset.targetCharacter == Character::CustomBrinmo)
        conflicts |= asset.GetConflictsForCategory(engine::toInt(part.category));
      if (!choice.colorChoices.empty()) {
        part.colors = clampedElement(choice.colorChoices, colorIndex);
        if (isTorso) bodyColor = part.colors.color3;
      }
      // The size before push_back is the index that the new part will get. Indexes are kept
      // because pointers would become invalid when the vector grows.
      if (choice.sharedSkinColor) sharedMeshIndexes.push_back(parts.size());
      parts.push_back(std::move(part));
      // Repeated after each part, because the torso may come after parts that share its colour. A
      // head that was added first gets the default colour, then the torso's as soon as that is
      // known.
      shareBodyColor();
    }
  }

  void wear(const GadgetItem& gadget) {
    if (gadget.gadgetPart.mesh) parts.push_back(gadget.gadgetPart);
  }

  std::vector<BodyPart> withoutConflicts() {
    // Removing parts shifts the rest, which makes sharedMeshIndexes wrong, and the list is then
    // moved out. This must therefore be the last call on a Wardrobe.
    std::erase_if(parts, [this](const BodyPart& part) {
      return Tools::flagContains(conflicts, Tools::intToFlag(engine::toInt(part.category)));
    });
    return std::move(parts);
  }

private:
  // Always uses the colours of the first colour skin, whichever skin is equipped.
  void takeSkinColor(const SlotChoice& skin) {
    const std::int32_t option =
        PlayerProgressModule::instance()->skinsAsset->GetSkinStyleBySkinID(SkinID::Mabbet_Colour01_).colorChoice;
    // Without a valid colour choice nothing changes, and skinIndex keeps the value given to the
    // constructor.
    if (option < 0 || option >= std::ssize(skin.colorChoices)) return;
    const auto& colors = skin.colorChoices[static_cast<std::size_t>(option)];
    // Only a body that was added before the skin slot is found and recoloured here.
    const auto body = std::ranges::find(parts, CustomizationPartCategory::Body, &BodyPart::category);
    if (body != parts.end()) body->colors = colors;
    bodyColor = colors.color3;
    shareBodyColor();
    skinIndex = 0;
  }
  void shareBodyColor() {
    for (const std::size_t index : sharedMeshIndexes) parts[index].colors.color3 = bodyColor;
  }

  const CharacterRendererAsset& asset;
  const std::int32_t bodyColorIndex;
  std::int32_t skinIndex;
  std::vector<BodyPart> parts;
  std::vector<std::size_t> sharedMeshIndexes;  // parts that take over the colour of the body
  engine::Color32 bodyColor{155, 203, 44};
  std::int32_t conflicts = 0;
};

engine::Asset<engine::Material> showing(
    const engine::Asset<engine::Texture>& texture, const engine::Material& material) {
  // Works on a copy, so that other users of the source material keep their texture.
  const auto copy = material.copy();
  copy->setTexture(engine::Material::mainTexture, texture);
  return copy;
}

void takeMergedMesh(CharacterRenderer& character,
    std::size_t group,
    const engine::Asset<engine::Mesh>& mesh,
    const RuntimeTextureAtlaser::AtlasedTexture& firstPlace,
    const engine::Asset<engine::Material>& overrideMaterial) {
  character.lodGroups[group].mesh = mesh;
  // Registered before the check for errors, so that a mesh whose textures found no place is still
  // released by the next assembly.
  if (mesh) character.instantiatedAssets.emplace_back(mesh);
  if (mesh && group == 0) character.myRenderer->setSharedMesh(mesh);
  if (!firstPlace.IsValid() || !mesh) {
    const auto text = [](bool value) { return value ? "True" : "False"; };
    return Log::WriteError("CombineSkinnedMeshes failed at lodIndex " + std::to_string(group) + " meshVerts " +
                           std::to_string(mesh ? mesh->vertexCount() : -1) + " texture null " +
                           text(!firstPlace.IsValid()) + " mesh null " + text(!mesh));
  }
  mesh->setName(mesh->name() + std::to_string(group));
  // Lower levels are only stored; UpdateLod puts them on the renderer when the distance calls for
  // it.
  if (group != 0) return;

  const auto atlas = firstPlace.atlas.lock();
  engine::SkinnedMeshRenderer& renderer = *character.myRenderer;
  if (overrideMaterial) {
    // A material made from the override belongs to this character alone, so it is registered for
    // release.
    renderer.setSharedMaterial(showing(atlas->outputTexture, *overrideMaterial));
    character.instantiatedAssets.emplace_back(renderer.sharedMaterial());
    return;
  }
  // Without an override, all characters in this atlas share one material, made by the first to
  // arrive. It belongs to the atlas and is therefore not added to instantiatedAssets.
  if (atlas->materials.empty()) atlas->materials.push_back(showing(atlas->outputTexture, *renderer.sharedMaterial()));
  renderer.setSharedMaterial(atlas->materials.back());
}

// Shows a character with a single part, which needs no atlas.
void showAlone(CharacterRenderer& character, const BodyPart& part) {
  engine::SkinnedMeshRenderer& renderer = *character.myRenderer;
  renderer.setSharedMesh(part.mesh);
  if (!part.texture || !renderer.sharedMaterial()) return;
  renderer.setSharedMaterial(showing(part.texture, *renderer.sharedMaterial()));
  character.instantiatedAssets.emplace_back(renderer.sharedMaterial());
}

void queueAssembly(CharacterRenderer& character,
    JobQueue& queue,
    engine::Ref<RuntimeTextureAtlaser> atlaser,
    const engine::Asset<engine::Material>& overrideMaterial) {
  using namespace JobQueueJobs;
  // Stays null if the first level has fewer than two parts, because no atlas job is queued for it.
  MeshInfos firstGroup;
  for (std::size_t group = 0; group < character.lodGroups.size(); ++group) {
    const std::vector<BodyPart>& parts = character.lodGroups[group].combineSkinnedMeshes;
    if (parts.size() == 1) {
      // This mesh comes from the asset and was not made here, so it is not registered for release.
      character.lodGroups[group].mesh = parts.front().mesh;
      if (group == 0) showAlone(character, parts.front());
    }
    if (parts.size() <= 1) continue;

    // Shared by the jobs of this level and the callback, and so lives until the last of them is
    // gone.
    const MeshInfos infos = std::make_shared<std::vector<MeshInfo>>(parts.size());
    if (group == 0) {
      const auto draw = std::make_shared<AtlasTexturesExtraDataColor>(character, group, firstGroup = infos);
      draw->runtimeTextureAtlaser = atlaser;
      queue.AddToQueue(draw);
    } else {
      const auto copy = std::make_shared<CopyAtlasedTextures>(character, group, infos);
      copy->source = firstGroup;
      queue.AddToQueue(copy);
    }
    const auto merge = std::make_shared<CombineSkinnedMeshes>(character, group, infos);
    merge->baseMesh = parts.front().mesh;
    // The job calls this only while the character exists.
    merge->callbackDone = [&character, group, infos, overrideMaterial](const engine::Asset<engine::Mesh>& mesh) {
      takeMergedMesh(character, group, mesh, *infos->front().atlasedTexture, overrideMaterial);
    };
    // Queued after the job that fills `infos`, since the merge reads the meshes and places from
    // there.
    queue.AddToQueue(merge);
  }
}

}  // namespace

void CharacterRenderer::CheckRendererAssetLoaded(Character character) {
  // The asset stays loaded while the character is the same, so a change of clothes needs no new
  // load.
  if (character == Character::None || (rendererAsset && rendererAsset->targetCharacter == character)) return;
  rendererAsset = ResLoadBase::LoadBundleAsset<CharacterRendererAsset>(
      "XFiles/Characters/RendererAssets/" + std::string(engine::nameOf(character)) + "Renderer",
      ResLoadBase::AssetExtension);
}

void CharacterRenderer::Init(Character character,
    JobQueue& jobQueue,
    engine::Ref<RuntimeTextureAtlaser> atlaser,
    std::span<const std::int32_t> overrideSlotChoices,
    std::span<const std::int32_t> overrideColorChoices,
    std::int32_t overrideBodyColorIndex,
    std::int32_t overrideSkinIndex,
    const GadgetItem* gadget) {
  CheckRendererAssetLoaded(character);
  // Otherwise the level lists keep the parts they already have, and those are assembled.
  const bool customised = rendererAsset && !noSaveValues;
  if (customised) {
    const std::vector<Slot>& slots = rendererAsset->customizationSlots;
    const bool overridden = overridesFit(slots.size(), overrideSlotChoices, overrideColorChoices);
    Wardrobe wardrobe(*rendererAsset, overrideBodyColorIndex, overrideSkinIndex);
    for (std::size_t i = 0; i < slots.size(); ++i)
      wardrobe.wear(slots[i],
          overridden ? overrideSlotChoices[i] : slots[i].savedChoice(),
          overridden ? overrideColorChoices[i] : slots[i].savedColor());
    if (gadget) wardrobe.wear(*gadget);
    lodGroups.at(0).combineSkinnedMeshes = wardrobe.withoutConflicts();
    // Copies the first level, so it must follow the removal of conflicting parts. Two levels must
    // exist, because at() throws for a missing one.
    FillLodGroup(1);
  }
  // Must come before queueAssembly, which can register a new material at once for a character with
  // a single part; that entry would be cleared too.
  DestroyInstantiatedAssets();
  // Raised before the new jobs are made, so that they record the new number while older jobs no
  // longer match.
  ++assembly_;
  queueAssembly(*this, jobQueue, atlaser, customised ? rendererAsset->overrideMaterial : nullptr);
}

void CharacterRenderer::FillLodGroup(std::int32_t lodGroupIndex) {
  std::vector<BodyPart>& parts = lodGroups.at(static_cast<std::size_t>(lodGroupIndex)).combineSkinnedMeshes;
  parts = lodGroups.front().combineSkinnedMeshes;
  for (BodyPart& part : parts) {
    std::int32_t index = 0;
    const auto* const pair = rendererAsset->FindMeshLod(part.mesh, index);
    // A part without a simpler mesh keeps that of the first level. The number and order of parts
    // stay the same, which CopyAtlasedTextures relies on.
    if (pair && pair->lod1) part.mesh = pair->lod1;
  }
}

void CharacterRenderer::UpdateLod(float distance) {
  static const engine::Asset<engine::Mesh> nothing;
  // The first match wins, so the groups must be sorted by rising maxDistance. With limits 10 and
  // 30, a distance of 5 gives the first group, 10 the second, and 30 or more shows nothing.
  const auto group = std::ranges::find_if(lodGroups, [&](const LodGroup& g) { return distance < g.maxDistance; });
  const auto& mesh = group == lodGroups.end() ? nothing : group->mesh;
  if (mesh != myRenderer->sharedMesh()) myRenderer->setSharedMesh(mesh);
}

// Switches between the normal material and a see-through copy of it. `solid` remembers the
// material to return to at full opacity.
void CharacterRenderer::setOpacity(float opacity) {
  constexpr std::int32_t opacityId = engine::Graphics::propertyId("_Opacity");
  const engine::Asset<engine::Material> shown = myRenderer->sharedMaterial();
  if (!shown || (opacity >= 1 && shown != seeThrough)) return;
  if (opacity >= 1) return myRenderer->setSharedMaterial(solid);
  // A new copy is made only when the renderer shows a material not seen here before, for instance
  // after a new assembly. The original may be shared through the atlas, so changing its opacity
  // would fade other characters as well.
  if (shown != solid && shown != seeThrough) {
    solid = shown;
    seeThrough = solid->copy();
    seeThrough->enableKeyword("DISSOLVE");
  }
  seeThrough->setFloat(opacityId, opacity);
  if (shown != seeThrough) myRenderer->setSharedMaterial(seeThrough);
}

void CharacterRenderer::DestroyInstantiatedAssets() {
  for (const auto& made : instantiatedAssets) {
    // Clears each use of a made mesh before the list lets go of it. Materials stay on the
    // renderer, because the next assembly may copy the current one.
    for (LodGroup& group : lodGroups)
      if (group.mesh == made) group.mesh = nullptr;
    if (myRenderer && myRenderer->sharedMesh() == made) myRenderer->setSharedMesh(nullptr);
  }
  instantiatedAssets.clear();
}
