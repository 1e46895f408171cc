/*
 * Builds floors, terrain, props and holes of a block in small steps, as jobs that a queue calls
 * repeatedly. Each job holds the promise instead of the block and ends when the promise has no
 * block, so a block may go away while its jobs wait. The floor and prop jobs first request all
 * their templates, then work through their units in order; a unit whose template is still loading
 * is tried again at the next call. A part is either given to the mesh combiner or, if that is not
 * possible, instantiated as an object.
 */
#include "game/level/blocks/BlockJobs.hpp"

#include "engine/graphics/MeshRenderer.hpp"
#include "engine/physics/Collider.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/blocks/Block.hpp"
#include "game/level/blocks/BlockInfo.hpp"
#include "game/level/blocks/BlockPromise.hpp"
#include "game/level/blocks/LaneAsset.hpp"
#include "game/level/blocks/MultiTemplateLoader.hpp"
#include "game/level/meshes/MeshCombinerOlvex.hpp"
#include "game/level/objects/LevelTrigger.hpp"
#include "game/level/objects/Prop.hpp"
#include "game/level/track/SiteTemplate.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "game/util/scene/SceneTools.hpp"

#include <utility>

namespace JobQueueJobs {

// Both flags are merged into one value and passed to the config in a single check.
bool batchingIsOn() {
  using Flags = GeneralConfigsAsset::BOOLEANFLAGS;
  return ResLoad::instance->GeneralConfigs->CheckFlag(
      Tools::flagSet(Flags::ObjectBatchingEnabled, Flags::ObjectBatchingCombine));
}

namespace {

using engine::Quaternion;
using engine::Ref;
using engine::Transform;
using engine::Vector3;

// Gives one mesh to the combiner without creating an object. The caller works out position,
// rotation and scale, since the template itself is never placed in the block. For a main mesh,
// false tells the caller to instantiate the template instead.
bool batchMesh(const BlockPromise& promise,
    const Transform& source,
    const Vector3& position,
    const Quaternion& rotation,
    const Vector3& scale) {
  return MeshCombinerOlvex::AddMeshToCombineList(
      position, rotation, scale, promise, source.getComponent<engine::MeshRenderer>());
}

// Returns the mesh of a template's shadow, which is the shadow's first child.
Ref<Transform> shadowMeshOf(Ref<Transform> shadow) { return shadow ? shadow->child(0) : nullptr; }

// Counts its work in units: the floor parts piece by piece, then one terrain unit for each piece.
// With 4 pieces of 3 lanes, units 0 to 11 are floor parts and 12 to 15 are terrain; unit 7 is
// piece 2, lane 1.
class Block_BuildLanes : public JobQueue::JobBase {
public:
  Block_BuildLanes(std::shared_ptr<BlockPromise> blockPromise, bool forEditing)
      : MyBlockPromise(std::move(blockPromise)),
        layout(*MyBlockPromise->Template),
        forEditing(forEditing),
        multiLoader(layout.Site) {
    // `at` throws for a site outside the list. A site without a template leaves the overrides
    // empty, so mirrored blocks then use the authored indexes.
    if (const auto& site = ResLoad::instance->SiteTemplates.at(engine::toInt(layout.Site)))
      LanePartMirrorOverrideIndexes = site->LanePartMirrorOverrideIndexes;
  }

  // Batching is cheap, so one call handles several units.
  UPDATE_STATUS Update(JobQueue*) override {
    if (!MyBlockPromise->Block) return UPDATE_STATUS::Done;
    if (State == 0) return begin();
    const std::int32_t parts = layout.BlockLength * layout.LaneCount;
    for (int units = 0; unit < parts + layout.BlockLength; ++units) {
      // Limits the cheap units in one call. With 30 of them, one call handles 21 and the next
      // handles 9 and reports `Done`.
      if (units == maxUnitsInCall) return UPDATE_STATUS::CallAgain;
      // Without lanes `parts` is 0, so the division is never reached.
      const Outcome outcome =
          unit < parts ? addLanePart(unit / layout.LaneCount, unit % layout.LaneCount) : addTerrain(unit - parts);
      // `unit` is not raised here, so the next call asks for the same template again.
      if (outcome == Outcome::Loading) return UPDATE_STATUS::AsyncLoad;
      ++unit;
      // Ends the call after one new object, which spreads the cost of instantiating over several
      // calls.
      if (outcome == Outcome::Instantiated) return UPDATE_STATUS::CallAgain;
    }
    return UPDATE_STATUS::Done;
  }

private:
  // `Cheap` stands for a batched part as well as for one with nothing to build.
  enum class Outcome : std::uint8_t { Loading, Cheap, Instantiated };
  static constexpr int maxUnitsInCall = 21;

