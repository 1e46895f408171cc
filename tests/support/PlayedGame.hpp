#pragma once

#include "engine/ui/DeviceInput.hpp"
#include "game/framework/config/SettingsFile.hpp"
#include "game/ui/events/EventHandlerBase.hpp"
#include "tests/support/RunWorld.hpp"

// The real game, played through its screens: a test reads their texts and presses their buttons.
//
// If the environment variable TALL is set, the game is in German on a tall screen with a notch. That is for looking at
// pictures; tests that expect English texts fail then.
class PlayedGame : public RunWorld {
public:
  enum Tutorial { PastTutorial, WithTutorial };

  // Without a `data` folder, it uses a new one.
  explicit PlayedGame(
      Tutorial tutorial = PastTutorial, const std::filesystem::path& data = {}, const Adjust& adjust = {})
      : RunWorld([&](engine::ApplicationSettings& settings) {
          if (adjust) adjust(settings);
          if (tutorial == WithTutorial) SettingsFile::take(R"({"features": {"showTutorial": true}})");
          if (!data.empty()) settings.dataFolder = data;
          if (!std::getenv("TALL")) return;
          settings.screenHeight = 1170;
          settings.language = "de";
        }) {
    if (std::getenv("TALL")) engine::device::setSafeArea(engine::Rect(0, 0, 540, 1110));
  }

  bool sees(GUIPANEL screen, float mostSeconds = 20) {
    return until([&] { return isOpen(screen) && !Main::instance->menuIsLoading; }, mostSeconds);
  }
  bool seesGo() { return until(raceIsOn); }
  // True from "go" on.
  static bool raceIsOn() { return LevelController::instance && level().updateMultiplayerController; }

  // Returns the part at `path` below the root of an open screen.
  static engine::Ref<engine::Transform> part(GUIPANEL screen, std::string_view path) {
    return GUIPanels::instance->GetInstance(screen)->transform().find(path);
  }
  static bool shows(GUIPANEL screen, std::string_view path) { return part(screen, path)->object().activeInHierarchy(); }
  using GameState::text;
  static std::string text(GUIPANEL screen, std::string_view path) {
    return part(screen, path)->getComponent<engine::Label>()->text();
  }

  // Waits until the screens take presses, because a screen that has just opened ignores the back key, too.
  void pressBack() {
    until([] { return EventHandlerBase::_instance->inputPressDelay <= 0; }, 5);
    pressBackKey();
  }
  // True if the control is there and the screens take presses.
  static bool takesPress(std::string_view control) {
    return isSeen(control) && EventHandlerBase::_instance->inputPressDelay <= 0;
  }
  // Waits until the control takes presses.
  void press(std::string_view control) {
    ASSERT_TRUE(until([&] { return takesPress(control); }, 20)) << control;
    seconds(0.35f);
    tap(control);
  }
};
