#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

// The names of the 32 layers of scene objects. They are defined in the content, and the application reads them when it
// starts.
class Layers {
public:
  static constexpr int count = 32;

  static void set(int layer, std::string_view name);
  // Returns -1 if no layer has this name.
  static int byName(std::string_view name);
  // Empty for an unnamed layer.
  static const std::string& name(int layer);
  // The layer's bit in a layer mask. Numbers wrap around, so that a missing layer (-1) gives bit 31.
  static constexpr std::int32_t mask(int layer) { return static_cast<std::int32_t>(1u << (layer & 31)); }
};

}  // namespace engine
