#pragma once

#include <optional>
#include <string_view>

namespace engine {

// The values of the mixer that may be changed while it runs: "LowPassFilterFreq", authored 22000, cuts off what is
// higher in everything that sounds.
class AudioMixer {
public:
  // False for an unknown name.
  static bool set(std::string_view name, float value);
  static std::optional<float> get(std::string_view name);
  // Back to the authored value.
  static bool clear(std::string_view name);
};

}  // namespace engine
