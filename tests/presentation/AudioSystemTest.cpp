#include "engine/audio/AudioSource.hpp"
#include "engine/content/Archive.hpp"
#include "engine/content/Template.hpp"
#include "engine/scene/Transform.hpp"
#include "game/framework/MainBase.hpp"
#include "game/presentation/AudioSystem.hpp"
#include "tests/engine/TestContent.hpp"
#include "tests/engine/TestWorld.hpp"

#include <gtest/gtest.h>

// Ten seconds at 8 Hz.
static std::string longWave() {
  std::string file("RIFF....WAVEfmt \20\0\0\0\1\0\1\0\10\0\0\0\20\0\0\0\2\0\20\0data\240\0\0\0", 44);
  return file + std::string(160, 'a');
}

TEST(AudioSystem, FadesFromOneTrackToTheNext) {
  const TestContent content({
      {"audio.template",
          R"({"name": "Audio",
              "components": [{"type": "AudioSystem", "musicSource": "Music", "effectSourcesParent": "Effects"}],
              "children": [
                {"name": "Music", "components": [{"type": "AudioSource", "volume": 0.5, "loop": true}]},
                {"name": "Effects", "children": [{"name": "1", "components": [{"type": "AudioSource"}]}]}]})"},
      {"Audio/Music/Menu.wav", longWave()},
      {"Audio/Music/Win_Loop.wav", longWave()},
  });
  engine::ApplicationSettings settings;
  settings.contentFolder = content.folder;
  TestWorld world(std::move(settings));
  MainBase::unscaledDeltaTime = TestWorld::frameTime;

  const auto audio = instantiate(engine::Builtin::load<engine::Template>("audio.template")->root());
  const engine::Ref<AudioSystem> system = AudioSystem::instance;
  const auto music = audio->transform().find("Music")->getComponent<engine::AudioSource>();
  const auto track = [&] { return music->isPlaying() ? music->clip()->name() : "none"; };

  system->playBackgroundMusic(BackgroundMusic::Menu);
  world.frames(5);
  EXPECT_EQ(track(), "menu");
  EXPECT_GT(music->volume(), 0);
  EXPECT_LT(music->volume(), 0.5f);
  world.frames(10);
  EXPECT_EQ(music->volume(), 0.5f) << "as authored";

  system->playBackgroundMusic(BackgroundMusic::In_Game_Theme_Paris);
  world.frames(5);
  EXPECT_EQ(track(), "menu") << "a missing track changes nothing";

  system->playBackgroundMusic(BackgroundMusic::Win_Loop, 0.2f);
  world.frames(8);
  EXPECT_EQ(track(), "win_loop");
  EXPECT_EQ(music->volume(), 0.5f);

  system->enableMusic(false);
  system->playBackgroundMusic(BackgroundMusic::Win_Loop);
  world.frames(5);
  EXPECT_EQ(track(), "none");
  system->enableMusic(true, 0.1f);
  world.frames(5);
  EXPECT_EQ(track(), "menu");
}
