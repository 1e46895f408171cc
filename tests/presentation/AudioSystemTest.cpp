#include "engine/audio/AudioClip.hpp"
#include "engine/audio/AudioSource.hpp"
#include "engine/scene/Transform.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "tests/support/GameWorld.hpp"

TEST(AudioSystem, FadesFromOneTrackToTheNext) {
  GameWorld world;
  ASSERT_TRUE(world.reachMenu());
  world.seconds(2);
  const engine::Ref<AudioSystem> system = AudioSystem::instance;
  const auto music = system->transform().find("Music")->getComponent<engine::AudioSource>();
  const auto track = [&] { return music->isPlaying() ? music->clip()->name() : "none"; };
  const float authored = music->volume();
  EXPECT_EQ(track(), "menu");

  system->playBackgroundMusic(BackgroundMusic::In_Game_Theme_1);
  world.seconds(0.5f);
  EXPECT_EQ(track(), "menu");
  EXPECT_LT(music->volume(), authored);
  world.seconds(2);
  EXPECT_EQ(track(), "in_game_theme_1");
  EXPECT_EQ(music->volume(), authored);

  system->playBackgroundMusic(BackgroundMusic::In_Game_Theme_Paris);
  world.seconds(0.5f);
  EXPECT_EQ(track(), "in_game_theme_1") << "a missing track changes nothing";

  system->enableMusic(false);
  system->playBackgroundMusic(BackgroundMusic::In_Game_Theme_1);
  world.seconds(0.5f);
  EXPECT_EQ(track(), "none");
  system->enableMusic(true, 0.1f);
  world.seconds(0.5f);
  EXPECT_EQ(track(), "menu");
}
