/*
 * Implements the lookups of the layout assets: type values by the start of their name, spawn
 * points by their mark, and the camera values for the chosen setting. None of them changes the
 * asset.
 */
#include "game/devtools/layout/LevelLayoutAssets.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Material.hpp"
#include "engine/graphics/Texture.hpp"
#include "engine/scene/SceneObject.hpp"
#include "game/devtools/layout/AreaMass.hpp"
#include "game/devtools/layout/RenderSettingsAsset.hpp"
#include "game/framework/core/Log.hpp"

namespace Quennet::Base {

ASSET(LevelLayoutAssetBase, engine::ConfigAsset);
ASSET(LevelLayoutConfigsAssetBase, engine::ConfigAsset);
ASSET(LevelLayoutConfigsAsset, LevelLayoutConfigsAssetBase);

int LevelLayoutAssetBase::findEnumValuesThatStartWith(std::string_view start, std::vector<GLOBALTYPE>& found) {
  // `found` may already hold values, and only the new ones count.
  const std::size_t before = found.size();
  for (const auto& [name, value] : engine::enumTable<GLOBALTYPE>().entries())
    if (name.starts_with(start)) found.push_back(static_cast<GLOBALTYPE>(value));
  return static_cast<int>(found.size() - before);
}

std::vector<engine::Vector3> LevelLayoutAssetBase::GetRandomSpawnPointRandomTypes(
    SpawnPointRandomType type, std::span<const engine::Vector3> excluded) const {
  std::vector<engine::Vector3> positions;
  // Keeps the order of `points`. An excluded place removes every point less than 0.1 m from it.
  for (const SpawnPoint& point : points)
    if (point.SpawnPointRandomType == type && !AreaMass::anyIsAt(excluded, point.pos)) positions.push_back(point.pos);
  return positions;
}

const LevelLayoutConfigsAssetBase::CameraValues& LevelLayoutConfigsAssetBase::GetCameraFocusValues() const {
  // A negative setting becomes a huge index here, so the one comparison catches it as well and the
  // defaults are returned.
  const auto index = static_cast<std::size_t>(focusCameraSetting);
  if (index < cameraValues.size()) return cameraValues[index];
  Log::WriteDebug("Camera focused with default values!");
  return cameraValuesDefault;
}

}  // namespace Quennet::Base
