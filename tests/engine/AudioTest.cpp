/*
 * Checks sound from single samples up to sources in a scene. Sources are driven in two ways:
 * world.frames() moves their place on by the frame length, and SoundMixer::mix() produces samples
 * that are compared as numbers. Tests that look at samples must call setListening(true) first. The
 * mixer of AudioSystem and the values of AudioMixer are shared, so a test that changes a mixer
 * value also clears it. The last tests read wave files built byte by byte.
 */
#include "engine/audio/AudioMixer.hpp"
#include "engine/audio/AudioSource.hpp"
#include "engine/audio/AudioSystem.hpp"
#include "engine/base/Math.hpp"
#include "engine/content/Archive.hpp"
#include "engine/content/Template.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/time/Time.hpp"

#include "tests/support/TestContent.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>

using namespace engine;

namespace {

constexpr int rate = SoundMixer::sampleRate;

// Makes a clip with one channel.
Asset<AudioClip> makeClip(std::vector<std::int16_t> samples, int sampleRate = rate) {
  return new AudioClip(SoundData{sampleRate, 1, std::move(samples)});
}

// The same value throughout, so the expected mix can be worked out by multiplying and adding.
// 16384 is half of full scale.
Asset<AudioClip> steadyClip(float seconds, std::int16_t value = 16384) {
  return makeClip(std::vector<std::int16_t>(static_cast<std::size_t>(seconds * rate), value));
}

// The left side of what sounds next, in units of the samples.
std::vector<float> mixed(SoundMixer& mixer, std::size_t frames) {
  // The mixer writes left and right in turn, from -1 to 1, hence the step of two and the factor
  // 32768.
  std::vector<float> stereo(frames * 2), left;
  mixer.mix(stereo);
  for (std::size_t i = 0; i < stereo.size(); i += 2) left.push_back(stereo[i] * 32768);
  return left;
}

// A clip of 0.25 s, played and then left for three frames of 0.1 s.
TEST(Audio, ClipsEndWithoutADevice) {
  // After two frames 0.2 s have passed, after three 0.3 s. At pitch 0.5 the clip lasts 0.5 s and
  // outlives both, at 1.5 it lasts 0.17 s and is over before the first check. Time scale 0 changes
  // nothing, because sound follows unscaled time. Switching a source or its object off stops the
  // clip, and switching it on again does not restart it.
  const struct {
    const char* name;
    std::function<void(AudioSource&)> change;
    bool playsInThirdFrame, playsAfterIt;
  } cases[] = {
      {"as it is", [](auto&) {}, true, false},
      {"at time scale 0", [](auto&) { Time::setTimeScale(0); }, true, false},
      {"looping", [](auto& source) { source.setLoop(true); }, true, true},
      {"slow", [](auto& source) { source.setPitch(0.5f); }, true, true},
      {"fast", [](auto& source) { source.setPitch(1.5f); }, false, false},
      {"stopped", [](auto& source) { source.stop(); }, false, false},
      {"paused", [](auto& source) { source.pause(); }, false, false},
      {"disabled for a moment", [](auto& source) { source.setEnabled(false), source.setEnabled(true); }, false, false},
      {"inactive for a moment",
          [](auto& source) { source.object().setActive(false), source.object().setActive(true); },
          false,
          false},
  };
  TestWorld world;
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    const auto source = SceneObject::create("Source")->addComponent<AudioSource>();
    source->setClip(steadyClip(0.25f));
    source->play();
    EXPECT_TRUE(source->isPlaying());
    c.change(*source);
    world.frames(2);
    EXPECT_EQ(source->isPlaying(), c.playsInThirdFrame);
    world.frames(1);
    EXPECT_EQ(source->isPlaying(), c.playsAfterIt);
    // The cases share one world, so the scale must not reach the next one.
    Time::setTimeScale(1);
  }
}

TEST(Audio, PauseKeepsThePlace) {
  TestWorld world;
  const auto source = SceneObject::create("Source")->addComponent<AudioSource>();
  source->setClip(steadyClip(0.25f));
  source->play();
  world.frames(1);
  source->pause();
  world.frames(5);
  // 0.1 s from the first frame. The five paused frames add nothing.
  EXPECT_NEAR(source->time(), 0.1f, 1e-5f);
  source->unpause();
  world.application.pause(true);
  world.frames(5);
  world.application.pause(false);
  world.frames(1);  // as long as the pause was
  // The long frame after an application pause must not move the clip on, or it would jump past
  // sound that nobody heard.
  EXPECT_NEAR(source->time(), 0.1f, 1e-5f);
  world.frames(1);
  EXPECT_TRUE(source->isPlaying());
  EXPECT_NEAR(source->time(), 0.2f, 1e-5f);
}

