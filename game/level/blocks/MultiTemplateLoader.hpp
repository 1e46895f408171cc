#pragma once

#include "engine/scene/Ref.hpp"
#include "game/framework/resources/AsyncLoad.hpp"
#include "game/level/blocks/PropType.hpp"
#include "game/level/objects/LaneObjectType.hpp"
#include "game/level/track/Site.hpp"

#include <optional>
#include <string_view>
#include <vector>

namespace JobQueueJobs {

// Loads the templates that one job needs of a site. The first request for a template starts its load, unless the
// resource loader has it in its cache. So a job requests all of them at its start, and each one again when it needs it.
class MultiTemplateLoader {
public:
  // Empty while the template loads; then its root, which is null if the template does not exist.
  using Answer = std::optional<engine::Ref<engine::Transform>>;

  explicit MultiTemplateLoader(Site site) : site(site) {}

  Answer LoadLanePart(std::int32_t assetIndex);
  Answer LoadTerrain(std::int32_t assetIndex);
  Answer LoadProp(PropType type);
  Answer LoadLaneObject(LaneObjectType type, bool usesSharedAsset, std::int32_t assetIndex, std::string_view assetName);

private:
  enum class Kind : std::uint8_t { LanePart, Terrain, Prop, LaneObject };
  struct Key {
    Kind kind;
    std::int32_t index;
    LaneObjectType type{};
    bool shared = false;
    bool operator==(const Key&) const = default;
  };
  struct Load {
    Key key;
    AsyncLoadPtr request;  // null if the template has no path
  };

  template <class Path, class Remember>
  Answer load(const Key& key, engine::Ref<engine::Transform> cached, Path path, Remember remember);
  // These put a loaded template into the cache of the resource loader, for all later jobs.
  void LoadDoneLanePart(std::int32_t assetIndex, engine::Ref<engine::Transform> root) const;
  void LoadDoneTerrain(std::int32_t assetIndex, engine::Ref<engine::Transform> root) const;
  void LoadDoneLaneObject(
      LaneObjectType type, bool usesSharedAsset, std::int32_t assetIndex, engine::Ref<engine::Transform> root) const;

  Site site;
  std::vector<Load> ongoingLoads;
};

}  // namespace JobQueueJobs
