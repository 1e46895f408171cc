#pragma once

#include <optional>
#include <string_view>

namespace engine {

// Values of the mixer that can be changed while it runs. There is one, "LowPassFilterFreq": everything above this
// frequency in hertz is cut off. At 22000, its normal value, everything passes.
class AudioMixer {
public:
  // Returns false if the name is unknown.
  static bool set(std::string_view name, float value);
  static std::optional<float> get(std::string_view name);
  // Returns to the normal value. Returns false if the name is unknown.
  static bool clear(std::string_view name);
};

}  // namespace engine