TEST(Audio, DisabledSourcesStaySilent) {
  TestWorld world;
  const auto source = SceneObject::create("Source")->addComponent<AudioSource>();
  source->setClip(steadyClip(1));
  source->setEnabled(false);
  source->play();
  EXPECT_FALSE(source->isPlaying());
}

TEST(Audio, OneShotsSoundOverTheClip) {
  TestWorld world;
  SoundMixer& mixer = AudioSystem::mixer();
  mixer.setListening(true);
  const auto source = SceneObject::create("Source")->addComponent<AudioSource>();
  source->setVolume(0.5f);
  source->setClip(steadyClip(1, 8000));
  source->play();
  source->playOneShot(steadyClip(0.5f, 2000));
  source->playOneShot(steadyClip(0.5f, 2000), 0.5f);
  // The source's volume of 0.5 applies to all three sounds: 8000 gives 4000, 2000 gives 1000, and
  // the second shot, with its own 0.5, gives 500.
  EXPECT_FLOAT_EQ(mixed(mixer, 10)[9], 4000 + 1000 + 500);
  source->setVolume(0.25f);
  // A new volume reaches shots that are already sounding. It is read at the last of 1000 frames,
  // where the change is complete.
  EXPECT_FLOAT_EQ(mixed(mixer, 1000)[999], 2000 + 500 + 250);
  // By now more than half a second was mixed, so both shots are over and only the clip is left:
  // 8000 * 0.25.
  EXPECT_FLOAT_EQ(mixed(mixer, rate / 2)[rate / 2 - 1], 2000);
  source->playOneShot(steadyClip(0.5f, 2000));
  // Stopping ends the shots as well as the clip.
  source->stop();
  mixed(mixer, 1000);
  EXPECT_EQ(mixed(mixer, 1)[0], 0);
}

TEST(Audio, LoudSoundsTogetherStayBelowFullScale) {
  SoundMixer mixer;
  mixer.setListening(true);
  // Added up they would reach 60000, far above the 32767 that 16 bits can hold. The mixer has to
  // hold them down from the first sample on.
  for (std::uint32_t sound = 1; sound <= 3; ++sound) mixer.start(sound, steadyClip(1, 20000)->data(), {});
  for (const float sample : mixed(mixer, 1000)) EXPECT_NEAR(sample, 29200, 100);  // 1 dB below
}

