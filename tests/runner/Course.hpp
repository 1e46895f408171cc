#pragma once

#include "game/framework/flow/RuntimeStatistics.hpp"
#include "tests/support/RunWorld.hpp"

#include <functional>
#include <string>
#include <vector>

class LaneObject;

// A run on an endless, empty track, onto which a test lays a few of the shipped pieces right ahead of the hero.
class Course : public RunWorld {
public:
  static constexpr float cell = 6;  // metres

  // Races have stamina and bots; a free run is quicker to start.
  explicit Course(PLAYMODE mode = PLAYMODE::free_run);

  // The hero runs in the middle lane, at the first speed unless told otherwise; the picture begins two cells ahead.
  // A line for each lane, from left to right, around the middle one; a character for each cell, as blocks are drawn:
  //   h hurdle   b bar   g gate   # wall   T tower   c tower with a canopy   o window   x red stack
  //   W wall to run along, 4 cells   m wall that slides a lane to the right and back   _ hole   / ramp, 2 cells
  //   Z…z rope from a wall   t U trampolines   > pad   < goo
  void lay(const std::vector<std::string>& picture, int speedStep = 0);

  struct Swipe {
    float z = 0;  // metres into the picture
    SWIPETYPE type{};
    float y = -100;  // and not below this height
  };
  struct Run {
    std::string states;  // all that followed the first, with spaces between them
    float highest = 0;
    float seconds = 0;
    float fastestAside = 0;  // metres per second; a change to the next lane reaches 24, a hasty one by two lanes 48
  };
  // With a real finger, until the hero is that far into the picture, or for eight seconds. Fails when the hero breaks a
  // rule of SolidsWatch. The function is asked after every frame.
  Run play(float z, const std::vector<Swipe>& swipes = {}, const std::function<bool()>& stopsEarly = {});
  // From the start of the picture.
  engine::Vector3 place() const { return runner().Position() - engine::Vector3::forward * startZ; }

  void setFrameRate(float framesPerSecond) { application.setFixedFrameTime(1 / framesPerSecond); }

private:
  void build(char piece, float x, float z, int cells);
  engine::Ref<LaneObject> put(const std::string& name, const engine::Vector3& place);
  void dig(float x, float z, float length);
  void slideShutters(float seconds);

  engine::Ref<engine::SceneObject> pieces;
  std::vector<std::pair<engine::Ref<LaneObject>, float>> shutters;  // with the x where each begins
  float startZ = 0;
};
