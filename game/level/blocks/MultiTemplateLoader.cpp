/*
 * Answers requests for templates by polling. Each public method hands the shared `load` a key, a
 * cache lookup, a function that gives the path and one that stores the result. `load` answers from
 * the cache if it can, else it starts the request for that key or checks the one already in
 * `ongoingLoads`. A caller repeats the same call until the answer has a value. The finished root
 * goes into the cache of the resource loader, so later calls end at the first check.
 */
#include "game/level/blocks/MultiTemplateLoader.hpp"

#include "engine/scene/Transform.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/track/ThemeInfoAsset.hpp"

#include <algorithm>

namespace JobQueueJobs {

// `path` runs only if the key has no entry yet, so a repeated request neither builds the file name
// again nor starts a second load.
template <class Path, class Remember>
MultiTemplateLoader::Answer MultiTemplateLoader::load(
    const Key& key, engine::Ref<engine::Transform> cached, Path path, Remember remember) {
  if (cached) return cached;
  auto known = std::ranges::find(ongoingLoads, key, &Load::key);
  if (known == ongoingLoads.end()) {
    const std::string file = path();
    // A template without a path gets an entry too, with a null request. Later calls find it and
    // answer null at once.
    ongoingLoads.push_back({key,
        file.empty() ? nullptr : ResLoad::LoadBundleAssetAsync<engine::Transform>(file, ResLoad::TemplateExtension)});
    // `push_back` invalidates the iterators of the vector, so `known` has to be taken anew.
    known = ongoingLoads.end() - 1;
  }
  if (known->request && !known->request->isDone()) return std::nullopt;
  const engine::Ref<engine::Transform> root = known->request ? known->request->transform() : nullptr;
  // A null root is not cached. The entry stays in `ongoingLoads`, so this loader goes on answering
  // null from it.
  if (root) remember(root);
  return root;
}

MultiTemplateLoader::Answer MultiTemplateLoader::LoadLanePart(std::int32_t assetIndex) {
  return load(
      {Kind::LanePart, assetIndex},
      ResLoad::instance->GetLanePartCached(site, assetIndex),
      [&] { return ThemeInfoAsset::GetSiteLanePartPath(site, assetIndex); },
      [&](ResLoad::TemplateRef root) { LoadDoneLanePart(assetIndex, root); });
}

void MultiTemplateLoader::LoadDoneLanePart(std::int32_t assetIndex, engine::Ref<engine::Transform> root) const {
  ResLoad::instance->AddLanePartCached(site, assetIndex, root);
}

MultiTemplateLoader::Answer MultiTemplateLoader::LoadTerrain(std::int32_t assetIndex) {
  return load(
      {Kind::Terrain, assetIndex},
      ResLoad::instance->GetSiteTerrainCached(site, assetIndex),
      [&] { return ThemeInfoAsset::GetSiteTerrainPath(site, assetIndex); },
      [&](ResLoad::TemplateRef root) { LoadDoneTerrain(assetIndex, root); });
}

void MultiTemplateLoader::LoadDoneTerrain(std::int32_t assetIndex, engine::Ref<engine::Transform> root) const {
  ResLoad::instance->AddSiteTerrainCached(site, assetIndex, root);
}

MultiTemplateLoader::Answer MultiTemplateLoader::LoadProp(PropType type) {
  // The cache takes a `LaneObjectType`, so the value of the prop type is cast for it, while the
  // path is built from the name of the prop type.
  const auto cacheKey = static_cast<LaneObjectType>(type);
  return load(
      {Kind::Prop, engine::toInt(type)},
      ResLoad::instance->GetPropCached(site, cacheKey),
      [&] { return ThemeInfoAsset::GetPropPath(site, engine::nameOf(type)); },
      [&](ResLoad::TemplateRef root) { ResLoad::instance->AddPropCached(site, cacheKey, root); });
}

MultiTemplateLoader::Answer MultiTemplateLoader::LoadLaneObject(
    LaneObjectType type, bool usesSharedAsset, std::int32_t assetIndex, std::string_view assetName) {
  // The key includes the type and the shared flag because one index can occur under several of
  // them. `assetName` is not in it, so the name in the first call decides the path.
  return load(
      {Kind::LaneObject, assetIndex, type, usesSharedAsset},
      ResLoad::GetLaneObjectCached(site, type, usesSharedAsset, assetIndex),
      [&] { return ResLoad::GetLaneObjectPath(site, type, usesSharedAsset, assetIndex, assetName); },
      [&](ResLoad::TemplateRef root) { LoadDoneLaneObject(type, usesSharedAsset, assetIndex, root); });
}

void MultiTemplateLoader::LoadDoneLaneObject(
    LaneObjectType type, bool usesSharedAsset, std::int32_t assetIndex, engine::Ref<engine::Transform> root) const {
  ResLoad::AddLaneObjectCached(site, type, usesSharedAsset, assetIndex, root);
}

}  // namespace JobQueueJobs
