#pragma once

#include "engine/graphics/Color32.hpp"

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace engine {

// `pixels` holds the rows from the bottom up.
struct Picture {
  int width = 0;
  int height = 0;
  std::vector<Color32> pixels;
};

// Returns nullopt if the data are damaged or empty.
std::optional<Picture> decodePng(std::span<const std::uint8_t> png);
std::vector<std::uint8_t> encodePng(const Picture& picture);

}  // namespace engine
