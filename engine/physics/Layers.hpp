#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

// The names of the 32 layers of scene objects. They come from the content: the application sets them before anything
// else asks.
class Layers {
public:
  static constexpr int count = 32;

  static void set(int layer, std::string_view name);
  // -1 when no layer has this name.
  static int byName(std::string_view name);
  // Empty for an unnamed layer.
  static const std::string& name(int layer);
  // The layer's bit; numbers wrap around, so that a missing layer (-1) gives bit 31.
  static constexpr std::int32_t mask(int layer) { return static_cast<std::int32_t>(1u << (layer & 31)); }
};

}  // namespace engine
