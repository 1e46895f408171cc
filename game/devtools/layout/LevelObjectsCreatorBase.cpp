/*
 * Builds a level's objects from templates: the creator itself, area borders, decorations and
 * walkable ground. The functions here are static and meet in shared state: `instance`, below which
 * water areas and the ground are placed, and two template maps that a load clears and refills. For
 * an area, the theme's templates are loaded first, then the cells become tiles, and the tiles
 * become objects. The ground keeps its corners, which the search for a random position reads
 * later.
 */
#include "game/devtools/layout/LevelObjectsCreatorBase.hpp"

#include "engine/base/Outline.hpp"
#include "engine/base/Random.hpp"
#include "engine/base/Registration.hpp"
#include "engine/content/Template.hpp"
#include "engine/graphics/Material.hpp"
#include "engine/graphics/Mesh.hpp"
#include "engine/graphics/MeshRenderer.hpp"
#include "engine/physics/Collider.hpp"
#include "engine/physics/Physics.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/scene/Transform.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/framework/resources/TemplateLoans.hpp"
#include "game/util/Tools.hpp"
#include "game/util/maths/Math3D.hpp"

using engine::Placement;
using engine::Vector3;

namespace Quennet::Base {

COMPONENT(NavigationMeshSurface, engine::Behaviour);
COMPONENT(LevelObjectsCreatorBase, engine::Behaviour);

namespace {

using Creator = LevelObjectsCreatorBase;
using DecorativeObject = LevelLayoutConfigsAsset::DecorativeObject;

// The returned span looks into the configs, so they must outlive it.
std::span<const DecorativeObject> objectsOfTheme(
    const std::vector<LevelLayoutConfigsAsset::ThemeDecorativeObjects>& themes, std::size_t theme) {
  // Covers themes without an entry, and negative ones too, since the cast to std::size_t makes
  // them huge: with 3 themes, both 3 and -1 give an empty span.
  if (theme >= themes.size()) return {};
  return themes[theme].decorativeObjects;
}

Creator::TemplateRef firstTemplateOf(const DecorativeObject& entry) {
  return entry.decorativeInfo.empty() ? nullptr : entry.decorativeInfo.front().template_;
}

Creator::TransformRef presentCreator() { return Creator::instance ? &Creator::instance->transform() : nullptr; }

}  // namespace

void LevelObjectsCreatorBase::InstantiateLevelObjectsCreator(LevelLayoutAssetBase& layout) {
  if (instance) engine::destroy(&instance->object());
  // Cleared before the next check, so that a layout without a creator template doesn't leave a
  // destroyed creator as the parent for later objects.
  instance = {};
  if (!layout.levelLayoutCreatorTemplate) return;
  instance = engine::instantiate(layout.levelLayoutCreatorTemplate, Placement{})->getComponent<Creator>();
  // `instance` must be set before this call, because an override may use the static functions that
  // take their parent from it. It is null if the template has no creator component.
  if (instance) instance->InstantiateLevelObjects(layout, instance->transform());
}

// --- areas

void LevelObjectsCreatorBase::InstantiateWaterArea(
    const LevelLayoutConfigsAsset& configs, const LevelLayoutAssetBase& layout) {
  const TransformRef parent = presentCreator();
  for (const LevelLayoutAssetBase::WaterArea& area : layout.AreaMasses) {
    // Required by the call and then dropped; the border objects live on below the parent. The
    // parent is not centred on the area, because it is the creator, which holds the other areas
    // too.
    Created border;
    InstantiateAreaMass(layout, configs, area.areaMassPoints, parent, border, false);
    for (const Vector3& cell : area.areaMassPoints) {
      if (layout.BasicAreaMassTemplate)
        engine::instantiate(layout.BasicAreaMassTemplate, Placement{cell, {}}, parent);
      else
        Log::WriteWarning("FIXME: Couldn't draw Water BasicAreaMassTemplate null");
    }
  }
}

void LevelObjectsCreatorBase::InstantiateAreaMass(const LevelLayoutAssetBase& layout,
    const LevelLayoutConfigsAsset& configs,
    AreaMass::Points cells,
    TransformRef parent,
    Created& created,
    bool centerParentOnMass) {
  // Must run before the tiles are created, because they look up their templates in the map filled
  // here.
  LoadAreaMassTemplates(static_cast<std::size_t>(layout.MyThemeType), configs);
  std::vector<TileInfo> tiles;
  AreaMass::SetCorrectTyleTypeToPoint(layout.Vector3PointsFromCenterQuarter, cells, tiles);
  CreateAreaMassFromTileInfo(tiles, parent, created, centerParentOnMass);
}

void LevelObjectsCreatorBase::LoadAreaMassTemplates(std::size_t theme, const LevelLayoutConfigsAsset& configs) {
  AreaMassDecorativeObjects.clear();
  // emplace keeps the first entry of a type and ignores later ones. An entry without templates is
  // stored as null.
  for (const DecorativeObject& entry : objectsOfTheme(configs.ThemesAreaMassDecorativeObjects, theme))
    AreaMassDecorativeObjects.emplace(entry.globalType, firstTemplateOf(entry));
}

void LevelObjectsCreatorBase::CreateAreaMassFromTileInfo(
    std::span<const TileInfo> tiles, TransformRef parent, Created& created, bool centerParentOnMass) {
  // Moves the parent before the tiles exist below it, so that the move doesn't drag them along.
  // The middle of the list stands for the middle of the mass: index 2 for 5 tiles, and also for 4.
  if (centerParentOnMass && parent && !tiles.empty()) parent->setPosition(tiles[tiles.size() / 2].point);
  for (const TileInfo& tile : tiles) {
    // Skipped before the lookup, where a type without a template would end the whole loop.
    if (tile.tileType == GLOBALTYPE::None) continue;
    const auto found = AreaMassDecorativeObjects.find(tile.tileType);
    if (found == AreaMassDecorativeObjects.end() || !found->second) return;
    const Placement placement{tile.point, engine::Quaternion::euler(0, tile.rotationEulerAngle, 0)};
    created.push_back(engine::instantiate(found->second, placement, parent)->transform());
  }
}

// --- decorations

Creator::Created LevelObjectsCreatorBase::InstantiateDecosAroundEdges(
    std::string_view path, const LevelLayoutAssetBase& layout, TransformRef parent) {
  Created created;
  for (const LevelLayoutAssetBase::PointInfo& point : layout.DecorationPointInfos) {
    const TransformRef source = ResLoadBase::LoadBundleAsset<engine::Transform>(
        std::string(path) + point.templateName, ResLoadBase::TemplateExtension);
    // A point whose template doesn't load is left out, so the result can be shorter than the list
    // of points, and their indices need not match.
    if (source)
      created.push_back(
          engine::instantiate(source->object(), Placement{point.position, point.rotation}, parent)->transform());
  }
  return created;
}

void LevelObjectsCreatorBase::LoadTemplatesToDictionary(std::string_view path, std::span<const GLOBALTYPE> types) {
  DecorativeObjects.clear();
  const auto all = ResLoadBase::LoadBundleAssetAll<engine::Template>(path, ResLoadBase::TemplateExtension);
  for (const GLOBALTYPE type : types) {
    std::vector<TemplateRef> named;
    // A template whose name contains several of the types is listed under each of them. A type
    // without a match gets no entry.
    for (const engine::Asset<engine::Template>& candidate : all)
      if (candidate && candidate->root()->name().find(engine::nameOf(type)) != std::string::npos)
        named.push_back(TemplateLoans::lendRoot(candidate)->object());
    if (!named.empty()) DecorativeObjects.emplace(type, std::move(named));
  }
}

Creator::TemplateRef LevelObjectsCreatorBase::GetDecoTemplate(
    ThemeType theme, GLOBALTYPE type, const LevelLayoutConfigsAsset& configs) {
  // The first entry of the type decides: if it has no templates, the result is null even when a
  // later entry has some.
  for (const DecorativeObject& entry : objectsOfTheme(configs.ThemesDecorativeObjects, static_cast<std::size_t>(theme)))
    if (entry.globalType == type) return firstTemplateOf(entry);
  return {};
}

// --- the ground

engine::Ref<NavigationMeshSurface> LevelObjectsCreatorBase::BakeNavigationMeshFromPoints(
    AreaMass::Points corners, int layer, const engine::Asset<engine::Material>& groundMaterial) {
  engine::SceneObject& ground = *engine::SceneObject::create("Navigation mesh", presentCreator());
  // Set in world space after the parent is known, so the ground lies at the origin wherever the
  // creator stands.
  ground.transform().setPosition({});
  if (layer > 0) ground.setLayer(layer);
  // Only the visible mesh depends on the material. Without one, the surface still gets its
  // corners.
  if (groundMaterial) {
    std::vector<engine::Vector2> outline;
    for (const Vector3& corner : corners) outline.emplace_back(corner.x, corner.z);
    engine::MeshRenderer& renderer = *ground.addComponent<engine::MeshRenderer>();
    renderer.setMesh(CreateMeshOutOf2DPoints(std::move(outline)));
    renderer.setSharedMaterial(groundMaterial);
  }
  const auto surface = ground.addComponent<NavigationMeshSurface>();
  surface->corners.assign(corners.begin(), corners.end());
  return surface;
}

engine::Asset<engine::Mesh> LevelObjectsCreatorBase::CreateMeshOutOf2DPoints(std::vector<engine::Vector2> outline) {
  engine::MeshData mesh;
  mesh.triangles = engine::trianglesOfOutline(outline);
  // An empty result can mean that the outline runs the other way, so it is reversed and tried once
  // more. The vertices below come from the same, possibly reversed, outline, so the indices still
  // fit.
  if (mesh.triangles.empty()) {
    std::ranges::reverse(outline);
    mesh.triangles = engine::trianglesOfOutline(outline);
  }
  // Reversing the whole list turns each triangle around and keeps its corners together: 0 1 2, 0 2
  // 3 becomes 3 2 0, 2 1 0.
  std::ranges::reverse(mesh.triangles);  // the front of a triangle has its corners in clockwise order
  for (const engine::Vector2 point : outline) mesh.vertices.emplace_back(point.x, 0, point.y);
  mesh.normals.assign(outline.size(), Vector3::up);
  // Moved last, since the lines above still read the outline. Texture coordinates equal x and z,
  // so the texture's scale doesn't depend on the size of the area.
  mesh.uv[0] = std::move(outline);
  mesh.recalculateBounds();
  return new engine::Mesh(std::move(mesh));
}

Vector3 LevelObjectsCreatorBase::GetRandomPositionFromNavmeshSurface(
    const NavigationMeshSurface& surface, std::int32_t layerMask) {
  constexpr int tries = 50;
  constexpr float height = 30;
  const auto isAllowed = [layerMask](const engine::SceneObject& object) {
    return Tools::flagCheck(layerMask, Tools::intToFlag(object.layer()));
  };
  Math3D::BoundsCalculator box;
  // Random places come from the box around the corners, so they can fall outside an area that
  // doesn't fill its box.
  for (const Vector3& corner : surface.corners) box.AddPoint(corner);
  box.Finish();

  Vector3 above{0, height, 0};
  for (int i = 0; i < tries; ++i) {
    above.x = engine::Random::range(box.BoundsMinX, box.BoundsMaxX);
    above.z = engine::Random::range(box.BoundsMinZ, box.BoundsMaxZ);
    // The ray starts at height 30 and is 31 long, so it finds colliders down to height -1.
    const engine::RayHit hit = engine::Physics::rayCast(above, -Vector3::up, height + 1);
    // The surface is found by its corners, not by the ray. It counts as topmost if the place is
    // inside them and the ray hits nothing, or only something below height 0.
    if (AreaMass::PointsInsideNavmeshArea(above, surface.corners) && (!hit || hit.point.y < 0)) {
      if (isAllowed(surface.object())) return {above.x, 0, above.z};
    } else if (hit && isAllowed(hit.collider->object())) {
      return hit.point;
    }
  }
  return above;
}

}  // namespace Quennet::Base
