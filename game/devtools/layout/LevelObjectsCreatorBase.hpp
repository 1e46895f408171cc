#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/devtools/layout/AreaMass.hpp"
#include "game/devtools/layout/LevelLayoutAssets.hpp"

#include <map>

namespace engine {
class Mesh;
}

namespace Quennet::Base {

// Flat ground to walk on: what lies inside its corners, at height 0.
class NavigationMeshSurface : public engine::Behaviour {
public:
  std::vector<engine::Vector3> corners;
  FIELDS(corners)
};

// Makes the objects of a layout. Where something is missing, nothing is made of it.
class LevelObjectsCreatorBase : public engine::Behaviour {
public:
  using TileInfo = AreaMass::TileInfo;
  using TemplateRef = engine::Ref<engine::SceneObject>;
  using TransformRef = engine::Ref<engine::Transform>;
  using Created = std::vector<TransformRef>;

  static inline engine::Ref<LevelObjectsCreatorBase> instance;
  static inline std::map<GLOBALTYPE, std::vector<TemplateRef>> DecorativeObjects;
  static inline std::map<GLOBALTYPE, TemplateRef> AreaMassDecorativeObjects;

  // Replaces the present creator by the layout's own, and lets that build.
  static void InstantiateLevelObjectsCreator(LevelLayoutAssetBase& layout);
  // What a kind of level is made of.
  virtual void InstantiateLevelObjects(LevelLayoutAssetBase& /*layout*/, TransformRef /*parent*/) {}

  // --- areas

  // All of the layout, below the creator: their borders, and the basic template on each cell.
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

  // --- decorations; a path is that of a folder of templates, with its "/"

  static Created InstantiateDecosAroundEdges(
      std::string_view path, const LevelLayoutAssetBase& layout, TransformRef parent);
  // Fills DecorativeObjects with the templates whose names hold that of the type.
  static void LoadTemplatesToDictionary(std::string_view path, std::span<const GLOBALTYPE> types);
  static TemplateRef GetDecoTemplate(ThemeType theme, GLOBALTYPE type, const LevelLayoutConfigsAsset& configs);

  // --- the ground

  static engine::Ref<NavigationMeshSurface> BakeNavigationMeshFromPoints(
      AreaMass::Points corners, int layer = 0, const engine::Asset<engine::Material>& groundMaterial = {});
  // Flat at height 0 and seen from above; the outline of x and z may run either way.
  static engine::Asset<engine::Mesh> CreateMeshOutOf2DPoints(std::vector<engine::Vector2> outline);
  // Where the topmost thing, a collider or the surface, is of an allowed layer; after 50 misses a place 30 m up.
  static engine::Vector3 GetRandomPositionFromNavmeshSurface(
      const NavigationMeshSurface& surface, std::int32_t layerMask);
  static engine::Vector2 ConvertPixelsToUvCoordinates(float x, float y, float width, float height) {
    return {x / width, y / height};
  }
};

}  // namespace Quennet::Base
