#pragma once

#include "engine/audio/SoundMixer.hpp"

#include <cstdint>

namespace engine {

class AudioSource;

// What the application calls for sound.
class AudioSystem {
public:
  // Opens the sound device if `audible`. Without a device, everything runs on in silence.
  static void open(bool audible);
  static void close();
  // Halts all sounds while the application is suspended.
  static void pause(bool paused);
  // Called at the beginning of each frame: moves all sounds on.
  static void step(double realSeconds);

  static SoundMixer& mixer();
  static std::uint32_t newSound();
  // Adds a source that has started a sound. It is stepped until all its sounds are over.
  static void add(AudioSource& source);
  static void remove(AudioSource& source);
};

}  // namespace engine
