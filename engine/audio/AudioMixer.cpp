/*
 * Maps names to setters of the mixer. `set` and `clear` both go through `apply`, which remembers
 * the value before it passes it on, and `get` answers from that memory without asking the mixer.
 */
#include "engine/audio/AudioMixer.hpp"

#include "engine/audio/AudioSystem.hpp"

namespace engine {

namespace {

struct ExposedValue {
  std::string_view name;
  float authored;
  void (SoundMixer::*apply)(float);
  float value = authored;
};

ExposedValue values[] = {
    {"LowPassFilterFreq", SoundMixer::openLowPass, &SoundMixer::setLowPass},
};

ExposedValue* find(std::string_view name) {
  for (ExposedValue& value : values)
    if (value.name == name) return &value;
  return nullptr;
}

// A null pointer stands for an unknown name, so callers can pass on the result of `find`
// unchecked.
bool apply(ExposedValue* exposed, float value) {
  if (!exposed) return false;
  exposed->value = value;
  (AudioSystem::mixer().*exposed->apply)(value);
  return true;
}

}  // namespace

bool AudioMixer::set(std::string_view name, float value) { return apply(find(name), value); }

std::optional<float> AudioMixer::get(std::string_view name) {
  const ExposedValue* const exposed = find(name);
  return exposed ? std::optional(exposed->value) : std::nullopt;
}

bool AudioMixer::clear(std::string_view name) {
  ExposedValue* const exposed = find(name);
  return exposed && apply(exposed, exposed->authored);
}

}  // namespace engine