  UPDATE_STATUS begin() {
    State = 1;
    // By default every piece becomes an object, which holds for editing and when batching is off.
    forceInstantiateCount = layout.BlockLength;
    if (!forEditing && batchingIsOn()) {
      const auto level = LevelController::instance;
      // Takes the level's count and resets it to 0, so only one block uses it up. If it was 2,
      // pieces 0 and 1 of this block become objects and later pieces may be batched.
      forceInstantiateCount = level ? std::exchange(level->forceInstantiateLanePieces, 0) : 0;
    }
    // Both holders are emptied before the first part is placed, so nothing already in them remains
    // among the new parts.
    Tools::DestroyChildrenImmediate(MyBlockPromise->Block->LaneHolder);
    Tools::DestroyChildrenImmediate(MyBlockPromise->Block->TerrainHolder);
    // The results are ignored here. Asking for everything at once lets templates load while
    // earlier units are being built.
    for (std::int32_t piece = 0; piece < layout.BlockLength; ++piece) {
      for (std::int32_t lane = 0; lane < layout.LaneCount; ++lane)
        if (const LanePart part = partAt(piece, lane); part.AssetIndex >= 0) multiLoader.LoadLanePart(part.AssetIndex);
      if (const std::int32_t terrain = terrainAt(piece); terrain >= 0) multiLoader.LoadTerrain(terrain);
    }
    return UPDATE_STATUS::CallAgain;
  }

  // Returns the floor part with the index of the template that is really used. A part that the block does not list is
  // an empty part.
  LanePart partAt(std::size_t piece, std::size_t lane) const {
    // Without a list of pieces, the lane's own index serves as the template index and the height
    // is 0.
    LanePart part{static_cast<std::int32_t>(lane)};
    if (!layout.LanePieces.empty()) {
      const bool listed = piece < layout.LanePieces.size() && lane < layout.LanePieces[piece].LaneParts.size();
      part = listed ? layout.LanePieces[piece].LaneParts[lane] : LanePart{-1};
    }
    // Keeps the lowest byte as a signed number: 258 becomes 2, and 255 becomes -1, which means no
    // floor.
    part.AssetIndex = static_cast<std::int8_t>(part.AssetIndex);
    // Swaps templates for a mirrored block. With overrides {0, 2, 1}, index 1 becomes 2 and 2
    // becomes 1, while 3 lies beyond the list and stays. The block is dereferenced, so `Update`
    // tests it first.
    if (MyBlockPromise->Block->LaneObjectPosMult < 0 && part.AssetIndex >= 0 &&
        part.AssetIndex < std::ssize(LanePartMirrorOverrideIndexes))
      part.AssetIndex = LanePartMirrorOverrideIndexes[part.AssetIndex];
    return part;
  }

  // A piece beyond the list has no terrain. Unlike floor parts, terrain has no override for
  // mirrored blocks.
  std::int32_t terrainAt(std::size_t piece) const {
    return piece < layout.TerrainAssetIndexes.size() ? static_cast<std::int8_t>(layout.TerrainAssetIndexes[piece]) : -1;
  }

  static Vector3 startOf(std::int32_t piece) { return {0, 0, Gval::LanePieceLength * static_cast<float>(piece)}; }

  Outcome addLanePart(std::int32_t piece, std::int32_t laneIndex) {
    const LanePart part = partAt(piece, laneIndex);
    if (part.AssetIndex < 0) return Outcome::Cheap;
    const auto model = multiLoader.LoadLanePart(part.AssetIndex);
    // The result has two levels: an empty outer one means still loading, while an empty inner one
    // means that there is no template, so the unit is skipped.
    if (!model) return Outcome::Loading;
    if (!*model) return Outcome::Cheap;

    Block& block = *MyBlockPromise->Block;
    // In a block with 3 lanes, index 0 is lane -1. Mirroring negates x only, so the start of the
    // piece can be added afterwards.
    const float x = LevelController::GetLaneXPos(Block::GetLaneWithLaneIndex(layout.LaneCount, laneIndex), 1);
    const Vector3 position =
        block.ModifyLaneobjectPosition({x, LevelController::LayerHeight * part.LayerMultiplier, 0}) + startOf(piece);
    if (batch(**model, piece, position)) return Outcome::Cheap;

    // Only an instantiated part can be listed as a stunt area, since a batched one leaves no
    // `LaneAsset` in the scene.
    const Ref<LaneAsset> asset = place(**model, block.LaneHolder, position).getComponent<LaneAsset>();
    if (asset && asset->LaneType == LaneType::Stunt) block.stuntAreas.push_back(asset);
    return Outcome::Instantiated;
  }

