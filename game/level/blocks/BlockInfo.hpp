#pragma once

#include "engine/content/Asset.hpp"
#include "game/level/track/Site.hpp"

#include <cstdint>
#include <vector>

// Names an authored block: a value for each, from 1 on.
ENUM(BlockIdentifier, std::int32_t, None)

// One block; everything that is built from it refers to this record.
struct BlockTemplate {
  bool UsedInGame = false;  // takes part in the choice of blocks
  ::Site Site{};
  ::BlockIdentifier BlockIdentifier{};
  // Where it stands in its site: an index of the level blocks, or ~index of the transition blocks.
  std::int32_t MyIndex = 0;
  FIELDS(UsedInGame, Site, BlockIdentifier)
};

// A list of authored blocks, of which the level is built.
class BlockInfo : public engine::ConfigAsset {
public:
  using BlockTemplate = ::BlockTemplate;

  std::vector<BlockTemplate> Blocks;
  FIELDS(Blocks)
};
