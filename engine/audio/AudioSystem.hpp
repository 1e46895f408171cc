#pragma once

#include "engine/audio/SoundMixer.hpp"

#include <cstdint>

namespace engine {

class AudioSource;

// What the application's frame does for sound.
class AudioSystem {
public:
  // Opens the device when `audible`. Without one everything runs on in silence.
  static void open(bool audible);
  static void close();
  // While the application is suspended its sounds stand still.
  static void pause(bool paused);
  // Moves all sounds on, at the beginning of the frame.
  static void step(double realSeconds);

  static SoundMixer& mixer();
  static std::uint32_t newSound();
  // A source is stepped from its first sound until the last one is over.
  static void add(AudioSource& source);
  static void remove(AudioSource& source);
};

}  // namespace engine
