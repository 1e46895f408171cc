#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/devtools/layout/AreaMass.hpp"
#include "game/devtools/layout/LevelLayoutAssets.hpp"

#include <map>

namespace engine {
class Mesh;
}

namespace Quennet::Base {

// Flat ground to walk on: the area inside `corners`, at height 0.
class NavigationMeshSurface : public engine::Behaviour {
public:
  std::vector<engine::Vector3> corners;
  FIELDS(corners)
};

// Creates the objects of a level layout. Skips those whose data or template is missing.
class LevelObjectsCreatorBase : public engine::Behaviour {
public:
  using TileInfo = AreaMass::TileInfo;
  using TemplateRef = engine::Ref<engine::SceneObject>;
  using TransformRef = engine::Ref<engine::Transform>;
  using Created = std::vector<TransformRef>;

  static inline engine::Ref<LevelObjectsCreatorBase> instance;
  static inline std::map<GLOBALTYPE, std::vector<TemplateRef>> DecorativeObjects;
  static inline std::map<GLOBALTYPE, TemplateRef> AreaMassDecorativeObjects;

  // Destroys the current creator, creates the one that `layout` names, and lets it create its objects.
  static void InstantiateLevelObjectsCreator(LevelLayoutAssetBase& layout);
  // Creates the objects of one kind of level.
  virtual void InstantiateLevelObjects(LevelLayoutAssetBase& /*layout*/, TransformRef /*parent*/) {}

  // --- areas

  // Creates all areas of the layout below the creator: their borders, and `BasicAreaMassTemplate` on each cell.
  static void InstantiateWaterArea(const LevelLayoutConfigsAsset& configs, const LevelLayoutAssetBase& layout);
  static void InstantiateAreaMass(const LevelLayoutAssetBase& layout,
      const LevelLayoutConfigsAsset& configs,
      AreaMass::Points cells,
      TransformRef parent,
      Created& created,
      bool centerParentOnMass);
  static void LoadAreaMassTemplates(std::size_t theme, const LevelLayoutConfigsAsset& configs);
  // Stops at the first tile whose type has no template.
  static void CreateAreaMassFromTileInfo(
      std::span<const TileInfo> tiles, TransformRef parent, Created& created, bool centerParentOnMass);

  // --- decorations. `path` is a folder of templates and ends with "/"

  static Created InstantiateDecosAroundEdges(
      std::string_view path, const LevelLayoutAssetBase& layout, TransformRef parent);
  // Fills `DecorativeObjects` with the templates whose names contain the name of the type.
  static void LoadTemplatesToDictionary(std::string_view path, std::span<const GLOBALTYPE> types);
  static TemplateRef GetDecoTemplate(ThemeType theme, GLOBALTYPE type, const LevelLayoutConfigsAsset& configs);

  // --- the ground

  static engine::Ref<NavigationMeshSurface> BakeNavigationMeshFromPoints(
      AreaMass::Points corners, int layer = 0, const engine::Asset<engine::Material>& groundMaterial = {});
  // Creates a flat mesh at height 0, visible from above. `outline` holds x and z, and may run in either direction.
  static engine::Asset<engine::Mesh> CreateMeshOutOf2DPoints(std::vector<engine::Vector2> outline);
  // Returns a random place at which the topmost collider, or else the surface, is on a layer of `layerMask`. After 50
  // failed tries, returns a place 30 m above the ground.
  static engine::Vector3 GetRandomPositionFromNavmeshSurface(
      const NavigationMeshSurface& surface, std::int32_t layerMask);
  static engine::Vector2 ConvertPixelsToUvCoordinates(float x, float y, float width, float height) {
    return {x / width, y / height};
  }
};

}  // namespace Quennet::Base
