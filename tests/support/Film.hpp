#pragma once

#include "engine/graphics/Color32.hpp"
#include "engine/scene/Behaviour.hpp"

#include <deque>
#include <string>
#include <vector>

namespace engine {
struct ApplicationSettings;
}

// Looks at each picture that the game draws, and finds frames that do not belong: one to three in a row in which many
// parts of the picture differ from the frame before and from the frame after, although nothing moves there otherwise.
// Its limits are for 60 frames a second. With longer ones, an obstacle right above the camera is a find, too.
//   PlayedGame game(PlayedGame::PastTutorial, {}, Film::prepare);
//   const auto film = Film::start();
//   …
//   EXPECT_THAT(film->strays, IsEmpty());
// While it is disabled, the game is not drawn, and frames pass more quickly. If the environment variable PICTURES names
// a folder, each find is written there, together with the frames around it.
class Film : public engine::Behaviour {
public:
  // Lets the game draw small pictures.
  static void prepare(engine::ApplicationSettings& settings);
  static engine::Ref<Film> start();

  // The numbers of the first frames of what was found, counted from the start of the game.
  std::vector<std::int32_t> strays;

  void onEnable() override { frames.clear(); }
  void onAfterRender(engine::Camera&) override;

private:
  struct Frame {
    std::vector<engine::Color32> pixels, blocks;
  };

  void take();
  // Judges the frames from `first` on, which are followed by two more.
  bool areStray(std::size_t first, std::size_t count) const;
  void save(const std::string& name) const;

  std::deque<Frame> frames;  // the latest ones
  bool taking = false;
};