  Outcome addTerrain(std::int32_t piece) {
    if (terrainAt(piece) < 0) return Outcome::Cheap;
    const auto model = multiLoader.LoadTerrain(terrainAt(piece));
    if (!model) return Outcome::Loading;
    if (!*model) return Outcome::Cheap;

    const Transform& root = **model;
    if (!batch(root, piece, startOf(piece))) {
      place(root, MyBlockPromise->Block->TerrainHolder, startOf(piece));
      return Outcome::Instantiated;
    }
    // Batching the terrain creates no object, so the mesh of its shadow has to be handed over
    // separately.
    const auto asset = root.getComponent<LaneAsset>();
    if (const auto shadow = shadowMeshOf(asset ? asset->Shadow : nullptr))
      batchMesh(*MyBlockPromise,
          *shadow,
          root.localScale() * (startOf(piece) + shadow->position() - root.position()),
          shadow->rotation() * root.localRotation().inverse(),
          root.localScale());
    return Outcome::Cheap;
  }

  // Returns false if the part needs an object of its own.
  bool batch(const Transform& model, std::int32_t piece, const Vector3& position) const {
    const auto asset = model.getComponent<LaneAsset>();
    // Pieces at the start that were forced to be objects, and templates that rule out batching,
    // are refused before any mesh is added.
    if (piece < forceInstantiateCount || (asset && asset->CannotOptimizeInstantiate)) return false;
    // Without a list of renderers, the mesh on the template's root is taken.
    if (!asset || asset->Renderers.empty())
      return batchMesh(*MyBlockPromise, model, position, model.localRotation(), model.localScale());
    // One accepted renderer is enough for true; the part becomes an object only if none is
    // accepted. Each renderer is placed by its offset from the template's root, so the place where
    // the template itself stands does not matter.
    bool taken = false;
    for (const Ref<Transform> part : asset->Renderers)
      if (part)
        taken |= batchMesh(*MyBlockPromise,
            *part,
            position + part->position() - model.position(),
            part->rotation(),
            part->worldScale());
    return taken;
  }

  static Transform& place(const Transform& model, Ref<Transform> holder, const Vector3& position) {
    // The copy gets its parent at creation, so the position set next is relative to the holder.
    Transform& copy = engine::instantiate(model.object(), holder)->transform();
    copy.setLocalPosition(position);
    copy.setLocalRotation({});
    return copy;
  }

  // Must be declared before `layout` and `multiLoader`, which are initialised from it in this
  // order; the constructor's parameter has been moved from by then. It keeps the promise alive,
  // but not the block.
  const std::shared_ptr<BlockPromise> MyBlockPromise;
  const BlockTemplate& layout;
  const bool forEditing;
  MultiTemplateLoader multiLoader;
  std::vector<std::int8_t> LanePartMirrorOverrideIndexes;
  std::int32_t forceInstantiateCount = 0;  // number of pieces at the start that become objects
  std::int32_t unit = 0;                   // index of the next unit: all floor parts, then the terrain pieces
};

// Handles one prop per call, whether it is batched or instantiated, with `Index` as the position
// in the list.
class Block_InstantiateProps : public JobQueue::JobBase {
public:
  Block_InstantiateProps(std::shared_ptr<BlockPromise> blockPromise, bool forEditing)
      : MyBlockPromise(std::move(blockPromise)),
        layout(*MyBlockPromise->Template),
        forEditing(forEditing),
        multiLoader(layout.Site) {}

  UPDATE_STATUS Update(JobQueue*) override {
    // Also ends the job for a block without props, before `Index` is used to read the list.
    if (!MyBlockPromise->Block || Index >= std::ssize(layout.Props)) return UPDATE_STATUS::Done;
    if (State == 0) {
      State = 1;
      for (const PropPlacement& prop : layout.Props) multiLoader.LoadProp(prop.PropType);
      return UPDATE_STATUS::CallAgain;
    }
    const PropPlacement& prop = layout.Props[Index];
    const auto model = multiLoader.LoadProp(prop.PropType);
    if (!model) return UPDATE_STATUS::AsyncLoad;
    // A missing template is logged and passed over, so the remaining props are still built.
    if (!*model)
      Log::WriteError("Prop not found site " + engine::nameOf(layout.Site) + " objectType " +
                      engine::nameOf(prop.PropType) + " blockId " + layout.IdentifierName + " index " +
                      std::to_string(layout.MyIndex));
    else if (!batch(**model, prop))
      place(**model, prop);
    // Reports `Done` together with the last prop, which saves an empty call.
    return ++Index < std::ssize(layout.Props) ? UPDATE_STATUS::CallAgain : UPDATE_STATUS::Done;
  }

private:
  bool batch(const Transform& model, const PropPlacement& prop) const {
    const auto component = model.getComponent<Prop>();
    // Editing needs real objects, and a prop is batched only if its own component agrees to have
    // no object.
    if (forEditing || !batchingIsOn() || !component || !component->CanSkipInstantiate()) return false;
    const Quaternion rotation = Quaternion::euler(prop.LocalRotation);
    // Returns before the shadow is added; otherwise a prop that is instantiated after all would
    // leave a shadow in the combined mesh.
    if (!batchMesh(*MyBlockPromise, model, prop.LocalPosition, rotation, prop.LocalScale)) return false;
    // The shadow's offset grows with the prop: 0.5 m at scale 2 becomes 1 m. The template's own
    // rotation is taken out of the shadow's rotation before that of the placement is applied.
    if (const auto shadow = shadowMeshOf(component->Shadow); shadow && !prop.DisableShadow)
      batchMesh(*MyBlockPromise,
          *shadow,
          prop.LocalPosition + prop.LocalScale * (shadow->position() - model.position()),
          rotation * (shadow->rotation() * model.localRotation().inverse()),
          prop.LocalScale);
    return true;
  }

