#pragma once

#include "game/ui/events/EventHandlerBase.hpp"
#include "game/util/time/DateTime.hpp"
#include "tests/support/GameWorld.hpp"
#include "tools/races/RaceDirector.hpp"

// The real game on its home screen, after the introduction. Its UTC time changes only when the test calls `pass`.
class MenuWorld : public GameWorld {
public:
  static inline std::int64_t clock = 0;
  static void pass(std::int64_t seconds) { clock += seconds * DateTime::ticksPerSecond; }

  static void prepare(engine::ApplicationSettings& settings) {
    RaceDirector::skipTheIntroduction();
    clock = DateTime::parse("2025-01-08 10:00:00")->ticks;
    settings.utcClock = [] { return clock; };
  }

  explicit MenuWorld(const Adjust& adjust = prepare) : GameWorld(adjust) { settle(); }
  explicit MenuWorld(const std::filesystem::path& data) : GameWorld(data, prepare) { settle(); }

  // Opens the home screen as after a race, and waits until it takes presses.
  void reopenHome() {
    GUIPanels::instance->ShowGUIPanel(GUIPANEL::UiCanvas_Home);
    seconds(0.6f);
  }
  static Quennet::Input::ID filter() { return EventHandlerBase::_instance->onlyAllowInputId; }

private:
  void settle() {
    EXPECT_TRUE(reachMenu());
    seconds(0.6f);
  }
};
