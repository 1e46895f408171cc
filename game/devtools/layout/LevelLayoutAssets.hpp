/*
 * Describes levels as data: one asset holds a single level with its points, areas and decoration,
 * another the settings for editing and the camera, and a derived one adds the decorative objects
 * of each theme. The settings can refer to a fixed level. Enumerations serve as indexes into
 * several lists, so the order of their values and of the list entries must agree. The methods only
 * read these lists.
 */
#pragma once

#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"
#include "engine/scene/Ref.hpp"
#include "game/framework/core/GlobalTypes.hpp"

#include <span>
#include <string>
#include <vector>

// Declarations are enough here, since the assets only refer to these types; the .cpp file includes
// their headers.
class RenderSettingsAsset;
namespace engine {
class Material;
class SceneObject;
class Texture;
}  // namespace engine

// A level that is seen from above, on a grid of one metre, and the objects that LevelObjectsCreatorBase places in it.
namespace Quennet::Base {

// Inserting a value before others in an enumeration shifts their numbers, and with them the
// entries that lists find by index.
ENUM(LevelLayoutType, std::int32_t, NORMALLEVEL)
ENUM(ThemeType, std::int32_t, TESTING)  // also the index in the lists of LevelLayoutConfigsAsset
ENUM(SpawnPointType, std::int32_t, None, Enemy, Obstacle, Water, Random, Unit, Castle, Misc)
ENUM(SpawnPointRandomType, std::int32_t, None)
ENUM(FocusCameraSetting, std::int32_t, Above90Rotation)

class LevelLayoutAssetBase : public engine::ConfigAsset {
public:
  struct SpawnPoint {
    engine::Vector3 pos;
    SpawnPointType pointType{};
    // Needs the prefix Base::, because the member has the same name as its type.
    Base::SpawnPointRandomType SpawnPointRandomType{};
    std::vector<GLOBALTYPE> possibleGlobalTypes;
    engine::Quaternion rotation;
    FIELDS(pos, pointType, SpawnPointRandomType, possibleGlobalTypes, rotation)
  };
  struct WaterArea {
    std::vector<engine::Vector3> areaMassPoints;  // the centres of its cells
    FIELDS(areaMassPoints)
  };
  // Names its template by a string, unlike the decorative objects of a theme, which refer to
  // theirs directly.
  struct PointInfo {
    std::string templateName;
    engine::Vector3 position;
    engine::Quaternion rotation;
    FIELDS(templateName, position, rotation)
  };

  LevelLayoutType MyLevelLayoutType{};
  ThemeType MyThemeType{};
  engine::Ref<engine::SceneObject> levelLayoutCreatorTemplate;  // must have a LevelObjectsCreatorBase
  engine::Asset<engine::Material> GroundMaterial;
  engine::Asset<engine::Texture> GroundTexture;
  engine::Ref<engine::SceneObject> BasicAreaMassTemplate;  // placed on every cell of an area
  engine::Asset<RenderSettingsAsset> renderSettings;
  bool ShowPoints = true;
  std::vector<SpawnPoint> points;
  // Clockwise from the top left: 11 m wide and 15 m deep around the origin.
  std::vector<engine::Vector3> LevellayoutCorners{
      {-5.5f, 0, 7.5f}, {5.5f, 0, 7.5f}, {5.5f, 0, -7.5f}, {-5.5f, 0, -7.5f}};
  // Each area has its own list of cells, so the geometry of one can be worked out without the
  // others.
  std::vector<WaterArea> AreaMasses;
  // One start at the origin unless the level says otherwise.
  std::vector<engine::Vector3> StartPositions{engine::Vector3::zero};
  // The centres of a cell's quarters, in the order top left, top right, bottom left, bottom right.
  // Twice such an offset is a corner of the cell, which AreaMass relies on to place inner corners.
  std::vector<engine::Vector3> Vector3PointsFromCenterQuarter{
      {-0.25f, 0, 0.25f}, {0.25f, 0, 0.25f}, {-0.25f, 0, -0.25f}, {0.25f, 0, -0.25f}};
  std::vector<PointInfo> DecorationPointInfos;
  // clang-format off
  FIELDS(MyLevelLayoutType, MyThemeType, levelLayoutCreatorTemplate, GroundMaterial, GroundTexture,
         BasicAreaMassTemplate, renderSettings, ShowPoints, points, LevellayoutCorners, AreaMasses, StartPositions,
         Vector3PointsFromCenterQuarter, DecorationPointInfos)
  // clang-format on

  // Appends the values whose names begin with `start`, in the order of the enumeration, and returns their number.
  static int findEnumValuesThatStartWith(std::string_view start, std::vector<GLOBALTYPE>& found);
  // Excludes nothing, so it returns every point with this mark. `None` is compared like any other
  // value.
  std::vector<engine::Vector3> GetAllSpawnPointRandomTypes(SpawnPointRandomType type) const {
    return GetRandomSpawnPointRandomTypes(type, {});
  }
  // Returns the positions of all points with this mark, in the order of the list, except those
  // less than 0.1 m from an excluded place. Nothing is picked at random; that is left to the
  // caller.
  std::vector<engine::Vector3> GetRandomSpawnPointRandomTypes(
      SpawnPointRandomType type, std::span<const engine::Vector3> excluded) const;
};

class LevelLayoutConfigsAssetBase : public engine::ConfigAsset {
public:
  struct EditingSettings {
    bool CenterObjectsTo1x1UnitGrid = false;
    bool SimpleEditingObjectPlacement = false;
    FIELDS(CenterObjectsTo1x1UnitGrid, SimpleEditingObjectPlacement)
  };
  struct CameraValues {
    engine::Vector3 Rotation;
    float SizeForOrtho = 0;
    engine::Vector3 Pivot;
    FIELDS(Rotation, SizeForOrtho, Pivot)
  };

  FocusCameraSetting focusCameraSetting{};
  EditingSettings editingSettings;
  // May be shorter than the enumeration: GetCameraFocusValues falls back to cameraValuesDefault
  // for a setting without an entry.
  std::vector<CameraValues> cameraValues;  // indexed by FocusCameraSetting
  engine::Asset<LevelLayoutAssetBase> FixedLevelLayoutAssetBase;
  // Turned 90° about the x axis, so it looks straight down, with the pivot at the origin.
  CameraValues cameraValuesDefault{{90, 0, 0}, 10.3f, {}};
  FIELDS(focusCameraSetting, editingSettings, cameraValues, FixedLevelLayoutAssetBase, cameraValuesDefault)

  const CameraValues& GetCameraFocusValues() const;
};

class LevelLayoutConfigsAsset : public LevelLayoutConfigsAssetBase {
public:
  struct DecorativeInfo {
    engine::Ref<engine::SceneObject> template_;
    FIELDS(template_)
  };
  // Offers any number of templates for one type.
  struct DecorativeObject {
    GLOBALTYPE globalType{};
    std::vector<DecorativeInfo> decorativeInfo;
    FIELDS(globalType, decorativeInfo)
  };
  // The decoration of one theme. It does not name the theme; only its place in the outer list
  // tells.
  struct ThemeDecorativeObjects {
    std::vector<DecorativeObject> decorativeObjects;
    FIELDS(decorativeObjects)
  };

  // Both lists are indexed by ThemeType.
  std::vector<ThemeDecorativeObjects> ThemesDecorativeObjects;
  std::vector<ThemeDecorativeObjects> ThemesAreaMassDecorativeObjects;
  FIELDS(ThemesDecorativeObjects, ThemesAreaMassDecorativeObjects)
};

}  // namespace Quennet::Base
