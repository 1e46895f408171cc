/*
 * Runs the sound system in a world that has reached the menu, and looks at the audio sources and
 * the mixer after a stretch of time. The music, the effect loop and the fading rest of a loop have
 * a source each; a request comes first and takes effect over the next frames, as clips are loaded
 * and faded. The last test looks at the samples of the sounds themselves.
 */
#include "engine/audio/AudioClip.hpp"
#include "engine/audio/AudioMixer.hpp"
#include "engine/audio/AudioSource.hpp"
#include "engine/scene/Transform.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "tests/support/GameWorld.hpp"

TEST(AudioSystem, FadesFromOneTrackToTheNext) {
  GameWorld world;
  ASSERT_TRUE(world.reachMenu());
  world.seconds(2);
  const engine::Ref<AudioSystem> system = AudioSystem::instance;
  const auto music = system->transform().find("Music")->getComponent<engine::AudioSource>();
  const auto track = [&] { return music->isPlaying() ? music->clip()->name() : "none"; };
  // The fade moves this volume, so the value to come back to is noted first.
  const float authored = music->volume();
  EXPECT_EQ(track(), "menu");

  system->playBackgroundMusic(BackgroundMusic::In_Game_Theme_1);
  world.seconds(0.3f);
  EXPECT_EQ(track(), "menu");
  EXPECT_LT(music->volume(), authored);
  world.seconds(2);
  EXPECT_EQ(track(), "in_game_theme_1");
  EXPECT_EQ(music->volume(), authored);

  system->playBackgroundMusic(BackgroundMusic::None);
  world.seconds(0.5f);
  EXPECT_EQ(track(), "in_game_theme_1") << "a missing track changes nothing";
  system->playBackgroundMusic(BackgroundMusic::Win_Loop, -1, ".mp3");
  EXPECT_TRUE(world.logged("Could not load audio clip Win_Loop")) << "at once";

  system->enableMusic(false);
  system->playBackgroundMusic(BackgroundMusic::In_Game_Theme_1);
  world.seconds(0.5f);
  EXPECT_EQ(track(), "none");
  system->enableMusic(true, 0.1f);
  world.seconds(0.5f);
  EXPECT_EQ(track(), "menu");
}

TEST(AudioSystem, OneLoopAtATimeDucksTheMusicUntilItIsCleared) {
  GameWorld world;
  ASSERT_TRUE(world.reachMenu());
  world.seconds(2);
  const engine::Ref<AudioSystem> system = AudioSystem::instance;
  const auto music = system->MusicSource();
  const auto tail = system->transform().find("Fading")->getComponent<engine::AudioSource>();
  const auto loop = [&] { return system->getComponent<engine::AudioSource>(); };
  const float authored = music->volume();
  constexpr auto wind = AudioEffectLoopingClips::SFX_Ambient_Wind;

  // The loop halves the music with its 0.5 and lowers the filter to 500. A second request is
  // refused from this moment, before the clip is there.
  EXPECT_TRUE(system->CreateLoopingEffectSound(wind, 0.8f, 0.5f, true, 500));
  EXPECT_FALSE(system->CreateLoopingEffectSound(wind, 1)) << "while it loads";
  EXPECT_TRUE(world.logged("Tried to create another looping effect sound"));
  world.seconds(3);
  EXPECT_TRUE(loop()->isPlaying());
  EXPECT_FLOAT_EQ(music->volume(), authored / 2);
  system->SetLoopingSoundVolume(1, 0.01f);
  EXPECT_EQ(engine::AudioMixer::get("LowPassFilterFreq"), 500) << "the muffling only lifts";

  system->ClearLoopingEffectSoundWithFade(wind);
  world.frames(5);
  // The loop's own source is gone after a few frames, while the rest of the sound fades out on
  // `tail`.
  EXPECT_FALSE(loop());
  EXPECT_TRUE(tail->isPlaying());
  EXPECT_EQ(engine::AudioMixer::get("LowPassFilterFreq"), 22000);
  world.seconds(0.5f);
  EXPECT_FALSE(tail->isPlaying());

  EXPECT_TRUE(system->CreateLoopingEffectSound(wind, 1));
  // Clearing has to reach a clip that is still loading, or it would start to play afterwards and
  // keep the music low.
  system->ClearLoopingEffectSound();
  world.seconds(0.5f);
  EXPECT_FALSE(loop()) << "cleared while it loaded";
  EXPECT_EQ(music->volume(), authored);
}

template <class Clips> static void expectAllExist(const std::string& folder, int last, bool looping) {
  // Value 0 is left out. Files are found by the enumerator's name, so renaming one without the
  // other fails here.
  for (int value = 1; value <= last; ++value) {
    const std::string path = folder + engine::nameOf(static_cast<Clips>(value));
    const auto clip = ResLoadBase::LoadBundleAsset<engine::AudioClip>(path, ResLoadBase::SoundExtension);
    ASSERT_TRUE(clip) << path;
    const auto& samples = clip->data()->samples;
    // A loop may jump from its last sample to its first by no more than its steepest inner step; a
    // sound that ends must end within 300 of silence.
    int steepest = 0;
    for (std::size_t i = 1; i < samples.size(); ++i)
      steepest = std::max(steepest, std::abs(samples[i] - samples[i - 1]));
    EXPECT_GT(std::ranges::max(samples), 1000) << path << " cannot be heard";
    EXPECT_LE(std::abs(samples.back() - (looping ? samples.front() : 0)), looping ? steepest : 300)
        << path << " clicks";
  }
}

TEST(AudioSystem, EverySoundExistsAndNoneClicksAtItsEnd) {
  GameWorld world;
  ASSERT_TRUE(world.reachMenu());
  // The last enumerator is given by hand; clips added behind it are not checked until this
  // changes.
  expectAllExist<AudioEffectClips>("Audio/Effect/", engine::toInt(AudioEffectClips::SFX_Result_Win), false);
  expectAllExist<AudioEffectLoopingClips>(
      "Audio/EffectLooping/", engine::toInt(AudioEffectLoopingClips::SFX_Counter_Loop), true);
  expectAllExist<BackgroundMusic>("Audio/Music/", engine::toInt(BackgroundMusic::In_Game_Theme_China), true);
}
