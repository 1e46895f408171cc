#pragma once

#include "engine/app/Application.hpp"
#include "engine/base/Log.hpp"
#include "engine/ui/Touches.hpp"
#include "game/framework/config/SettingsFile.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/AboutGame.hpp"
#include "game/framework/flow/Loading.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/persistence/save/UserDataBase.hpp"
#include "tests/support/GameState.hpp"
#include "tests/support/ProgramFolder.hpp"
#include "tests/support/TestFolder.hpp"

#include <gtest/gtest.h>

#include <sys/wait.h>
#include <unistd.h>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <mutex>
#include <stdexcept>
#include <string>
#include <vector>

// The real game with the shipped content and a new data folder. It is not drawn, and the tutorial run is switched off.
// Game time passes only while a test runs frames. A process can start the game only once: a test that needs two starts
// on the same folder makes the first one with `earlierRun`.
class GameWorld : public GameState {
public:
  static constexpr float frameTime = 1 / 60.0f;

  // Changes the settings before the start.
  using Adjust = std::function<void(engine::ApplicationSettings&)>;

  explicit GameWorld(const Adjust& adjust = {}) : application(prepared(adjust)) { takeErrors(); }
  // Uses `dataFolder`, and does not remove it in the end.
  explicit GameWorld(std::filesystem::path dataFolder, const Adjust& adjust = {})
      : folder(std::move(dataFolder)),
        application(prepared(adjust)) {
    takeErrors();
  }
  ~GameWorld() { engine::setLogHook({}); }

  // --- time

  void frames(int count = 1) {
    for (int i = 0; i < count; ++i) {
      application.step();
      takeErrors();  // the start of the game replaces the log hook
    }
  }
  void seconds(float seconds) { frames(static_cast<int>(seconds / frameTime + 0.5f)); }
  // Runs frames until `condition` is true. Returns false if that takes longer than `mostSeconds` of game time.
  template <class Condition> bool until(Condition&& condition, float mostSeconds = 60) {
    for (int left = static_cast<int>(mostSeconds / frameTime); left > 0; --left) {
      if (condition()) return true;
      frames();
    }
    return condition();
  }

  // Runs frames until the start is over and the menu is open. Returns false if that does not happen.
  bool reachMenu() {
    return until([] {
      answerAgeGate();
      return inMenu() && !Loading::instance;
    });
  }
  // Enters an age of 30 years if the game asks for the player's age.
  static void answerAgeGate() {
    if (!Main::instance || !Main::instance->ageGate) return;
    MainBase::UserDataInstance()->setInt(IntValues::UserAge, 30);
    Main::instance->CloseConsentScreen();
  }
  static bool inMenu() { return isState(GAMESTATE::MainMenu) && !Main::instance->menuIsLoading; }
  static bool isState(GAMESTATE state) { return Main::instance && Main::instance->gameState() == state; }

  // --- fingers

  // Taps the middle of the first active object with this name.
  void tap(std::string_view name) {
    const engine::Ref<engine::SceneObject> control = engine::Scenes::findByName(name);
    ASSERT_TRUE(control) << name;
    const engine::Vector3 position = control->transform().position();
    tap({position.x, position.y});
  }
  // Taps a pixel, counted from the lower left corner, and runs the frames that a tap takes.
  void tap(engine::Vector2 position) {
    application.plantTouch({engine::TouchPhase::Began, position});
    frames(2);
    application.plantTouch({engine::TouchPhase::Ended, position});
    frames(2);
  }
  void pressBackKey() {
    application.plantBackKey();
    frames(2);
  }

  // --- what went wrong

  // Returns the text of the error dialog, or an empty one while it is closed.
  static std::string shownError() {
    const engine::Ref<engine::Transform> dialog = Main::instance->transform().find("Error");
    return dialog->object().activeSelf() ? dialog->find("Window/Text")->getComponent<engine::Label>()->text() : "";
  }
  // All errors in the log since the start or the last `forgetErrors`.
  std::vector<std::string> errors() const {
    const std::scoped_lock lock(mutex);
    return errorLines;
  }
  bool logged(std::string_view text) const {
    for (const std::string& line : errors())
      if (line.find(text) != std::string::npos) return true;
    return false;
  }
  void forgetErrors() {
    const std::scoped_lock lock(mutex);
    errorLines.clear();
  }

  // Starts the game on `folder` in a process of its own, calls `run`, and quits the game. Call this before the test
  // creates its own world.
  static void earlierRun(
      const std::filesystem::path& folder, const std::function<void(GameWorld&)>& run, const Adjust& adjust = {}) {
    inAnotherProcess([&] {
      GameWorld world(folder, adjust);
      run(world);
      world.application.quit();
      world.frames();
    });
  }
  // The signal, if any, ends the process when all has gone well.
  static void inAnotherProcess(const std::function<void()>& run, int signal = 0) {
    expectNoEarlierStart();
    const pid_t child = fork();
    if (child == 0) {
      run();
      std::fflush(nullptr);
      if (signal && !testing::Test::HasFailure()) raise(signal);
      std::_Exit(testing::Test::HasFailure());
    }
    int status = -1;
    waitpid(child, &status, 0);
    EXPECT_EQ(status, signal) << "in the earlier run";
  }

private:
  // A second game in the same process would hang, because static values of the first one are left.
  static void expectNoEarlierStart() {
    if (hasStarted)
      throw std::logic_error("A process can start the game only once: run one test with --gtest_filter=Suite.Name");
  }
  static inline bool hasStarted = false;

  engine::ApplicationSettings prepared(const Adjust& adjust) {
    expectNoEarlierStart();
    hasStarted = true;
    engine::ApplicationSettings settings;
    settings.contentFolder = contentFolder();
    settings.dataFolder = folder;
    settings.fixedFrameTime = frameTime;
    settings.randomSeed = 1;
    settings.language = "en";
    settings.country = "US";
    describeGame(settings);
    SettingsFile::take(R"({"features": {"showTutorial": false}})");  // `adjust` may switch it on again
    if (adjust) adjust(settings);
    return settings;
  }

  void takeErrors() {
    engine::setLogHook([this](std::string_view text, std::string_view stack, engine::LogType type) {
      if (type == engine::LogType::Error || type == engine::LogType::Exception) {
        const std::scoped_lock lock(mutex);
        errorLines.emplace_back(text);
      }
      Log::HandleLog(text, stack, type);
    });
  }

  TestFolder ownFolder;  // outlives the application
  mutable std::mutex mutex;
  std::vector<std::string> errorLines;

public:
  const std::filesystem::path folder = ownFolder.path;  // of everything that is stored
  engine::Application application;
};
