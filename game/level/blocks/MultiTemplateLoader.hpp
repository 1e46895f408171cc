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

// The templates that one job needs of a site. The first question for one starts its load, unless the resource loader
// remembers it; so a job asks for all of them at its start, and again for each when its turn has come.
class MultiTemplateLoader {
public:
  // Nothing while it loads; then its root, which is none for a template that does not exist.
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
    AsyncLoadPtr request;  // none without a path
  };

  template <class Path, class Remember>
  Answer load(const Key& key, engine::Ref<engine::Transform> cached, Path path, Remember remember);
  // What has come is remembered by the resource loader, for all later jobs.
  void LoadDoneLanePart(std::int32_t assetIndex, engine::Ref<engine::Transform> root) const;
  void LoadDoneTerrain(std::int32_t assetIndex, engine::Ref<engine::Transform> root) const;
  void LoadDoneLaneObject(
      LaneObjectType type, bool usesSharedAsset, std::int32_t assetIndex, engine::Ref<engine::Transform> root) const;

  Site site;
  std::vector<Load> ongoingLoads;
};

}  // namespace JobQueueJobs