TEST(Audio, PitchAndLoop) {
  // The settings are volume, pitch and loop. The place moves by pitch times clip rate over mixer
  // rate, and between two samples the value is interpolated: at place 0.5 it is 50. The fast loop
  // stands at 0, 3, 6 and 9, which in a clip of four samples is 0, 3, 2 and 1.
  const struct {
    const char* name;
    int clipRate;
    SoundSettings settings;
    std::vector<float> expected;
  } cases[] = {
      {"as it is", rate, {1, 1, false}, {0, 100, 200, 300, 0, 0}},
      {"half volume", rate, {0.5f, 1, false}, {0, 50, 100, 150, 0, 0}},
      {"fast", rate, {1, 2, false}, {0, 200, 0, 0, 0, 0}},
      {"slow", rate, {1, 0.5f, false}, {0, 50, 100, 150, 200, 250}},
      {"clip of half the rate", rate / 2, {1, 1, false}, {0, 50, 100, 150, 200, 250}},
      {"loop", rate, {1, 1, true}, {0, 100, 200, 300, 0, 100}},
      {"fast loop", rate, {1, 3, true}, {0, 300, 200, 100, 0, 300}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    SoundMixer mixer;
    mixer.setListening(true);
    mixer.start(1, makeClip({0, 100, 200, 300}, c.clipRate)->data(), c.settings);
    const auto sound = mixed(mixer, c.expected.size());
    for (std::size_t i = 0; i < sound.size(); ++i) EXPECT_NEAR(sound[i], c.expected[i], 0.01f) << i;
  }
}

// Plays half a second of a sine tone and returns its peak as a share of what went in, so 1 means
// unchanged.
float loudness(float frequency) {
  std::vector<std::int16_t> wave(rate / 2);
  for (std::size_t i = 0; i < wave.size(); ++i)
    wave[i] = static_cast<std::int16_t>(10000 * std::sin(2 * pi * frequency * static_cast<float>(i) / rate));
  AudioSystem::mixer().start(1, makeClip(std::move(wave))->data(), {});
  float loudest = 0;
  const auto sound = mixed(AudioSystem::mixer(), rate / 2);
  // Looks at the second half only, when a filter has settled. The tone is mixed to its end, so it
  // does not sound into the next call.
  for (std::size_t i = rate / 4; i < sound.size(); ++i) loudest = std::max(loudest, sound[i]);
  return loudest / 10000;
}

TEST(Audio, LowPassTakesTheHighTones) {
  constexpr auto name = "LowPassFilterFreq";
  AudioSystem::mixer().setListening(true);
  // This value lets the tones through. It has to be back at the end, since the mixer outlives the
  // test.
  EXPECT_EQ(AudioMixer::get(name), 22000);
  EXPECT_NEAR(loudness(8000), 1, 0.01f);

  EXPECT_TRUE(AudioMixer::set(name, 800));
  EXPECT_EQ(AudioMixer::get(name), 800);
  EXPECT_LT(loudness(8000), 0.05f);
  EXPECT_GT(loudness(100), 0.9f);

  // clear() returns to the value from before set(), and the filter opens again.
  EXPECT_TRUE(AudioMixer::clear(name));
  EXPECT_EQ(AudioMixer::get(name), 22000);
  EXPECT_NEAR(loudness(8000), 1, 0.01f);

  // An unknown name is refused by set() and gives an empty result from get().
  EXPECT_FALSE(AudioMixer::set("Reverb", 1));
  EXPECT_FALSE(AudioMixer::get("Reverb"));
}

// Builds a wave file at 8000 Hz. Encoding 1 stands for whole numbers and 3 for floating point.
std::vector<std::uint8_t> wave(int encoding, int channels, int bits, const std::string& samples) {
  // With a part before the format that nobody knows.
  std::string file("RIFF....WAVELIST\3\0\0\0abc\0fmt \20\0\0\0", 32);
  // Appends a number in size bytes, lowest byte first, as the format demands.
  const auto add = [&](std::size_t value, int size) {
    for (int i = 0; i < size; ++i) file += static_cast<char>(value >> (8 * i));
  };
  add(static_cast<std::size_t>(encoding), 2);
  add(static_cast<std::size_t>(channels), 2);
  add(8000, 4);
  // Bytes per second and bytes per frame stay 0, so the reader must do without them.
  add(0, 6);
  add(static_cast<std::size_t>(bits), 2);
  file += "data";
  add(samples.size(), 4);
  file += samples;
  return {file.begin(), file.end()};
}

TEST(AudioClip, ReadsWaveFiles) {
  using namespace std::string_literals;
  // 8 bit samples have their zero at 128, so 0xff becomes 127 * 256 = 32512. Of 24 bits the lowest
  // byte is dropped, which leaves 0x8001 = -32767. The floats are 1 and -2, and the second is cut
  // to full scale. The suffix s keeps the zero bytes within the text.
  const struct {
    const char* name;
    std::vector<std::uint8_t> file;
    std::vector<std::int16_t> samples;
  } cases[] = {
      {"8 bit", wave(1, 1, 8, "\x00\x80\xff"s), {-32768, 0, 32512}},
      {"16 bit", wave(1, 2, 16, "\x01\x00\xff\xff"s), {1, -1}},
      {"24 bit", wave(1, 1, 24, "\x99\x01\x80"s), {-32767}},
      {"float", wave(3, 1, 32, "\x00\x00\x80\x3f\x00\x00\x00\xc0"s), {32767, -32767}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    const auto clip = AudioClip::fromWave(c.file);
    EXPECT_EQ(clip->samples(), c.samples);
    EXPECT_EQ(clip->sampleRate(), 8000);
    // Samples count each channel separately: two samples in stereo are one frame, 1/8000 s.
    EXPECT_FLOAT_EQ(clip->length(), static_cast<float>(c.samples.size()) / static_cast<float>(clip->channels()) / 8000);
  }
}

TEST(AudioClip, IsNamedByContent) {
  // 8000 bytes are 4000 samples of 16 bits.
  const auto file = wave(1, 1, 16, std::string(8000, 'a'));  // half a second
  const TestContent content({
      {"door.template", R"({"components": [{"type": "AudioSource", "clip": "creak.wav", "playOnStart": true}]})"},
      {"creak.wav", std::string(file.begin(), file.end())},
  });
  TestWorld world(content.settings());
  const auto source = instantiate(Builtin::load<Template>("door.template")->root())->getComponent<AudioSource>();
  // playOnStart takes effect within instantiate(), before a frame has run.
  EXPECT_TRUE(source->isPlaying());
  world.frames(4);
  EXPECT_NEAR(source->time(), 0.4f, 1e-5f);
  world.frames(2);
  EXPECT_FALSE(source->isPlaying());
}

TEST(AudioClip, RefusesDamagedFiles) {
  const auto whole = wave(1, 1, 16, "1234");
  // Cuts the file at each length, also within the samples, where the size in the header promises
  // more than is there.
  for (std::size_t size = 0; size < whole.size(); ++size)
    EXPECT_THROW(AudioClip::fromWave(std::span(whole).first(size)), std::runtime_error) << size;
  EXPECT_THROW(AudioClip::fromWave(wave(2, 1, 4, "1234")), std::runtime_error);
  EXPECT_THROW(AudioClip::fromWave(wave(1, 0, 16, "1234")), std::runtime_error);
}

}  // namespace
