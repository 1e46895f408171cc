/*
 * Starts, changes and stops sounds on one thread while another mixes without pause. No result is
 * compared: the test passes if both threads come through, and a thread checker has overlapping
 * calls to watch.
 */
#include "engine/audio/SoundMixer.hpp"

#include <gtest/gtest.h>

#include <array>
#include <atomic>
#include <thread>

using namespace engine;

TEST(ThreadsAudio, SoundsChangeWhileAnotherThreadMixes) {
  SoundMixer mixer;
  mixer.setListening(true);
  std::atomic<bool> done = false;
  std::thread device([&] {
    std::array<float, 256> stereo;
    while (!done) mixer.mix(stereo);
  });
  for (std::uint32_t sound = 1; sound <= 2000; ++sound) {
    mixer.start(sound, std::make_shared<SoundData>(SoundData{44100, 1, std::vector<std::int16_t>(2000, 9)}), {});
    mixer.change(sound, {0.5f, 2, true});
    mixer.setLowPass(static_cast<float>(sound));
    if (sound > 3) mixer.stop(sound - 3);
  }
  // Has to come before the join, which would otherwise wait forever.
  done = true;
  device.join();
}