  void place(const Transform& model, const PropPlacement& prop) const {
    Transform& copy = engine::instantiate(model.object(), MyBlockPromise->Block->PropsHolder)->transform();
    copy.setLocalEulerAngles(prop.LocalRotation);
    copy.setLocalPosition(prop.LocalPosition);
    copy.setLocalScale(prop.LocalScale);
    // Comes after the transform is set, so `Init` finds the prop in its final place.
    if (const auto component = copy.getComponent<Prop>()) component->Init(prop);
  }

  const std::shared_ptr<BlockPromise> MyBlockPromise;
  const BlockTemplate& layout;
  const bool forEditing;
  MultiTemplateLoader multiLoader;
};

// Creates one trigger per call and needs no templates, so it never waits for loading.
class Block_InstantiateLevelTriggers : public JobQueue::JobBase {
public:
  explicit Block_InstantiateLevelTriggers(std::shared_ptr<BlockPromise> blockPromise)
      : MyBlockPromise(std::move(blockPromise)) {}

  UPDATE_STATUS Update(JobQueue*) override {
    const std::vector<LaneTrigger>& holes = MyBlockPromise->Template->LevelTriggers;
    // The test for an empty list guards the access to `holes[Index]` below.
    if (!MyBlockPromise->Block || holes.empty()) return UPDATE_STATUS::Done;
    addHole(*MyBlockPromise->Block, holes[Index]);
    return ++Index < std::ssize(holes) ? UPDATE_STATUS::CallAgain : UPDATE_STATUS::Done;
  }

private:
  static void addHole(Block& block, const LaneTrigger& hole) {
    constexpr float forgivenEdges = 1.2f;  // metres by which the trigger is shorter than the hole, both ends together
    engine::SceneObject& object = *engine::SceneObject::create("Hole", block.LevelTriggersHolder);
    object.transform().setLocalPosition(block.ModifyLaneobjectPosition(hole.center));
    engine::BoxCollider& box = *object.addComponent<engine::BoxCollider>();
    box.isTrigger = true;
    // The box keeps its centre, so each end gives way by 0.6 m: a hole of 6 m gets a trigger of
    // 4.8 m. A hole must be longer than 1.2 m to leave a box of positive length.
    box.setSize(hole.size - Vector3(0, 0, forgivenEdges));
    LevelTrigger& trigger = *object.addComponent<LevelTrigger>();
    trigger.GlobalType = GLOBALTYPE::Hole;
    // The template comes from the block here, so `SetData` must have run. Sites not named below
    // keep the trigger's default effect.
    const Site site = block.MyBlockTemplate->Site;
    if (site == Site::Downtown_Greybox) trigger.effectType = ResLoad::EffectTemplates::EFfect_Collide_Goo_Splash;
    if (site == Site::Brinmoville_StormDrain)
      trigger.effectType = ResLoad::EffectTemplates::Effect_Collide_LiquidSplash_Green;
  }

  const std::shared_ptr<BlockPromise> MyBlockPromise;
};

}  // namespace

// The promise must already have its template, because the constructor reads it.
JobQueue::Job BuildLanes(std::shared_ptr<BlockPromise> blockPromise, bool forEditing) {
  return std::make_shared<Block_BuildLanes>(std::move(blockPromise), forEditing);
}

JobQueue::Job InstantiateProps(std::shared_ptr<BlockPromise> blockPromise, bool forEditing) {
  return std::make_shared<Block_InstantiateProps>(std::move(blockPromise), forEditing);
}

// Here the template is first read in `Update`, not in the constructor.
JobQueue::Job InstantiateLevelTriggers(std::shared_ptr<BlockPromise> blockPromise) {
  return std::make_shared<Block_InstantiateLevelTriggers>(std::move(blockPromise));
}

}  // namespace JobQueueJobs
