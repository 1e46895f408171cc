#pragma once

#include "engine/content/Asset.hpp"

#include <string>
#include <vector>

struct GiftBox {
  std::string name;
  std::int32_t likeMin = 0;
  std::int32_t likeMax = 0;
  FIELDS(name, likeMin, likeMax)

  // Returns a new random number from `likeMin` to `likeMax`, both included.
  std::int32_t Likes() const;
  // Reads a row of a spreadsheet; throws for a malformed cell.
  static GiftBox Create(const std::vector<std::string>& row);
};

// The likes that are given after a round.
class GiftBoxAsset : public engine::ConfigAsset {
public:
  std::vector<GiftBox> giveBox;  // by round
  FIELDS(giveBox)
};
